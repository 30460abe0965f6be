/*
 * Checks that the page's mirror of a match agrees with the simulation it is fed from. The first
 * two groups run a real match on a drawn map and pass its updates to a `GameView`, then compare
 * both sides or look at the players. The last group needs exact unit changes, so it repeats one
 * real update with hand-made unit records. The match and the view must be built from the same
 * rows, because tiles are compared by number.
 */
import { beforeAll, describe, expect, it } from "vitest";
import {
  type GameUpdate,
  GameUpdateType,
  type UnitUpdate,
} from "../../../protocol/match/gameUpdates";
import type { TurnIntent } from "../../../protocol/match/intents";
import { GameEnv, ServerConfig } from "../../../protocol/site/serverConfig";
import { UnitType } from "../../../protocol/vocabulary";
import { terrainMapFromPreloaded } from "../../../simulation/board/terrainMap";
import type { Game } from "../../../simulation/model/Game";
import { Config } from "../../../simulation/rules/Config";
import { drawRows } from "../../../simulation/testing/drawnMaps";
import {
  drawnTerrain,
  type TestMatch,
  testMatch,
  testStartInfo,
} from "../../../simulation/testing/testMatch";
import { openFakePage } from "../../api/testing/fakePage";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { PastelTheme } from "../colors/PastelTheme";
import { GameView } from "./GameView";
import type { MatchQueries } from "./MatchQueries";

/**
 * No test here may ask the worker anything: the object has no methods, so a query would throw.
 */
const noQueries = {} as MatchQueries;

/** Two islands, each large enough for a railway. */
const islands = drawRows(200, 90, (x, y) => {
  // Radius 40 gives land from x = 11 to 89 and from 111 to 189 in the middle row, with 21 columns
  // of water between.
  const isOn = (centre: number) => (x - centre) ** 2 + (y - 45) ** 2 < 40 ** 2;
  return isOn(50) || isOn(150) ? "." : "~";
});

/**
 * Builds new start information for each call, because the constructor of `GameView` writes the
 * typed name into the player records it receives.
 */
const startInfo = () =>
  testStartInfo(["alice", "bob"], { infiniteGold: true, instantBuild: true, bots: 0 });

function viewOf(rows: readonly string[], start = startInfo()): GameView {
  // The same theme serves as light and dark, so the expected colours don't depend on that setting.
  const theme = new PastelTheme();
  const appearance = { userSettings: new UserSettings(), lightTheme: theme, darkTheme: theme };
  const rules = new Config(new ServerConfig(GameEnv.Dev), start.config, { appearance });
  const terrain = terrainMapFromPreloaded(drawnTerrain(rows));
  return new GameView(noQueries, rules, terrain, "alice", "Me", start.gameID, start.players);
}

beforeAll(() => {
  openFakePage();
});

describe("the mirror of a match", () => {
  /** Both players conquer their island, build a railway, and send ships to each other. */
  function commands(tick: number, game: Game): TurnIntent[] {
    const intents: TurnIntent[] = [];
    for (const [clientID, centre] of [
      ["alice", 50],
      ["bob", 150],
    ] as const) {
      // Offsets count from the centre of the player's own island, so one list of commands serves
      // both players.
      const at = (x: number, y: number) => game.ref(centre + x, 45 + y);
      const build = (unit: UnitType, tile: number) =>
        intents.push({ type: "build_unit", clientID, unit, tile });
      if (tick === 5) intents.push({ type: "spawn", clientID, tile: at(0, 0) });
      // Attacks at ticks 150, 200 and so on up to 650, so that land is owned before most of the
      // buildings need it.
      if (tick > 100 && tick % 50 === 0 && tick < 700) {
        intents.push({ type: "attack", clientID, targetID: null, troops: 10_000 });
      }
      if (tick === 300) build(UnitType.City, at(0, 0));
      if (tick === 350) build(UnitType.Factory, at(20, 0));
      if (tick === 500) build(UnitType.City, at(0, 25));
      // 36 tiles above the centre is still land near the shore, while the warship's 42 is beyond
      // the radius of 40 and thus on water.
      if (tick === 600) build(UnitType.Port, at(0, -36));
      if (tick === 710) build(UnitType.City, at(10, 0));
      if (tick === 750) build(UnitType.Warship, at(0, -42));
    }
    if (tick === 1100) {
      // Column 112 is just inside the west shore of Bob's island, so the boat has to cross the
      // strait.
      intents.push({ type: "boat", clientID: "alice", troops: 3000, dst: game.ref(112, 45) });
    }
    return intents;
  }

  // Accepts units of the simulation and of the view alike. The texts are sorted before they are
  // compared, so the order of the units doesn't matter.
  const unitFacts = (unit: {
    id(): number;
    type(): UnitType;
    tile(): number;
    level(): number;
    owner(): { id(): string };
  }) => `${unit.id()} ${unit.type()} ${unit.level()} of ${unit.owner().id()} on ${unit.tile()}`;

  it("equals the simulation after every tick, including moving ships and trains", async () => {
    const match = await testMatch(islands, startInfo());
    const { game } = match.runner;
    const view = viewOf(islands);
    const seen = new Set<UnitType>();
    for (let tick = 0; tick < 1300; tick++) {
      match.turn(...commands(tick, game));
      // The copy keeps the view from sharing objects with the simulation. Otherwise a later change
      // there could reach the view without an update, and the comparison would prove nothing.
      view.update(structuredClone(lastUpdate(match)));
      for (const unit of game.units()) seen.add(unit.type());
      expect(view.units().map(unitFacts).sort()).toEqual(game.units().map(unitFacts).sort());
      // Units are compared on every tick, but the costly comparison of all 18,000 tiles runs only
      // at ticks 99, 199 and so on up to 1299.
      if (tick % 100 < 99) continue;

      const differing: number[] = [];
      game.forEachTile((tile) => {
        if (game.tileState(tile) !== view.tileState(tile)) differing.push(tile);
      });
      expect(differing).toEqual([]);
      // The tile at x = 100, y = 45 lies midway between the islands, so the range of 80 covers the
      // strait and much of both shores.
      const onTheWay = [45 * 200 + 100, 80, [UnitType.TradeShip, UnitType.Train]] as const;
      expect(view.nearbyUnits(...onTheWay)).toHaveLength(game.nearbyUnits(...onTheWay).length);
      for (const player of game.players()) {
        const mirrored = view.player(player.id());
        expect([mirrored.troops(), mirrored.numTilesOwned(), mirrored.gold()]).toEqual([
          player.troops(),
          player.numTilesOwned(),
          player.gold(),
        ]);
        const rules = game.config();
        // The rules compute these values from the player they are given, so equal results show
        // that the mirrored player supplies the same inputs.
        expect(view.config().maxTroops(mirrored)).toBe(rules.maxTroops(player));
        expect(view.config().troopIncreaseRate(mirrored)).toBe(rules.troopIncreaseRate(player));
      }
      // A railroad can be listed by more than one station; the set keeps it once.
      const railroads = new Set(
        [...game.railNetwork().stations()].flatMap((station) => [...station.getRailroads()]),
      );
      expect(new Map([...view.railroads()].sort(([a], [b]) => a - b))).toEqual(
        new Map([...railroads].sort((a, b) => a.id - b.id).map(({ id, tiles }) => [id, tiles])),
      );
    }
    // Without this, the comparisons above would also pass in a match where no ship or train ever
    // appeared.
    const { Train, TradeShip, TransportShip, Warship } = UnitType;
    expect([Train, TradeShip, TransportShip, Warship].filter((type) => !seen.has(type))).toEqual(
      [],
    );
    // The name comes from the simulation's update, not from the "Me" that was passed to the
    // constructor.
    expect(view.myPlayer()?.name()).toBe("The alice");
  });
});

describe("a player's colours and name", () => {
  it("are the player's own choice, unless the match or the settings prevent it", async () => {
    const start = startInfo();
    const [alice, bob] = start.players;
    // Cosmetics must be set before the view is built, because its constructor collects them by
    // client id.
    alice.cosmetics = { color: { color: "#102030" } };
    const palette = { name: "p", primaryColor: "#405060", secondaryColor: "#708090" };
    // The pattern data is not a usable pattern, yet the palette still counts: its primary colour
    // fills the territory and its secondary colour draws the border.
    bob.cosmetics = { pattern: { name: "x", patternData: "no pattern", colorPalette: palette } };
    const match = await testMatch(islands, start);
    match.turn();
    const view = viewOf(islands, start);
    view.update(lastUpdate(match));
    const look = (clientID: string) => {
      const player = view.playerByClientID(clientID)!;
      return [player.territoryColor().toHex(), player.borderColor().toHex(), player.name()];
    };
    expect(look("alice")).toEqual(["#102030", "#102030", "The alice"]);
    expect(look("bob")).toEqual(["#405060", "#708090", "The bob"]);
    // The setting acts on existing players without a new update, and spares the player's own name.
    new UserSettings().toggleRandomName();
    expect([look("alice")[2], look("bob")[2] === "The bob"]).toEqual(["The alice", false]);
  });
});

describe("the units", () => {
  const startedView = async () => {
    const view = viewOf(islands);
    const match = await testMatch(islands, startInfo());
    // One real turn is needed first, because its update creates the players that own the units.
    match.turn();
    const quiet = lastUpdate(match);
    let tick = 0;
    const step = (...units: Partial<UnitUpdate>[]) => {
      const records = units.map((unit) => ({ ...ship, ...unit }));
      // Replaces only the unit records; everything else from the first turn is repeated. A call
      // without arguments therefore means a tick in which no unit changes.
      const updates = { ...quiet.updates, [GameUpdateType.Unit]: records };
      view.update({ ...quiet, tick: ++tick, updates });
    };
    return { view, step };
  };

  const ship: UnitUpdate = {
    type: GameUpdateType.Unit,
    unitType: UnitType.Warship,
    id: 1,
    troops: 0,
    ownerID: 1,
    isActive: true,
    reachedTarget: false,
    retreating: false,
    pos: 0,
    lastPos: 0,
    markedForDeletion: false,
    targetable: true,
    underConstruction: false,
    missileTimerQueue: [],
    level: 1,
    hasTrainStation: false,
    health: 100,
  };

  it("have one record each for all changes since the last frame", async () => {
    const { view, step } = await startedView();
    step({ pos: 1 });
    // Two changes to one unit in a single update still join the same record. Health goes from 100
    // through 60 to 80, and the record keeps only 100 and 80.
    step({ pos: 2, health: 60 }, { pos: 3, health: 80 });
    const [record, ...others] = view.pendingUnitRenderRecords();
    expect(others).toEqual([]);
    expect(record).toMatchObject({
      tiles: [0, 1, 2, 3],
      becameActive: true,
      healthDecreased: true,
      previousHealth: 100,
      latestHealth: 80,
    });

    step({ pos: 3, isActive: false });
    expect(view.pendingUnitRenderRecords()).toEqual([record]);
    view.clearPendingUnitRenderRecords();
    // The inactive unit is gone from the list at once, but can still be found by its id until the
    // next update.
    expect([view.units(), view.unit(1)?.isActive()]).toEqual([[], false]);
    // Even an empty update first removes inactive units, which yields the record of the deletion.
    step();
    expect(view.drainPendingUnitRenderRecords()).toMatchObject([
      { wasDeactivated: true, wasDeleted: true },
    ]);
  });

  it("include silos, whose readiness is known", async () => {
    const { view, step } = await startedView();
    const readiness = (level: number, ...missileTimerQueue: number[]) => {
      step({ unitType: UnitType.MissileSilo, level, missileTimerQueue });
      return view.unit(1)?.missileReadinesss();
    };
    // Without timers both missiles are ready, which gives 1. With both loading the answer is 0,
    // however long they have been loading.
    expect([readiness(2), readiness(2, 1, 1)]).toEqual([1, 0]);
    // This is the third step, so a timer from tick 1 has run for 2 ticks. One ready missile counts
    // 1, the loading one 2 / cooldown, and the sum is divided by level 2.
    expect(readiness(2, 1)).toBeCloseTo((1 + 2 / view.config().SiloCooldown()) / 2);
  });

  it("are all redrawn if there are too many changes", async () => {
    const { view, step } = await startedView();
    const shouldRedrawAll = () => {
      // The answer must be read before the records are drained, because it depends on them.
      // Draining lets each check start from zero.
      const answer = view.shouldFallbackRedrawUnits();
      view.drainPendingUnitRenderRecords();
      return answer;
    };
    const fleet = Array.from({ length: 2048 }, (_, id) => ({ id: id + 1 }));
    // 2047 changed units are still drawn one by one; 2048 are too many.
    step(...fleet.slice(1));
    expect(shouldRedrawAll()).toBe(false);
    step(...fleet);
    expect(shouldRedrawAll()).toBe(true);
    step();
    expect(shouldRedrawAll()).toBe(false);
    // A single unit can also exceed the limit: 511 moves since the last drain are accepted, and
    // 512 are not.
    for (let pos = 1; pos < 512; pos++) step({ pos });
    expect(shouldRedrawAll()).toBe(false);
    for (let pos = 0; pos < 512; pos++) step({ pos });
    expect(shouldRedrawAll()).toBe(true);
  });
});

/**
 * Fails the test if no turn has run or if the last turn ended with an error, so that a broken
 * simulation is not taken for a wrong mirror.
 */
function lastUpdate({ outputs }: TestMatch): GameUpdate {
  const last = outputs.at(-1);
  if (last === undefined || "errMsg" in last) throw new Error(last?.errMsg);
  return last;
}
