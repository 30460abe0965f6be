/*
 * Runs trains and stations on a drawn map and checks units, gold and ticks. Each test starts its
 * own match with `twoLands`, connects stations directly or through executions, and then advances
 * the game. The first group follows single trains, the second covers when stations appear and when
 * they launch trains.
 */
import { describe, expect, it, vi } from "vitest";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import type { MotionPlan } from "../../../protocol/match/gameUpdates";
import { GameMode, TeamName, UnitType } from "../../../protocol/vocabulary";
import { drawRows } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { CityExecution } from "../construction/CityExecution";
import { FactoryExecution } from "../construction/FactoryExecution";
import { RailNetworkImpl } from "./RailNetworkImpl";
import { TrainExecution } from "./TrainExecution";
import { TrainStationExecution } from "./TrainStationExecution";

const rich = { gold: 10n ** 9n };

/** Red owns the west and blue the east. */
function twoLands(config: Partial<GameConfig> = {}) {
  // In team games both players join the same team, because the tests need team mates.
  const team = config.gameMode === GameMode.Team ? TeamName.Red : undefined;
  const match = testGame({
    map: drawRows(300, 40, (x) => (x < 50 ? "r" : "b")),
    players: { red: { ...rich, team }, blue: { ...rich, team } },
    config,
  });
  const { game, players } = match;
  const network = game.singleton(RailNetworkImpl);
  const build = (x: number, type = UnitType.City, y = 20) =>
    players[x < 50 ? "red" : "blue"].buildUnit(type, game.ref(x, y));
  // Starts at zero, so the first call of `earned` returns the whole balance. Tests therefore call
  // it once and drop the result before the part they measure.
  let purses = [0n, 0n];
  /** The gold that red and blue got since the last call. */
  const earned = () => {
    const before = purses;
    purses = [players.red.gold(), players.blue.gold()];
    return purses.map((gold, i) => gold - before[i]);
  };
  return { ...match, network, build, earned };
}

describe("a train", () => {
  it("follows its motion plan through all stations on its route", () => {
    const { game, players, network, build, begin, tick } = twoLands();
    const [a, b, c] = [0, 40, 90].map((x) => network.connectStation(build(x)));
    // Connected last and two rows off the line, so it has to become a stop between b and c.
    const onTheLine = network.connectStation(build(60, UnitType.City, 22));
    expect(network.findStationsPath(a, c)).toEqual([a, b, onTheLine, c]);

    let plan: MotionPlan | undefined;
    // Replaces the recorder, so the plan is only kept here for comparison.
    vi.spyOn(game, "recordMotionPlan").mockImplementation((recorded) => {
      plan = recorded;
    });
    begin(new TrainExecution(players.red, a, c));
    if (plan?.kind !== "train") throw new Error("no plan");
    const [engine, ...cars] = players.red.units(UnitType.Train);
    expect(plan).toMatchObject({
      engineUnitId: engine.id(),
      carUnitIds: cars.map((car) => car.id()),
      startTick: game.ticks(),
    });
    // One tail engine and five carriages.
    expect(cars).toHaveLength(6);

    // The engine covers two tiles per tick, so after n ticks it must be at index 2n of the path.
    for (let at = 2; at < plan.path.length; at += 2) {
      tick();
      expect(engine.tile()).toBe(plan.path[at]);
      // In the order of `cars`, from the tail engine to the first carriage. The trail ends one
      // tile behind the engine, so the gaps run from 1 to 1 + 5 × 2 = 11.
      const behind = [11, 9, 7, 5, 3, 1].map((gap) => plan?.path[Math.max(0, at - gap)]);
      // The trail holds 6 × 2 + 3 = 15 tiles and has only 14 after seven ticks. The cars keep
      // their final gaps once it is full, from index 16 on.
      if (at > 14) expect(cars.map((car) => car.tile())).toEqual(behind);
    }
    expect(engine.isActive()).toBe(true);
    // This step goes past the end of the path, which counts as the arrival and removes the train.
    tick();
    expect([engine, ...cars].some((unit) => unit.isActive())).toBe(false);
    expect(engine.reachedTarget()).toBe(true);
  });

  // The team mates are allies too, but get 25,000 instead of 35,000, because the team relation
  // comes first.
  it.each([
    ["other players", {}, false, 25_000n],
    ["allies", {}, true, 35_000n],
    ["team mates", { gameMode: GameMode.Team, playerTeams: 2 }, true, 25_000n],
  ])(
    "pays both owners if they are %s, and pays less at its owner's stations",
    (_, config, areAllies, gold) => {
      const { players, network, build, begin, tick, earned } = twoLands(config);
      const { red, blue } = players;
      if (areAllies) red.createAllianceRequest(blue)?.accept();
      const [factory, home, abroad] = [
        build(0, UnitType.Factory),
        build(40),
        build(80, UnitType.Port),
      ].map((unit) => network.connectStation(unit));
      begin(new TrainExecution(red, factory, abroad));
      earned();
      // 25 ticks cover 50 tiles, enough for home 40 columns away but not for the port at 80.
      tick(25);
      expect(earned()).toEqual([10_000n, 0n]);
      tick(25);
      expect(earned()).toEqual([gold, gold]);
      // A train doesn't trade at the station where it starts, and its only stop here is a factory.
      begin(new TrainExecution(red, home, factory));
      tick(50);
      expect(earned()).toEqual([0n, 0n]);
    },
  );

  it("pays its new owner after a capture", () => {
    const { players, network, build, begin, tick, earned } = twoLands();
    const { red, blue } = players;
    const [from, to] = [0, 40].map((x) => network.connectStation(build(x)));
    begin(new TrainExecution(red, from, to));
    // Captures the stations along with the train, so blue trades with itself and is paid once.
    for (const unit of red.units()) blue.captureUnit(unit);
    earned();
    tick(25);
    expect(earned()).toEqual([0n, 10_000n]);
  });

  it("ends when the next station refuses trade or is destroyed", () => {
    const { players, network, build, begin, tick, earned } = twoLands();
    const { red, blue } = players;
    const [from, to] = [0, 80].map((x) => network.connectStation(build(x)));
    const trains = () => red.units(UnitType.Train).length;
    earned();
    begin(new TrainExecution(red, from, to));
    tick(5);
    expect(trains()).toBe(7);
    // Trade is checked before each move, so the train ends on its way, long before the station.
    blue.addEmbargo(red, false);
    tick();
    expect(trains()).toBe(0);
    // Otherwise the second train would end because of the embargo and not the destroyed station.
    blue.stopEmbargo(red);

    begin(new TrainExecution(red, from, to));
    tick(5);
    to.unit.delete();
    tick();
    // Covers the gold of both trains, because `earned` was last called before the first one.
    expect([trains(), ...earned()]).toEqual([0, 0n, 0n]);
  });
});

describe("stations", () => {
  it("are created by the first factory in range, one for each structure", () => {
    const { network, build, begin, tick } = twoLands();
    // The last city is 101 columns from the nearest factory built below, the others at most 39.
    const cities = [0, 40, 99, 161].map((x) => build(x));
    begin(...cities.map((city) => new CityExecution(city)));
    tick(3);
    expect(network.stations().size).toBe(0);

    const factories = [20, 60].map((x) => build(x, UnitType.Factory));
    begin(...factories.map((factory) => new FactoryExecution(factory)));
    const late = build(110);
    begin(new CityExecution(late));
    tick(3);
    const served = [...network.stations()].map(({ unit }) => unit);
    expect(new Set(served)).toEqual(new Set([...cities.slice(0, 3), ...factories, late]));
    expect(cities[3].hasTrainStation()).toBe(false);
  });

  it("are not created for a destroyed structure", () => {
    const { network, build, begin, tick } = twoLands();
    const city = build(0);
    begin(new TrainStationExecution(city));
    // The station would be created in the execution's first `tick`, which checks first whether the
    // unit is still active.
    city.delete();
    tick();
    expect(network.stations().size).toBe(0);
  });

  it("of factories send trains to all trading players, at most every ten ticks", () => {
    const { game, players, build, begin, tick } = twoLands();
    const { red, blue } = players;
    const factory = build(0, UnitType.Factory);
    // Each level draws its own chance to launch, so a high level gives enough trains to measure.
    for (let level = 1; level < 40; level++) factory.increaseLevel();
    const launches = (ticks: number) => {
      const starts: number[] = [];
      for (let i = 0; i < ticks; i++) {
        // Compares the units and not their number, which could stay the same if one train ends as
        // another starts.
        const before = new Set(red.units(UnitType.Train));
        tick();
        if (red.units(UnitType.Train).some((unit) => !before.has(unit))) starts.push(game.ticks());
      }
      return starts;
    };
    begin(new FactoryExecution(factory));
    // The factory is alone in its cluster, and factories are no trade destinations.
    expect(launches(300)).toEqual([]);

    blue.addEmbargo(red, false);
    begin(new CityExecution(build(60)));
    expect(launches(300)).toEqual([]);
    blue.stopEmbargo(red);
    const starts = launches(1000);
    expect(starts.length).toBeGreaterThan(10);
    const gaps = starts.slice(1).map((start, i) => start - starts[i]);
    // The cooldown counts from the last launch, so failed draws never shorten a gap below ten
    // ticks.
    expect(Math.min(...gaps)).toBeGreaterThanOrEqual(10);
  });
});
