/** Empty for events that are declared as a plain `Event`. */
type DetailArgument<EventType> =
  EventType extends CustomEvent<infer Detail>
    ? undefined extends Detail
      ? [detail?: Detail]
      : [detail: Detail]
    : [];

/** Does nothing where there is no document, as in a worker. */
export function dispatchDocumentEvent<Name extends keyof DocumentEventMap>(
  name: Name,
  ...[detail]: DetailArgument<DocumentEventMap[Name]>
): void {
  if (typeof document === "undefined") return;
  document.dispatchEvent(new CustomEvent(name, { detail, bubbles: true }));
}

export function dispatchWindowEvent<Name extends keyof WindowEventMap>(
  name: Name,
  ...[detail]: DetailArgument<WindowEventMap[Name]>
): void {
  if (typeof window === "undefined") return;
  window.dispatchEvent(new CustomEvent(name, { detail, bubbles: true }));
}
