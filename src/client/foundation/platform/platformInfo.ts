import { isNativePlatform } from "../page/phoneBridge";

export type OperatingSystem = "Windows" | "iOS" | "macOS" | "Android" | "Linux" | "Unknown";

interface BrowserFacts {
  userAgent: string;
  maxTouchPoints: number;
  /** Missing in some browsers. */
  userAgentData?: { platform?: string };
}

export function detectOperatingSystem(browser: BrowserFacts): OperatingSystem {
  const platform = browser.userAgentData?.platform;
  if (platform) return classifyPlatform(platform);
  const { userAgent } = browser;
  if (/windows nt/i.test(userAgent)) return "Windows";
  if (/iphone|ipad|ipod/i.test(userAgent)) return "iOS";
  // The user agent of an iPad names a Mac, but no Mac has a touch screen.
  if (/mac os x/i.test(userAgent)) return browser.maxTouchPoints > 1 ? "iOS" : "macOS";
  if (/android/i.test(userAgent)) return "Android";
  if (/linux/i.test(userAgent)) return "Linux";
  return "Unknown";
}

function classifyPlatform(platform: string): OperatingSystem {
  if (/windows/i.test(platform)) return "Windows";
  if (/iphone|ipad|ipod|ios/i.test(platform)) return "iOS";
  if (/mac/i.test(platform)) return "macOS";
  if (/android/i.test(platform)) return "Android";
  if (/chrome os|linux/i.test(platform)) return "Linux";
  return "Unknown";
}

interface ShellProcess {
  type?: string;
  versions: Partial<Record<string, string>>;
}

/** Which of the three signs of the desktop app exist depends on the app's settings. */
function detectElectron(userAgent: string): boolean {
  const process: ShellProcess | undefined = globalThis.process;
  return (
    process?.type === "renderer" ||
    process?.versions.electron !== undefined ||
    userAgent.includes("Electron")
  );
}

// The simulation's worker also loads this file, and has no window.
const page = typeof window === "undefined" ? undefined : window;
const os = page ? detectOperatingSystem(page.navigator) : "Unknown";

/** The device that runs the game. The width properties change with the size of the window. */
export const platformInfo = {
  os,
  isMac: os === "macOS",
  isWindows: os === "Windows",
  isIOS: os === "iOS",
  isAndroid: os === "Android",
  isLinux: os === "Linux",
  isElectron: page !== undefined && detectElectron(page.navigator.userAgent),

  isNativeApp: isNativePlatform,

  get isMobileWidth(): boolean {
    return page !== undefined && page.innerWidth < 768;
  },
  get isTabletWidth(): boolean {
    return page !== undefined && page.innerWidth >= 768 && page.innerWidth < 1024;
  },
  get isDesktopWidth(): boolean {
    return page !== undefined && page.innerWidth >= 1024;
  },
};
