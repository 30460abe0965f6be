import { isAppMode } from "../../foundation/page/runtimeConfig";

export type DeviceProfile = "normal" | "reduced";

declare global {
  interface Navigator {
    /** In gigabytes, and only where the browser tells. */
    readonly deviceMemory?: number;
  }
}

let profile: DeviceProfile | undefined;

/** Looked up once: a device does not grow. */
export function deviceProfile(): DeviceProfile {
  profile ??= isWeak(navigator) ? "reduced" : "normal";
  return profile;
}

/** Browsers that keep the memory to themselves understate the cores, too. */
function isWeak({ deviceMemory, hardwareConcurrency }: Navigator): boolean {
  return deviceMemory !== undefined && (deviceMemory < 4 || hardwareConcurrency < 4);
}

export function isMobileLayout(): boolean {
  return isAppMode() || innerWidth <= 768;
}

export function isTabHidden(): boolean {
  return document.visibilityState === "hidden";
}
