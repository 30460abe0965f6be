/*
 * Checks that a reload leads away from the address of a remembered local match, but not from its
 * replay or from another game.
 */
import { afterEach, expect, it, vi } from "vitest";
import { openFakePage } from "../../api/testing/fakePage";

afterEach(() => void vi.unstubAllGlobals());

it.each([
  ["/w0/game/local001?live=", ["https://game.test/"]],
  ["/w0/game/local001?replay", []],
  ["/w0/game/other001?live=", []],
])("after a reload, %s is replaced by %j", async (address, replacements) => {
  openFakePage({}, `https://game.test${address}`);
  const replaceState = vi.fn();
  vi.stubGlobal("history", { replaceState });
  // Loaded after the fakes, so that it meets them from the start.
  const { leaveLostMatch, rememberLocalMatch } = await import("./localMatch");
  rememberLocalMatch("local001");
  leaveLostMatch();
  expect(replaceState.mock.calls.map(([, , url]) => url)).toEqual(replacements);
});
