/** The empty text outside a page. */
export function pageOrigin(): string {
  return typeof location === "undefined" ? "" : location.origin;
}
