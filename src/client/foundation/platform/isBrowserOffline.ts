/** True only when the browser is sure of it. */
export function isBrowserOffline(): boolean {
  return navigator.onLine === false;
}
