import type { ReactiveElement } from "lit";

/** The method hears these events of the document as long as its element is on the page. */
export const onDocument = <Name extends keyof DocumentEventMap>(...names: Name[]) =>
  hear<DocumentEventMap[Name]>(() => document, names);

/** The same for events of the window. */
export const onWindow = <Name extends keyof WindowEventMap>(...names: Name[]) =>
  hear<WindowEventMap[Name]>(() => window, names);

function hear<Heard extends Event>(page: () => EventTarget, names: readonly string[]) {
  return <Method extends (event: Heard) => unknown>(
    prototype: ReactiveElement,
    _name: string,
    { value: method }: TypedPropertyDescriptor<Method>,
  ): void => {
    (prototype.constructor as typeof ReactiveElement).addInitializer((element) => {
      const listener = (event: Event) => void method?.call(element, event as Heard);
      element.addController({
        hostConnected: () => {
          for (const name of names) page().addEventListener(name, listener);
        },
        hostDisconnected: () => {
          for (const name of names) page().removeEventListener(name, listener);
        },
      });
    });
  };
}
