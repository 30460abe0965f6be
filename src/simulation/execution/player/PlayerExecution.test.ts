/*
 * Runs `PlayerExecution` and `AssumeNationExecution` on tiny maps and checks what they leave
 * behind. Each map is drawn as rows of letters, where a letter stands for the player whose name
 * begins with it and `~` is water; tiles are numbered row by row from 0. A test changes land
 * directly with `conquer` or `relinquish`, and then ticks the game so that the executions react.
 * Several tests depend on the exact number of ticks or on the order in which executions are begun.
 */
import { describe, expect, it } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { Difficulty, PlayerType, UnitType } from "../../../protocol/vocabulary";
import { tileBoundingBox } from "../../board/geometry";
import { placeNameLabel } from "../../match/nameLabels";
import type { Execution } from "../../model/Execution";
import { testGame } from "../../testing/testGame";
import { AssumeNationExecution } from "./AssumeNationExecution";
import { PlayerExecution } from "./PlayerExecution";

const rich = { gold: 100_000_000n };

describe("a structure", () => {
  // Red owns tiles 0 to 2 and blue 3 to 5. The structure stands on tile 0, so taking that one tile
  // is enough to trigger the handover.
  const match = (type: UnitType, level = 1) => {
    const all = testGame({ map: ["rrrbbb"], players: { red: rich, blue: {} } });
    const unit = all.players.red.buildUnit(type, 0);
    for (let i = 1; i < level; i++) unit.increaseLevel();
    all.begin(new PlayerExecution(all.players.red));
    return { ...all, unit };
  };

  it("is captured with the land under it", () => {
    const { players, unit, tick } = match(UnitType.City);
    tick();
    expect(unit.owner()).toBe(players.red);
    players.blue.conquer(0);
    tick();
    expect(unit.owner()).toBe(players.blue);
  });

  it("is deleted on unowned land", () => {
    const { players, unit, tick } = match(UnitType.City);
    players.red.relinquish(0);
    tick();
    expect(unit.isActive()).toBe(false);
    // Nobody captured the land, so the structure is deleted without naming a destroyer.
    expect(unit.destroyer()).toBeUndefined();
  });

  it("loses a level when it is captured if it is a defence post", () => {
    // Level 1 drops to 0, which destroys the post before it can be captured, with blue as the
    // destroyer. Level 3 drops to 2, and the post lives on as blue's.
    for (const level of [1, 3]) {
      const { players, unit, tick } = match(UnitType.DefensePost, level);
      players.blue.conquer(0);
      tick();
      expect(unit.level()).toBe(level - 1);
      expect(unit.isActive()).toBe(level > 1);
      expect(unit.isActive() ? unit.owner() : unit.destroyer()).toBe(players.blue);
    }
  });
});

describe("a player", () => {
  it("gets gold and troops in every tick, and loses troops above the maximum", () => {
    const { game, players, begin, tick } = testGame({ map: ["r"], players: { red: {} } });
    begin(new PlayerExecution(players.red));
    players.red.setTroops(1000);
    const gold = players.red.gold();
    tick(10);
    expect(players.red.gold()).toBe(gold + 1000n);
    expect(players.red.troops()).toBeGreaterThan(1000);
    // More than one tile supports, so a single tick must cut the troops down to the maximum.
    players.red.setTroops(110_000);
    tick();
    expect(players.red.troops()).toBe(Math.floor(game.config().maxTroops(players.red)));
  });

  it("keeps only troops and flying bombs after death", () => {
    const { game, players, begin, tick } = testGame({
      map: ["r~b"],
      players: { red: { ...rich, troops: 500 }, blue: {} },
    });
    const ship = players.red.buildUnit(UnitType.Warship, 1, { patrolTile: 1 });
    const bomb = players.red.buildUnit(UnitType.AtomBomb, 0, { targetTile: 2 });
    players.red.createAllianceRequest(players.blue);
    begin(new PlayerExecution(players.red));
    players.blue.conquer(0);
    const deathTick = game.ticks();
    // The first tick handles the death. After the second, no execution may be left in the game.
    tick(2);
    expect(players.blue.incomingAllianceRequests()).toEqual([]);
    expect(players.red.gold()).toBe(0n);
    // Exactly 500, because the tick of a dead player returns before troops are added.
    expect(players.red.troops()).toBe(500);
    expect([ship.isActive(), bomb.isActive()]).toEqual([false, true]);
    expect(game.stats().getPlayerStats(players.red)?.killedAt).toBe(BigInt(deathTick));
    expect(game.executions()).toEqual([]);
  });

  it("loses expired alliances and temporary embargoes", () => {
    const { game, players, begin, tick } = testGame({
      map: ["rb"],
      players: { red: {}, blue: {} },
    });
    begin(new PlayerExecution(players.red));
    players.red.createAllianceRequest(players.blue);
    players.blue.createAllianceRequest(players.red);
    players.red.addEmbargo(players.blue, true);
    const expiry = players.red.alliances()[0].expiresAt();
    expect(expiry).toBe(game.ticks() + 3000);
    // With a start at tick T, these are the ticks T to T + 2999. The alliance ends in tick T +
    // 3000, since `expiresAt() <= ticks` includes the expiry itself. The embargo must be older
    // than its duration, so it lasts one tick longer.
    tick(3000);
    expect(players.red.isAlliedWith(players.blue)).toBe(true);
    tick();
    expect(players.red.isAlliedWith(players.blue)).toBe(false);
    expect(players.red.hasEmbargoAgainst(players.blue)).toBe(true);
    tick();
    expect(players.red.hasEmbargoAgainst(players.blue)).toBe(false);
  });

  it("loses an enclave some ticks after other land has surrounded it", () => {
    const { game, players, begin, tick } = testGame({
      map: ["rrrrr", "bbbbb", "bbrbb", "bbbbb"],
      players: { red: {}, blue: {} },
    });
    begin(new PlayerExecution(players.red));
    // The first search is due at most 40 ticks after the start, so 60 ticks are enough. Still,
    // none happens, because red's land has not changed since then. Losing tile 0 is the change
    // that lets the next tick search and hand over tile 12, the middle of the third row.
    tick(60);
    expect(game.owner(12)).toBe(players.red);
    players.blue.conquer(0);
    tick();
    expect(game.owner(12)).toBe(players.blue);
  });
});

describe("a human without land", () => {
  // The nation owns tiles 0 to 2, blue tile 3 and the human only tile 5, so one conquest leaves
  // the human without land.
  const match = () => {
    const all = testGame({
      map: ["nnnb~h"],
      players: {
        human: { troops: 7 },
        nation: { type: PlayerType.Nation, troops: 10_000, gold: 1000n },
        blue: {},
      },
    });
    all.begin(new PlayerExecution(all.players.human), new PlayerExecution(all.players.nation));
    return all;
  };

  it("can take over a nation", () => {
    const { game, players, begin, tick } = match();
    const { human, nation, blue } = players;
    // A box at the old land, which the takeover has to replace for the name to move.
    human.largestClusterBoundingBox = tileBoundingBox(game, [5]);
    blue.conquer(5);
    tick();
    nation.createAllianceRequest(blue);
    const shell = nation.buildUnit(UnitType.Shell, 1);
    const takeover = () => new AssumeNationExecution("human-client", "nation");
    // Two requests in the same tick: the second finds the human alive again and does nothing,
    // hence the single conquest event below.
    begin(takeover(), takeover());
    const updates = tick();

    expect(human.numTilesOwned()).toBe(3);
    // The middle of the three tiles: index floor(3 / 2) = 1.
    expect(human.spawnTile()).toBe(1);
    expect(placeNameLabel(game, human).x).toBe(2);
    expect(shell.owner()).toBe(human);
    expect(nation.isAlive()).toBe(false);
    expect(game.allianceRequests()).toEqual([]);
    expect(updates[GameUpdateType.ConquestEvent]).toHaveLength(1);
    tick(2);
    // Only the human's new `PlayerExecution` is left; the old one and the nation's have ended.
    expect(game.executions()).toHaveLength(1);
  });

  it("gets no city on land that the nation lost in the tick of the takeover", () => {
    const { players, begin, tick } = match();
    const { nation, blue } = players;
    blue.conquer(5);
    tick();
    const city = nation.buildUnit(UnitType.City, 2);
    // Takes the land under the city in the same tick, just before the takeover, while the city
    // still belongs to the nation.
    const blow: Execution = {
      init: () => {},
      tick: () => blue.conquer(2),
      isActive: () => !blue.tiles().has(2),
    };
    begin(blow, new AssumeNationExecution("human-client", "nation"));
    // The human captures the city in the first tick. In the second, the new `PlayerExecution`
    // makes its first structure check and passes the city on to blue.
    tick(2);
    expect(city.owner()).toBe(blue);
  });

  it("gets a share of the nation's troops and gold", () => {
    const { game, players, begin, tick } = testGame({
      map: ["n~h"],
      players: {
        human: { troops: 7 },
        nation: { type: PlayerType.Nation, troops: 10_000, gold: 1000n },
      },
      config: { difficulty: Difficulty.Hard },
    });
    game.relinquish(2);
    // No `PlayerExecution` is begun here, so no income blurs the sums: 7 + 10,000 * 0.4 = 4007
    // troops and 1000 * 0.4 = 400 gold.
    begin(new AssumeNationExecution("human-client", "nation"));
    tick();
    expect([players.human.troops(), players.human.gold()]).toEqual([4007, 400n]);
    expect([players.nation.troops(), players.nation.gold()]).toEqual([0, 0n]);
  });

  it("has only one PlayerExecution, even after a takeover in the tick of death", () => {
    const { players, begin, tick } = match();
    // Takes the human's last tile after the human's `PlayerExecution` has had its turn, so that
    // one is still active when the takeover looks for it.
    const blow: Execution = {
      init: () => {},
      tick: () => players.blue.conquer(5),
      isActive: () => !players.blue.tiles().has(5),
    };
    begin(blow, new AssumeNationExecution("human-client", "nation"));
    tick(2);
    expect(players.human.isAlive()).toBe(true);
    const gold = players.human.gold();
    tick();
    // One execution pays 100 gold per tick; a second one would make it 200.
    expect(players.human.gold()).toBe(gold + 100n);
  });

  // The first two are players but not nations. The others are not in the game, and `__proto__`
  // would be found by a careless lookup in a plain object.
  it.each(["human", "blue", "nobody", "__proto__"])("cannot take over %s", (id) => {
    const { players, begin, tick } = match();
    players.blue.conquer(5);
    tick();
    begin(new AssumeNationExecution("human-client", id));
    tick();
    expect(players.human.isAlive()).toBe(false);
  });
});
