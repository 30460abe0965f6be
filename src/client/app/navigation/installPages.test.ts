/*
 * Checks which install page, if any, a browser starts with. Each row stubs the globals that the
 * module reads and only then imports it, because `hasPhoneApp` is computed once, while the module
 * loads. After each row, globals and modules are reset, so that the next import sees its own
 * values.
 */
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => {
  vi.unstubAllGlobals();
  vi.resetModules();
});

const android = "Mozilla/5.0 (Linux; Android 14; Pixel 8) Chrome/130.0";
const iPhone = "Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X)";
const desktop = "Mozilla/5.0 (X11; Linux x86_64) Chrome/130.0";

// `%70` decodes to `p`, so that hash counts as a purchase link. A lone `%` can't be decoded and is
// compared as it stands.
test.each([
  [android, 390, "/", "page-android-download"],
  [iPhone, 390, "/", "page-ios-install"],
  [desktop, 390, "/", null],
  [android, 800, "/", null],
  [android, 390, "/game/", "page-android-download"],
  [android, 390, "/w3/game/AbCd1234", null],
  [android, 390, "/android/Quellmark.APK", null],
  [android, 390, "/#token-login?token-login=x", null],
  [android, 390, "/#%70urchase-completed?status=true", null],
  [android, 390, "/#%", "page-android-download"],
  [android, 390, "/?refresh", null],
  [android, 390, "/", null, "standalone"],
])(
  "a browser (%s) of %i pixels at %s starts with %s",
  async (userAgent: string, width: number, path: string, page: string | null, display?: string) => {
    vi.stubGlobal("__RUNTIME_AUTH_CONFIG__", { apiBase: "", hasPhoneApp: true });
    const navigator = { userAgent, maxTouchPoints: 5 };
    const window = { navigator, self: null, top: null };
    // Rows without `display` answer only to "(display-mode: undefined)", which the code never asks
    // for.
    const matchMedia = (query: string) => ({ matches: query === `(display-mode: ${display})` });
    // The width is the shorter side, so it decides: 390 is below the limit of 768, 800 is not.
    const screen = { width, height: 2 * width };
    const location = new URL(path, "https://game.test");
    for (const [name, value] of Object.entries({
      navigator,
      window,
      matchMedia,
      screen,
      location,
    })) {
      vi.stubGlobal(name, value);
    }
    const { pickInstallPage } = await import("./installPages");
    expect(pickInstallPage()).toBe(page);
  },
);
