import { getRuntimeAuthConfig, isAppMode } from "../../foundation/page/runtimeConfig";
import { isInIframe } from "../../foundation/platform/isInIframe";
import { platformInfo } from "../../foundation/platform/platformInfo";

/** The parts of the address that decide whether a phone sees an install page. */
type Address = Pick<Location, "pathname" | "search" | "hash">;

/** Whether the site offers a phone app. Without one, phones play in their browser. */
export const hasPhoneApp = getRuntimeAuthConfig()?.hasPhoneApp === true;

export const installPages: readonly string[] = ["page-android-download", "page-ios-install"];

/** Measures the screen, not the window, so that turning the phone changes nothing. */
export function isSmallScreen(): boolean {
  return Math.min(screen.width, screen.height) < 768;
}

/** Whether the game was started from the home screen, without a browser around it. */
export function isStandaloneDisplay(): boolean {
  const isDisplayedAs = (mode: string) => matchMedia(`(display-mode: ${mode})`).matches;
  const { standalone } = navigator as Navigator & { standalone?: boolean };
  return isDisplayedAs("standalone") || isDisplayedAs("fullscreen") || standalone === true;
}

/** Links to a match, a purchase or a sign-in open their target on every device. */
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

/** The install page with which a phone's browser starts. Null where the game can start. */
export function pickInstallPage(address: Address = location): string | null {
  if (!hasPhoneApp || !isSmallScreen() || shouldSkipInstallPage(address)) return null;
  if (platformInfo.isAndroid) return "page-android-download";
  return platformInfo.isIOS ? "page-ios-install" : null;
}
