/*
 * Checks the tick loop and the match state on tiny matches, whose maps are drawn as strings with
 * one letter for each tile. Recording executions are added to a game, which is then advanced, and
 * their logs show at which tick they were initialised and run. Updates are read from the result of
 * a tick, so tests that need one in a certain tick let an execution send it.
 */
import { describe, expect, it } from "vitest";
import { GameUpdateType } from "../../protocol/match/gameUpdates";
import { GameMode, PlayerType, UnitType } from "../../protocol/vocabulary";
import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";
import { testGame } from "../testing/testGame";

/** Records its calls, and ends after `life` ticks. */
class Probe implements Execution {
  readonly calls: string[] = [];

  constructor(
    private readonly runsInSpawnPhase = false,
    readonly spawnRole?: Execution["spawnRole"],
    private life = Number.POSITIVE_INFINITY,
    private readonly onTick?: () => void,
  ) {}

  init(_game: Game, ticks: number): void {
    this.calls.push(`init ${ticks}`);
  }

  tick(ticks: number): void {
    // The life drops before `onTick` runs, so a probe with a life of 1 acts once and is then
    // inactive. Infinity minus 1 is still infinity, so a probe without a given life never ends.
    this.life--;
    this.calls.push(`tick ${ticks}`);
    this.onTick?.();
  }

  isActive(): boolean {
    return this.life > 0;
  }

  activeDuringSpawnPhase(): boolean {
    return this.runsInSpawnPhase;
  }
}

describe("the tick loop", () => {
  it("runs executions after the spawn phase unless they may run in it", () => {
    const { game, tick } = testGame({ map: ["."], fromSpawnPhase: true });
    const early = new Probe(true, undefined, 2);
    const late = new Probe();
    game.addExecution(late, early);
    // Runs ticks 0 to 100, which are all in the spawn phase. The early probe is initialised at 0
    // and uses up its two ticks at 1 and 2, while the late one is not even initialised.
    tick(101);
    expect(game.inSpawnPhase()).toBe(false);
    expect(early.calls).toEqual(["init 0", "tick 1", "tick 2"]);
    expect(late.calls).toEqual([]);
    tick(2);
    expect(late.calls).toEqual(["init 101", "tick 102"]);
  });

  it("places players at chosen tiles before it places all others", () => {
    const { game, tick } = testGame({ map: ["."], fromSpawnPhase: true });
    const order: string[] = [];
    const probe = (role: Execution["spawnRole"]) =>
      new Probe(true, role, Number.POSITIVE_INFINITY, () => order.push(`${role} ${game.ticks()}`));
    game.addExecution(probe("unplaced"));
    tick(100);
    // Drops what the unplaced probe logged in ticks 0 to 99, so that only the order within tick
    // 100 is compared.
    order.length = 0;
    game.addExecution(probe("chosen"));
    tick();
    // The chosen probe was added last but runs first, and already in the tick in which it was
    // added.
    expect(order).toEqual(["chosen 100", "unplaced 100"]);
  });

  it("initialises an added execution in the same tick, and ticks it from the next tick on", () => {
    const { game, tick, begin } = testGame({ map: ["."] });
    const child = new Probe();
    const parent = new Probe(false, undefined, 1, () => game.addExecution(child));
    begin(parent);
    const now = game.ticks();
    // The parent adds the child during tick `now` and then ends. The child is initialised in that
    // same tick, has its first tick one later, and is the only execution left.
    tick(2);
    expect(child.calls).toEqual([`init ${now}`, `tick ${now + 1}`]);
    expect(game.executions()).toEqual([child]);
  });

  it("reports all players in every tick, and the hash in every tenth tick", () => {
    const { players, tick } = testGame({
      map: ["r"],
      players: { red: {}, blue: {} },
      fromSpawnPhase: true,
    });
    // Red loses its only tile but must still be reported: 2 players in 11 ticks give 22 updates.
    players.red.relinquish(0);
    const updates = tick(11);
    expect(updates[GameUpdateType.Player]).toHaveLength(22);
    expect(updates[GameUpdateType.Hash].map(({ tick: at }) => at)).toEqual([0, 10]);
  });
});

describe("a match", () => {
  it("shares no state with another match", () => {
    const play = () => {
      const match = testGame({ map: ["rrbb"], players: { red: { gold: 10_000_000n }, blue: {} } });
      match.players.red.buildUnit(UnitType.City, 0);
      match.players.red.conquer(2);
      return match;
    };
    const first = play();
    const second = play();
    // Both matches take the same steps, so a counter or cache shared between them could show up
    // here as a different hash.
    expect(second.game.hash()).toBe(first.game.hash());
    class Memory {}
    expect(first.game.singleton(Memory)).toBe(first.game.singleton(Memory));
    expect(first.game.singleton(Memory)).not.toBe(second.game.singleton(Memory));
  });

  it("finds players by each of their ids", () => {
    const { game, players } = testGame({ map: ["r."], players: { red: {}, gone: {} } });
    expect(game.owner(0)).toBe(players.red);
    expect(game.owner(1)).toBe(game.terraNullius());
    expect(game.playerBySmallID(2)).toBe(players.gone);
    expect(game.playerByClientID("gone-client")).toBe(players.gone);
    // The player without land can be found by its ids but is missing from this list.
    expect(game.players()).toEqual([players.red]);
    expect(() => game.player("nobody")).toThrow("Player with id nobody not found");
  });

  it("visits the neighbours of a tile in a fixed order", () => {
    const { game } = testGame({ map: ["...", "...", "..."] });
    const around: number[] = [];
    // Tile 4 is the centre of the 3 by 3 map, so the order is left, right, above, below.
    game.forEachNeighbor(4, (tile) => around.push(tile));
    expect(around).toEqual([3, 5, 1, 7]);
  });
});

describe("the winner", () => {
  const match = () =>
    testGame({
      map: ["rgbn"],
      players: {
        red: { team: "Red" },
        green: { team: "Red" },
        blue: { team: "Blue" },
        nation: { type: PlayerType.Nation, team: "Red" },
        late: { team: "Red" },
      },
      config: { gameMode: GameMode.Team, playerTeams: 2 },
    });

  it("is announced with the client ids of all players who won", () => {
    const { game, players, begin } = match();
    const announce = (winner: Parameters<Game["setWinner"]>[0]) => {
      // The winner is set from inside a tick, so that the update is in the result of that very
      // tick.
      const announcement = new Probe(false, undefined, 1, () => game.setWinner(winner, {}, 500));
      begin(announcement);
      return game.executeNextTick()[GameUpdateType.Win][0].winner;
    };
    // The nation and `late`, who owns no tile, are in team Red too, but the list names neither.
    expect(announce("Red")).toEqual(["team", "Red", "red-client", "green-client"]);
    expect(announce(players.blue)).toEqual(["player", "blue-client"]);
    expect(announce(players.nation)).toEqual(["nation", "nation"]);
  });

  it("is reported with the statistics at the end of the match", () => {
    const { game, players, begin, tick } = match();
    game.stats().attack(players.red, players.blue, 100);
    begin(new Probe(false, undefined, 1, () => game.setWinner("Red", game.stats().stats())));
    const [{ allPlayersStats }] = tick()[GameUpdateType.Win];
    // A further attack after the report must not change the reported 100.
    game.stats().attack(players.red, players.blue, 100);
    expect(allPlayersStats["red-client"].attacks?.[0]).toBe(100n);
  });
});
