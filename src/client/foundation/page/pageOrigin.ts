/** An empty string where there is no `location`, as in tests. */
export function pageOrigin(): string {
  return typeof location === "undefined" ? "" : location.origin;
}
