import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  getOfficialChannels,
  isOfficialChannelUrl,
  openAnnouncedUrl,
  openExternalUrl,
} from "./officialChannels";

const open = vi.fn();

beforeEach(() => {
  open.mockReset();
  vi.stubGlobal("window", { open });
  vi.stubGlobal("__RUNTIME_AUTH_CONFIG__", {
    apiBase: "",
    officialChannels: { bale: { handle: "club", url: "https://bale.test/club" } },
  });
});

afterEach(() => void vi.unstubAllGlobals());

test("knows a channel by its address, and opens nothing else", async () => {
  const { telegram, bale } = getOfficialChannels();
  expect(bale.handle).toBe("club");
  expect(isOfficialChannelUrl(` ${bale.url}/ `)).toBe(true);
  expect(isOfficialChannelUrl("  ")).toBe(false);

  for (const { url } of [telegram, bale]) {
    expect(await openExternalUrl(url)).toBe(true);
    expect(open).toHaveBeenLastCalledWith(url, "_blank", "noopener,noreferrer");
  }
  expect(await openExternalUrl(`${bale.url}/`)).toBe(false);
  expect(open).toHaveBeenCalledTimes(2);
});

test("lets an announcement lead only to encrypted pages", async () => {
  expect(await openAnnouncedUrl("https://elsewhere.test/news")).toBe(true);
  for (const url of ["http://elsewhere.test", "javascript:alert(1)", "news"]) {
    expect(await openAnnouncedUrl(url)).toBe(false);
  }
  expect(open).toHaveBeenCalledTimes(1);
});
