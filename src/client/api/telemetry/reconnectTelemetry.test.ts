/*
 * Checks, through the requests that reach a fake fetch, what a report contains and when the limits
 * hold one back.
 */
import { expect, test, vi } from "vitest";
import { FakeServices } from "../testing/FakeServices";
import { openFakePage } from "../testing/fakePage";

test("reports are limited in number, except for failures", async () => {
  vi.useFakeTimers();
  openFakePage({ activeDeploymentSlot: "blue" });
  const services = new FakeServices();
  // Imported after the page is faked, because openFakePage resets the modules and the limiter then
  // starts with empty counters.
  const { emitReconnectTelemetry } = await import("./reconnectTelemetry");
  const reason = `Close: NOT (ok) ${"x".repeat(99)}`;
  emitReconnectTelemetry("websocket_close", { gameID: "gameA", reason, closeCode: 1006 });
  emitReconnectTelemetry("websocket_close", { gameID: "gameA" });
  emitReconnectTelemetry("unheard_of");
  // The second close repeats the same event and game within 2 seconds, and the third event is not
  // a listed one.
  expect(services.requests).toHaveLength(1);
  expect(await services.requests[0].json()).toMatchObject({
    event: "websocket_close",
    gameId: "gameA",
    slot: "blue",
    platform: "web",
    closeCode: 1006,
    reason: reason.slice(0, 80),
    reasonClass: `close__not__ok__${"x".repeat(32)}`,
  });

  for (let game = 0; game < 10; game++) {
    emitReconnectTelemetry("reconnect_start", { gameID: `game${game}` });
  }
  // The first close and seven of the ten starts fill the window of 8.
  expect(services.requests).toHaveLength(8);
  emitReconnectTelemetry("reconnect_failure", { gameID: "gameA" });
  expect(services.requests).toHaveLength(9);
  // One millisecond past the window, so the nine earlier reports no longer count.
  vi.setSystemTime(Date.now() + 10_001);
  emitReconnectTelemetry("websocket_close", { gameID: "gameA" });
  expect(services.requests).toHaveLength(10);
  vi.useRealTimers();
});
