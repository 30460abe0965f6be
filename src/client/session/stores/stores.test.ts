/*
 * Checks the stores for checkpoints, match records and map files by what they return or leave in
 * the browser's storage. Each test imports its store only after the fake page and the fake clock
 * are set up. Time passes only when a test advances the timers, so delayed work happens at a known
 * point.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { buildGameRecord } from "../../../protocol/match/gameRecord";
import { testStartInfo } from "../../../simulation/testing/testMatch";
import { openFakePage } from "../../api/testing/fakePage";

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  openFakePage();
  return () => vi.useRealTimers();
});

it("returns the newest checkpoint of a match, and only if it is valid", async () => {
  const { pinGameSession, unpinGameSession } = await import("../../api/routing/gameSessionPins");
  const checkpoints = await import("./reconnectCheckpoints");
  const player = { persistentId: "p", authLevel: "guest" } as const;
  const state = (nextTurn: number, sha256 = "a".repeat(64)) => ({
    simulationVersion: 1,
    nextTurn,
    sha256,
  });
  const stored = (gameID: string) => localStorage.getItem(`dw_ckpt:${gameID}`);

  pinGameSession("gameA", player);
  // The stored turns go from 100 to 300 and 100, then to 300 and 200; turn 50 sorts third and is
  // cut off.
  for (const nextTurn of [100, 300, 200, 50]) {
    checkpoints.saveReconnectCheckpoint("gameA", state(nextTurn));
  }
  // Both turns would be the newest, but a hash of 63 characters and version 2 are refused before
  // anything is stored.
  checkpoints.saveReconnectCheckpoint("gameA", state(400, "a".repeat(63)));
  checkpoints.saveReconnectCheckpoint("gameA", { ...state(500), simulationVersion: 2 });
  expect(JSON.parse(stored("gameA")!)).toMatchObject([{ nextTurn: 300 }, { nextTurn: 200 }]);
  expect(checkpoints.latestReconnectCheckpoint("gameA")).toEqual(state(300));

  // Only the newest record is tried, so a bad one for turn 9 hides the good one for turn 8.
  for (const damaged of ["{}", "no", "[null]", JSON.stringify([state(9, ""), state(8), null])]) {
    localStorage.setItem("dw_ckpt:gameB", damaged);
    expect(checkpoints.latestReconnectCheckpoint("gameB")).toBeUndefined();
  }

  unpinGameSession("gameA");
  pinGameSession("gameC", player);
  // Saving for one game removes the entries of games without a pin: gameA has lost its pin and
  // gameB never had one.
  checkpoints.saveReconnectCheckpoint("gameC", state(1));
  expect([stored("gameA"), stored("gameB")]).toEqual([null, null]);
});

it("keeps the latest matches of this device within the limits", async () => {
  const { recordGameEnd, recordGameStart } = await import("./gameRecords");
  const { config } = testStartInfo();
  const record = (gameID: string, playerCount: number) =>
    buildGameRecord({
      gameID,
      config,
      players: Array.from({ length: playerCount }, () => ({
        clientID: "alice123",
        username: "Alice",
        stats: { gold: [5n] },
      })),
      turns: [],
      start: 0,
      end: 0,
    });
  const kept = () => Object.keys(JSON.parse(localStorage.getItem("game-records")!));

  for (let i = 0; i < 60; i++) recordGameStart(`game${i}`, config);
  recordGameEnd(record("game59", 1));
  recordGameEnd(record("unknown", 1));
  vi.runAllTimers();
  expect(kept()).toHaveLength(50);
  expect(kept().at(-1)).toBe("game59");

  // A record with 20,000 players doesn't fit: even game58 itself is gone afterwards, and only
  // game59 stays.
  recordGameEnd(record("game58", 20_000));
  vi.runAllTimers();
  expect(kept()).toEqual(["game59"]);
});

it("waits only once if the database of maps does not respond", async () => {
  vi.stubGlobal("indexedDB", { open: () => ({}) });
  const { readMapCacheEntry } = await import("./mapStore");
  const manifest = readMapCacheEntry("world", "manifest.json");
  await vi.advanceTimersByTimeAsync(10_000);
  // The second read starts after the clock was advanced, so a second wait would never end and the
  // test would hang.
  expect(await Promise.all([manifest, readMapCacheEntry("world", "map.bin")])).toEqual([
    null,
    null,
  ]);
});
