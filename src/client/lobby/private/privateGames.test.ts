/*
 * Checks that createPrivateGame does not give up on a slow server, using fake services and a fake
 * clock.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { FakeServices, mintToken } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

test("a host waits for a lobby that takes 20 seconds to create", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  openFakePage({ appMode: true });
  // Imported only now, so that code that runs on loading already finds the fake page.
  const { authState } = await import("../../api/session/authState");
  authState.guestToken = await mintToken(3600, { level: "guest" });
  new FakeServices()
    .on("/api/env", { game_env: "dev", num_workers: 1 })
    .on("/w0/api/create_game/aaaaaaaa", async () => {
      // Any timeout below 20 seconds would fire here, before the reply exists.
      await vi.advanceTimersByTimeAsync(20_000);
      return { gameID: "aaaaaaaa" };
    });
  const { createPrivateGame } = await import("./privateGames");
  expect(await createPrivateGame("aaaaaaaa")).toEqual({ gameID: "aaaaaaaa" });
});
