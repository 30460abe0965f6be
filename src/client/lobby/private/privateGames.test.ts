import { expect, onTestFinished, test, vi } from "vitest";
import { FakeServices, mintToken } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

test("a host waits for the lobby while the line has other things to carry", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  openFakePage({ appMode: true });
  const { authState } = await import("../../api/session/authState");
  authState.guestToken = await mintToken(3600, { level: "guest" });
  new FakeServices()
    .on("/api/env", { game_env: "dev", num_workers: 1 })
    .on("/w0/api/create_game/aaaaaaaa", async () => {
      await vi.advanceTimersByTimeAsync(20_000);
      return { gameID: "aaaaaaaa" };
    });
  const { createPrivateGame } = await import("./privateGames");
  expect(await createPrivateGame("aaaaaaaa")).toEqual({ gameID: "aaaaaaaa" });
});
