import { getRuntimeAuthConfig, isAppMode } from "../../foundation/page/runtimeConfig";
import { isInIframe } from "../../foundation/platform/isInIframe";
import { platformInfo } from "../../foundation/platform/platformInfo";

/** Of the page's address, as much as decides where it leads. */
type Address = Pick<Location, "pathname" | "search" | "hash">;

/** Without an app to install, phones play in their browser. */
export const hasPhoneApp = getRuntimeAuthConfig()?.hasPhoneApp === true;

export const installPages: readonly string[] = ["page-android-download", "page-ios-install"];

/** The phone itself, however it is held and however large its window is. */
export function isSmallScreen(): boolean {
  return Math.min(screen.width, screen.height) < 768;
}

/** Whether the game was started from the home screen, without a browser around it. */
export function isStandaloneDisplay(): boolean {
  const isDisplayedAs = (mode: string) => matchMedia(`(display-mode: ${mode})`).matches;
  const { standalone } = navigator as Navigator & { standalone?: boolean };
  return isDisplayedAs("standalone") || isDisplayedAs("fullscreen") || standalone === true;
}

/** Links that somebody followed for a purpose lead there, on every device. */
export function shouldSkipInstallPage(address: Address = location): boolean {
  return (
    isAppMode() ||
    platformInfo.isElectron ||
    isInIframe() ||
    /\/game\/[^/]/i.test(address.pathname) ||
    /\/android\/[^/]+\.apk$/i.test(address.pathname) ||
    /^#(purchase-completed|token-login|affiliate=)/.test(decodeHash(address.hash)) ||
    new URLSearchParams(address.search).has("refresh") ||
    isStandaloneDisplay()
  );
}

function decodeHash(hash: string): string {
  try {
    return decodeURIComponent(hash);
  } catch {
    return hash;
  }
}

/** Where a phone's browser is sent first. */
export function pickInstallPage(address: Address = location): string | null {
  if (!hasPhoneApp || !isSmallScreen() || shouldSkipInstallPage(address)) return null;
  if (platformInfo.isAndroid) return "page-android-download";
  return platformInfo.isIOS ? "page-ios-install" : null;
}
