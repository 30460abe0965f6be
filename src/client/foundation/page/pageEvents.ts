/** An event that is declared as a plain `Event` has no detail. */
type DetailArgument<Sent> =
  Sent extends CustomEvent<infer Detail>
    ? undefined extends Detail
      ? [detail?: Detail]
      : [detail: Detail]
    : [];

/** Tells every screen. Without a page there is nobody to tell. */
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
