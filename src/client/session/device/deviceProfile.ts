import { isAppMode } from "../../foundation/page/runtimeConfig";

export type DeviceProfile = "normal" | "reduced";

declare global {
  interface Navigator {
    /** In gigabytes. Missing in some browsers. */
    readonly deviceMemory?: number;
  }
}

let profile: DeviceProfile | undefined;

/** Computed only once, because the hardware doesn't change. */
export function deviceProfile(): DeviceProfile {
  profile ??= isWeak(navigator) ? "reduced" : "normal";
  return profile;
}

/** Browsers without `deviceMemory` also report too few cores, so these don't count. */
function isWeak({ deviceMemory, hardwareConcurrency }: Navigator): boolean {
  return deviceMemory !== undefined && (deviceMemory < 4 || hardwareConcurrency < 4);
}

export function isMobileLayout(): boolean {
  return isAppMode() || innerWidth <= 768;
}

export function isTabHidden(): boolean {
  return document.visibilityState === "hidden";
}
