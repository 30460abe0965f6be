/** False doesn't prove that the device is online: browsers don't notice every failure. */
export function isBrowserOffline(): boolean {
  return navigator.onLine === false;
}
