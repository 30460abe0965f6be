/** Tells every screen. Without a page there is nobody to tell. */
export function dispatchDocumentEvent(name: string, detail?: unknown): void {
  if (typeof document === "undefined") return;
  document.dispatchEvent(new CustomEvent(name, { detail, bubbles: true }));
}

export function dispatchWindowEvent(name: string, detail?: unknown): void {
  if (typeof window === "undefined") return;
  window.dispatchEvent(new CustomEvent(name, { detail, bubbles: true }));
}
