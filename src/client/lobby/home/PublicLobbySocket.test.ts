/*
 * Tests the feed against fake sockets and a fake clock, so that minutes of reconnecting pass at
 * once. A test opens a page with openFeed, starts the feed and can then play the server by
 * opening, closing or speaking through the newest socket. What the feed does is read from the list
 * of sockets, the calls of `onLobbies` and the collected failure events.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { PublicLobbiesMessage } from "../../../protocol/connection/lobby";
import { publicLobbyTiers } from "../../../protocol/lobby/tiers";
import { FakeSocket } from "../../api/testing/FakeSocket";
import { enterPhoneApp, openFakePage } from "../../api/testing/fakePage";
import type { PublicLobbySocket } from "./PublicLobbySocket";

let sockets: FakeSocket[];
let failures: unknown[];
const onLobbies = vi.fn<(message: PublicLobbiesMessage) => void>();
let feed: PublicLobbySocket;

async function openFeed(config: Parameters<typeof openFakePage>[0] = {}) {
  const { page } = openFakePage({ numWorkers: 1, ...config });
  failures = [];
  page.addEventListener("public-lobby-socket-failed", (event) =>
    failures.push((event as CustomEvent).detail),
  );
  // No request succeeds, so the feed must manage with the settings of the fake page.
  vi.stubGlobal("fetch", vi.fn().mockRejectedValue(new Error("no network")));
  const { applyRuntimeAuthConfigAtBoot } = await import("../../api/config/loadServerConfig");
  applyRuntimeAuthConfigAtBoot();
  const home = await import("./PublicLobbySocket");
  feed = new home.PublicLobbySocket(onLobbies);
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("WebSocket", FakeSocket);
  // The tests and the fake class share one array, so its last entry is the newest connection.
  sockets = FakeSocket.opened = [];
  onLobbies.mockReset();
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/** How many seconds the feed waits before it connects again. Null if it does not. */
async function delayAfterClosing(): Promise<number | null> {
  const count = sockets.length;
  const start = Date.now();
  sockets.at(-1)?.close();
  while (sockets.length === count) {
    // Without a pending timer, nothing can reconnect any more. The limit of 60 seconds is twice
    // the feed's longest delay.
    if (vi.getTimerCount() === 0 || Date.now() - start > 60_000) return null;
    // Steps of one second make the result a whole number of seconds.
    await vi.advanceTimersByTimeAsync(1000);
  }
  return (Date.now() - start) / 1000;
}

test("waits longer before each attempt, then gives up and reports it", async () => {
  await openFeed();
  await feed.start();
  expect(sockets[0].url).toBe("wss://game.test/w0/lobbies");
  const delays = [];
  for (let attempt = 1; attempt < 10; attempt++) delays.push(await delayAfterClosing());
  // The delay doubles from 3 seconds. The fifth would be 48 and is cut to 30.
  expect(delays).toEqual([3, 6, 12, 24, 30, 30, 30, 30, 30]);
  expect(failures).toEqual([]);
  // The tenth failure reaches the default limit of ten attempts.
  expect(await delayAfterClosing()).toBeNull();
  expect(failures).toHaveLength(1);
  expect(feed.getConnectionState()).toBe("failed");
});

test("can be started again by a listener to its failure", async () => {
  await openFeed();
  document.addEventListener("public-lobby-socket-failed", () => void feed.start());
  await feed.start();
  for (let attempt = 1; attempt <= 10; attempt++) await delayAfterClosing();
  expect(feed.isConnectingOrOpen()).toBe(true);
  // The restart has set the count back to 0, so the shortest delay applies again.
  expect(await delayAfterClosing()).toBe(3);
});

test("counts attempts from 0 again after a stable connection", async () => {
  await openFeed();
  await feed.start();
  // Connections of 10 seconds are too short to reset the count, so the delay grows from 3 to 6.
  // The one of 20 seconds exceeds the 15 that count as stable.
  for (const [seconds, delay] of [
    [10, 3],
    [10, 6],
    [20, 3],
  ]) {
    sockets.at(-1)?.open();
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    expect(await delayAfterClosing()).toBe(delay);
  }
});

test("switches to the origin when the relay fails", async () => {
  await openFeed({ publicLobbyRelayWsBase: "https://relay.test/" });
  await feed.start();
  expect(await delayAfterClosing()).toBe(3);
  // The failure of the relay was attempt 1, so the first failure of the origin is attempt 2 and
  // waits twice as long.
  expect(await delayAfterClosing()).toBe(6);
  expect(sockets.map(({ url }) => new URL(url).host)).toEqual([
    "relay.test",
    "game.test",
    "game.test",
  ]);
});

test("accepts only complete messages", async () => {
  await openFeed();
  await feed.start();
  sockets[0].open();
  const games = Object.fromEntries(publicLobbyTiers.map((tier) => [tier, []]));
  sockets[0].say({ serverTime: 5, games });
  expect(onLobbies).toHaveBeenLastCalledWith({ serverTime: 5, games });

  const { public_500: _, ...incomplete } = games;
  // One message lacks a tier and the other has a tier too many. Each must close the socket.
  for (const wrong of [incomplete, { ...games, public_5: [] }]) {
    sockets.at(-1)?.open();
    sockets.at(-1)?.say({ serverTime: 5, games: wrong });
    expect(sockets.at(-1)?.readyState).toBe(3);
    await vi.runOnlyPendingTimersAsync();
  }
  expect(onLobbies).toHaveBeenCalledTimes(1);
  expect(sockets).toHaveLength(3);
});

test("has one connection, and none after it was stopped", async () => {
  await openFeed();
  // The second call makes the first one stale before it can open a socket.
  await Promise.all([feed.start(), feed.start()]);
  expect(sockets).toHaveLength(1);
  // Closing schedules a reconnection, which stop must cancel.
  sockets[0].close();
  feed.stop();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(sockets).toHaveLength(1);
  expect(feed.getConnectionState()).toBe("idle");
});

test("needs to know the server's slot in the phone app", async () => {
  await openFeed();
  enterPhoneApp();
  await feed.start();
  expect(sockets).toEqual([]);
  expect(failures).toEqual([{ reason: "routing_unavailable" }]);
});
