/*
 * Runs whole matches on small drawn maps and checks `GameRunner` from the outside: one tick per
 * turn, reported errors, the end of the spawn phase, pausing and determinism. Each test creates
 * its matches with `testMatch`, feeds them intents through `turn` or lets time pass with `idle`,
 * and then reads the collected outputs or the game itself.
 */
import { describe, expect, it, vi } from "vitest";
import { type GameUpdate, GameUpdateType } from "../../protocol/match/gameUpdates";
import type { TurnIntent } from "../../protocol/match/intents";
import { GameType } from "../../protocol/vocabulary";
import { drawRows, plains } from "../testing/drawnMaps";
import { type TestMatch, testMatch, testStartInfo } from "../testing/testMatch";

vi.spyOn(console, "warn").mockImplementation(() => {});
vi.spyOn(console, "log").mockImplementation(() => {});

/**
 * Throws if the last output is an error record or if there is none, so a failed tick can't pass
 * for an update.
 */
const lastUpdate = ({ outputs }: TestMatch): GameUpdate => {
  const last = outputs.at(-1);
  if (last === undefined || "errMsg" in last) throw new Error(last?.errMsg);
  return last;
};

const kick: TurnIntent = { type: "kick_player", clientID: "alice", target: "bob" };

describe("a turn", () => {
  it("is always one tick, even with invalid intents", async () => {
    const match = await testMatch(plains(40, 40), testStartInfo(["alice", "bob"]));
    const spawn = { type: "spawn", clientID: "alice", tile: 20 * 40 + 20 } as const;
    // `JSON.parse` returns `any`, which lets malformed intents past the type check. Ordinary
    // objects inherit `toString`, so it tests that the factory table is searched for own
    // properties only. Destructuring `null` throws inside `createExec`.
    const unknown = JSON.parse('[{"type":"toString","clientID":"alice"},{},null]');
    match.turn(kick, ...unknown, { ...spawn, clientID: "stranger" }, spawn);
    match.turn();
    expect(match.outputs).toHaveLength(2);
    expect(lastUpdate(match)).toMatchObject({ tick: 2, pendingTurns: 1 });
    expect(match.runner.game.players().map((player) => player.clientID())).toEqual(["alice"]);
    expect(match.runner.executeNextTick()).toBe(false);
  });

  it("that fails is reported and not repeated", async () => {
    const match = await testMatch(plains(5, 5), testStartInfo());
    match.runner.game.addExecution({
      init: () => {
        throw new Error("broken rule");
      },
      tick: () => {},
      isActive: () => false,
      activeDuringSpawnPhase: () => true,
    });
    vi.spyOn(console, "error").mockImplementationOnce(() => {});
    match.turn();
    expect(match.outputs).toMatchObject([{ errMsg: "broken rule" }]);
    // The turn leaves the queue before it runs, so a failure can't bring it back.
    expect(match.runner.pendingTurns()).toBe(0);
  });
});

describe("a match", () => {
  it("starts with only the last orders of the spawn phase", async () => {
    const match = await testMatch(plains(100, 100), testStartInfo(["alice"]));
    const { game } = match.runner;
    match.turn({ type: "spawn", clientID: "alice", tile: game.ref(50, 50) });
    // `EarlyOrders` keeps ten orders per client, so the attacks with 81 to 90 troops survive. They
    // end up as one attack: 10 * 85.5 = 855.
    for (let troops = 1; troops <= 90; troops++) {
      match.turn({ type: "attack", clientID: "alice", targetID: null, troops });
    }
    // 1 + 90 + 11 makes 102 turns, as many as the disconnect test below needs before its deferred
    // order takes effect.
    match.idle(11);
    const [alice] = game.allPlayers();
    expect(alice.outgoingAttacks().map((attack) => attack.troops())).toEqual([855]);
  });

  it("places humans without a spawn tile at the end of the spawn phase", async () => {
    const start = testStartInfo(["alice", "bob"], { autoSpawnUnplacedHumans: true });
    const match = await testMatch(plains(100, 100), start);
    match.idle(100);
    expect(match.runner.game.players()).toEqual([]);
    const tile = match.runner.game.ref(50, 50);
    // After 100 idle turns nobody has land yet. Bob's order still counts in the next turn, the
    // same one in which alice gets a place without an order.
    match.turn({ type: "spawn", clientID: "bob", tile });
    const [alice, bob] = match.runner.game.allPlayers();
    expect(bob.spawnTile()).toBe(tile);
    expect(alice.isAlive()).toBe(true);
    // The name labels appear in the same tick as the land.
    expect(Object.keys(lastUpdate(match).playerNameViewData)).toHaveLength(2);
  });

  it("marks players as disconnected only after the spawn phase", async () => {
    const match = await testMatch(plains(5, 5), testStartInfo(["alice"]));
    const [alice] = match.runner.game.allPlayers();
    match.turn({ type: "mark_disconnected", clientID: "alice", isDisconnected: true });
    match.idle(100);
    expect(alice.isDisconnected()).toBe(false);
    match.turn();
    expect(alice.isDisconnected()).toBe(true);
  });

  it.each([
    ["can be paused in singleplayer", GameType.Singleplayer, false, true],
    ["can be paused by the lobby creator", GameType.Private, true, true],
    ["can't be paused by other players", GameType.Private, false, false],
  ])("%s", async (_, gameType, isLobbyCreator, works) => {
    const start = testStartInfo(["alice"], { gameType });
    start.players[0].isLobbyCreator = isLobbyCreator;
    const match = await testMatch(plains(5, 5), start);
    match.turn({ type: "toggle_pause", clientID: "alice", paused: true });
    expect(lastUpdate(match).updates[GameUpdateType.GamePaused]).toHaveLength(works ? 1 : 0);
    // The runner itself doesn't stop: a turn after the pause still gives tick 2.
    match.turn();
    expect(lastUpdate(match).tick).toBe(2);
  });

  it("gets equal states from equal turns, even while another match runs", async () => {
    const rows = drawRows(120, 120, (x, y) => ((x - 60) ** 2 + (y - 60) ** 2 < 3000 ? "." : "~"));
    const start = testStartInfo(["alice", "bob"], {
      bots: 12,
      nations: 4,
      autoSpawnUnplacedHumans: true,
    });
    const first = await testMatch(rows, start);
    const second = await testMatch(rows, start);
    const other = await testMatch(rows, { ...start, gameID: "othergam" });
    // The matches advance alternately, so state shared between them, such as a common random
    // generator, could make `second` drift from `first`.
    for (let i = 0; i < 400; i++) for (const match of [first, other, second]) match.turn();
    const hashes = ({ outputs }: TestMatch) =>
      outputs.flatMap((output) =>
        "errMsg" in output ? [] : output.updates[GameUpdateType.Hash].map(({ hash }) => hash),
      );
    // One hash per ten ticks: 400 / 10 = 40. The count also keeps two empty lists from passing as
    // equal below.
    expect(hashes(first)).toHaveLength(40);
    expect(hashes(second)).toEqual(hashes(first));
    expect(hashes(other)).not.toEqual(hashes(first));
  });
});
