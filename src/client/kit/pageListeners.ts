import type { ReactiveElement } from "lit";

/** Calls the method for these events of the document while its element is on the page. */
export const onDocument = <Name extends keyof DocumentEventMap>(...names: Name[]) =>
  listenFor<DocumentEventMap[Name]>(() => document, names);

/** Calls the method for these events of the window while its element is on the page. */
export const onWindow = <Name extends keyof WindowEventMap>(...names: Name[]) =>
  listenFor<WindowEventMap[Name]>(() => window, names);

function listenFor<PageEvent extends Event>(
  getTarget: () => EventTarget,
  names: readonly string[],
) {
  return <Method extends (event: PageEvent) => unknown>(
    prototype: ReactiveElement,
    _name: string,
    { value: method }: TypedPropertyDescriptor<Method>,
  ): void => {
    (prototype.constructor as typeof ReactiveElement).addInitializer((element) => {
      const listener = (event: Event) => void method?.call(element, event as PageEvent);
      element.addController({
        hostConnected: () => {
          for (const name of names) getTarget().addEventListener(name, listener);
        },
        hostDisconnected: () => {
          for (const name of names) getTarget().removeEventListener(name, listener);
        },
      });
    });
  };
}
