import { afterEach, expect, it, vi } from "vitest";
import { openFakePage } from "../../api/testing/fakePage";

afterEach(() => void vi.unstubAllGlobals());

it.each([
  ["/w0/game/local001?live=", ["https://game.test/"]],
  ["/w0/game/local001?replay", []],
  ["/w0/game/other001?live=", []],
])("a reload of %s leads to %j", async (address, ways) => {
  openFakePage({}, `https://game.test${address}`);
  const replaceState = vi.fn();
  vi.stubGlobal("history", { replaceState });
  const { leaveLostMatch, rememberLocalMatch } = await import("./localMatch");
  rememberLocalMatch("local001");
  leaveLostMatch();
  expect(replaceState.mock.calls.map(([, , way]) => way)).toEqual(ways);
});
