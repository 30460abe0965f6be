/*
 * Checks which URLs the page agrees to open, using a fake `window.open` and a config with a single
 * channel. No phone bridge exists here, so accepted URLs end in `window.open`, and its call count
 * shows that refused ones open nothing.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { isOfficialChannelUrl, openAnnouncedUrl, openExternalUrl } from "./officialChannels";

const open = vi.fn();

beforeEach(() => {
  open.mockReset();
  vi.stubGlobal("window", { open });
  // `apiBase` has to be a string, or `getRuntimeAuthConfig` returns null and the site has no
  // channels.
  vi.stubGlobal("__RUNTIME_AUTH_CONFIG__", {
    apiBase: "",
    officialChannels: { bale: { handle: "club", url: "https://bale.test/club" } },
  });
});

afterEach(() => void vi.unstubAllGlobals());

test("recognises the URLs of the site's own channels, and opens no others", async () => {
  const url = "https://bale.test/club";
  expect(isOfficialChannelUrl(` ${url}/ `)).toBe(true);
  expect(isOfficialChannelUrl("  ")).toBe(false);

  expect(await openExternalUrl(url)).toBe(true);
  expect(open).toHaveBeenLastCalledWith(url, "_blank", "noopener,noreferrer");
  // Recognition ignores one final slash, but opening compares the exact text, so the first URL is
  // refused.
  for (const otherUrl of [`${url}/`, "https://t.me/quellmark"]) {
    expect(await openExternalUrl(otherUrl)).toBe(false);
  }
  expect(open).toHaveBeenCalledTimes(1);
});

test("opens only https links of announcements", async () => {
  expect(await openAnnouncedUrl("https://elsewhere.test/news")).toBe(true);
  for (const url of ["http://elsewhere.test", "javascript:alert(1)", "news"]) {
    expect(await openAnnouncedUrl(url)).toBe(false);
  }
  expect(open).toHaveBeenCalledTimes(1);
});
