/*
 * Checks how pins are stored, merged, expired and resumed, using a fake page and a fake clock. The
 * pins live in two stores: the tab's store has all of them, while `localStorage` has only those of
 * games that the player has joined. Time moves only when a test sets it, so the limits can be
 * checked to the millisecond.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { openFakePage } from "../testing/fakePage";

type Pins = typeof import("./gameSessionPins");
let pins: Pins;

const key = "duskward_active_game_sessions";
const player = { persistentId: "p", authLevel: "guest" } as const;
const onRoot = { alreadyJoining: false, pathname: "/", isReload: true };

beforeEach(async () => {
  vi.useFakeTimers({ now: 1_000_000 });
  openFakePage({ deploymentSlot: "green" });
  pins = await import("./gameSessionPins");
  // Vitest runs the returned function after each test.
  return () => vi.useRealTimers();
});

test("only one game can be resumed, and only by a reload", () => {
  pins.setGameSessionSource("gameA", "link");
  pins.pinGameSession("gameA", player, "blue");
  // This pin only records a server, so gameA remains the game to resume.
  pins.pinGameSessionSlot("gameC", "green", true);
  expect(pins.resumableGameSession(onRoot)).toMatchObject({ gameID: "gameA", source: "link" });

  pins.pinGameSession("gameB", player);
  // Pinning gameB removes gameA, which was resumable, but keeps gameC, which is not.
  expect([...pins.readGameSessionPins().keys()].sort()).toEqual(["gameB", "gameC"]);
  expect(Object.keys(JSON.parse(localStorage.getItem(key)!))).toEqual(["gameB"]);
  // No slot was passed for gameB, so it comes from the page's configuration.
  expect(pins.getGameSessionSlot("gameB")).toBe("green");
  expect(pins.resumableGameSession({ ...onRoot, pathname: "/w3/game/gameB" })).toBeNull();
  expect(pins.resumableGameSession({ ...onRoot, isReload: false })).toBeNull();
  expect(pins.resumableGameSession({ ...onRoot, alreadyJoining: true })).toBeNull();
});

test("a game is forgotten after three hours without progress", () => {
  pins.pinGameSession("gameA", player);
  pins.recordGameSessionTurn("gameA", 50);
  vi.setSystemTime(Date.now() + 10_800_000);
  // The lower turn doesn't replace 50, but it still counts as progress and restarts the three
  // hours. The pin is exactly 10,800,000 ms old here and still valid; it expires 1 ms later.
  pins.recordGameSessionTurn("gameA", 20);
  expect(pins.getGameSessionLastTurn("gameA")).toBe(50);
  vi.setSystemTime(Date.now() + 10_800_000);
  expect(pins.hasActiveGameSessionPin()).toBe(true);
  vi.setSystemTime(Date.now() + 1);
  expect(pins.hasActiveGameSessionPin()).toBe(false);
});

test("the pin with the latest progress is used, and invalid pins are ignored", () => {
  pins.pinGameSession("gameA", player);
  const [pin] = pins.readGameSessionPins().values();
  const ahead = { ...pin, lastProgressAt: pin.lastProgressAt + 1, lastTurn: 9 };
  // The copy in `localStorage` wins because its progress is 1 ms later than the tab's. The number
  // 7 and the object with only a `gameID` fail the schema and are skipped one by one.
  localStorage.setItem(key, JSON.stringify({ gameA: ahead, gameB: 7, gameC: { gameID: "gameC" } }));
  expect([...pins.readGameSessionPins().values()]).toEqual([ahead]);
  // Broken JSON and a stored `null` both count as no pins, instead of throwing.
  localStorage.setItem(key, "{");
  sessionStorage.setItem(key, "null");
  expect(pins.readGameSessionPins().size).toBe(0);
});

test("building the URL of a game creates no active pin", async () => {
  const { buildGameUrl } = await import("./serviceUrls");
  const { ServerConfig, GameEnv } = await import("../../../protocol/site/serverConfig");
  buildGameUrl(new ServerConfig(GameEnv.Dev), "gameA");
  expect(pins.getGameSessionWorkerPin("gameA")).toMatchObject({ workerCountAtPin: 2 });
  expect(pins.hasActiveGameSessionPin()).toBe(false);
  // Joining turns the existing assignment into an active pin.
  pins.pinGameSession("gameA", player);
  expect(pins.hasActiveGameSessionPin()).toBe(true);
});
