/*
 * Checks how the system is derived from what a browser reports, and the defaults without a window.
 * `platformInfo` reads the window at import, so the tests need an environment that has none.
 */
import { expect, it } from "vitest";
import { detectOperatingSystem, platformInfo } from "./platformInfo";

const mac = "Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 Safari/605.1.15";
const phone =
  "Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 Chrome/126.0 Mobile Safari/537.36";

// The same Mac user agent means an iPad with 5 touch points and a Mac with 0. A platform such as
// "Chrome OS" outranks the user agent.
it.each([
  [{ userAgent: mac, maxTouchPoints: 0 }, "macOS"],
  [{ userAgent: mac, maxTouchPoints: 5 }, "iOS"],
  [{ userAgent: phone, maxTouchPoints: 5 }, "Android"],
  [{ userAgent: phone, maxTouchPoints: 5, userAgentData: { platform: "Chrome OS" } }, "Linux"],
  [{ userAgent: mac, maxTouchPoints: 0, userAgentData: { platform: "" } }, "macOS"],
  [{ userAgent: "curl/8", maxTouchPoints: 0 }, "Unknown"],
] as const)("recognises the system of %o", (browser, os) => {
  expect(detectOperatingSystem(browser)).toBe(os);
});

it("returns default values in a worker", () => {
  expect(platformInfo).toMatchObject({ os: "Unknown", isMobileWidth: false, isElectron: false });
  expect(platformInfo.isNativeApp()).toBe(false);
});
