/*
 * Checks units on a map of one row, where red owns tiles 0 to 2 and blue tiles 3 to 5. Simple
 * rules are tested by calling the unit directly. Tests of what the page gets make the change
 * through an execution passed to `begin`, which returns the updates collected while it runs.
 */
import { describe, expect, it } from "vitest";
import { GameUpdateType } from "../../protocol/match/gameUpdates";
import { MessageType, TrainType, UnitType } from "../../protocol/vocabulary";
import { UpgradeStructureExecution } from "../execution/commands/UpgradeStructureExecution";
import { testGame } from "../testing/testGame";

function match() {
  return testGame({ map: ["rrrbbb"], players: { red: { gold: 10_000_000n }, blue: {} } });
}

describe("health", () => {
  it("falls by whole points and stays within its limits", () => {
    const { red } = match().players;
    const warship = red.buildUnit(UnitType.Warship, 0);
    // The change is rounded down to -251, and 1000 - 251 is 749.
    warship.modifyHealth(-250.7);
    expect(warship.health()).toBe(749);
    warship.modifyHealth(5000);
    expect(warship.toUpdate().health).toBe(1000);
  });

  it("names the attacker who destroyed the unit", () => {
    const { game, players } = match();
    const warship = players.red.buildUnit(UnitType.Warship, 0);
    warship.modifyHealth(-1000, players.blue);
    expect(warship.isActive()).toBe(false);
    expect(warship.destroyer()).toBe(players.blue);
    expect(players.red.units()).toEqual([]);
    expect(game.nearbyUnits(0, 10, UnitType.Warship)).toEqual([]);
    // The counters are built, destroyed, captured and lost. Red built and lost one warship. Blue
    // destroyed one, and its list ends there because no later counter was used.
    expect(game.stats().stats()).toEqual({
      "red-client": { units: { wshp: [1n, 0n, 0n, 1n] } },
      "blue-client": { units: { wshp: [0n, 1n] } },
    });
    expect(() => warship.delete()).toThrow("cannot delete Unit:Warship,owner:red not active");
  });
});

it("a captured unit comes last in its new owner's list and loses its deletion mark", () => {
  const { players, tick } = match();
  const { red, blue } = players;
  const city = red.buildUnit(UnitType.City, 0);
  const port = blue.buildUnit(UnitType.Port, 5);
  city.markForDeletion();
  blue.captureUnit(city);
  expect(red.units()).toEqual([]);
  expect(blue.units()).toEqual([port, city]);
  expect(city.isMarkedForDeletion()).toBe(false);
  expect(city.toUpdate()).toMatchObject({ ownerID: 2, lastOwnerID: 1, markedForDeletion: false });
  expect(() => blue.captureUnit(city)).toThrow(
    /^Cannot capture unit, Player:{name:blue,.* already owns Unit:City,owner:blue$/,
  );
  tick();
});

it("a marked unit is overdue one tick after its deletion tick", () => {
  const { players, tick } = match();
  const city = players.red.buildUnit(UnitType.City, 0);
  city.markForDeletion();
  // The mark lasts 300 ticks here. At its last tick the unit isn't overdue yet, as the clock must
  // be past the deletion tick.
  tick(300);
  expect(city.isOverdueDeletion()).toBe(false);
  tick();
  expect(city.isOverdueDeletion()).toBe(true);
});

it("a silo has one missile slot per level, and a new slot must load first", () => {
  const { players, tick } = match();
  const silo = players.red.buildUnit(UnitType.MissileSilo, 0);
  expect(silo.isInCooldown()).toBe(false);
  silo.launch();
  // A copy, because the queue is the unit's live list.
  const launches = [...silo.missileTimerQueue()];
  // Moves the clock, so the slot added next has another tick than the launch and the two can be
  // told apart.
  tick();
  silo.increaseLevel();
  // Both slots of level 2 are loading now, one from the launch and one from the upgrade.
  expect(silo.isInCooldown()).toBe(true);
  // Removes the newest entry, which leaves that of the launch.
  silo.decreaseLevel();
  expect(silo.missileTimerQueue()).toEqual(launches);
  silo.reloadMissile();
  expect(silo.isInCooldown()).toBe(false);
  // The silo falls from level 1 to 0, which destroys it.
  silo.decreaseLevel(players.blue);
  expect(silo.destroyer()).toBe(players.blue);
});

it.each([
  [UnitType.City, undefined, 1],
  [UnitType.MIRVWarhead, undefined, 0],
  [UnitType.Train, TrainType.Engine, 1],
  [UnitType.Train, TrainType.Carriage, 0],
])("the owner gets one message about a lost %s (%s), or none", (type, trainType, messages) => {
  const { game, players, begin } = match();
  const unit = players.red.buildUnit(type, 0, { trainType });
  // Deletes the unit inside a tick, so the message and the last update are in the result.
  const { [GameUpdateType.DisplayEvent]: events, [GameUpdateType.Unit]: units } = begin({
    init: () => unit.delete(),
    tick() {},
    isActive: () => false,
  });
  expect(events.map((event) => event.messageType)).toEqual(
    Array(messages).fill(MessageType.UNIT_DESTROYED),
  );
  expect(units).toMatchObject([{ id: unit.id(), isActive: false }]);
  expect(game.units()).toEqual([]);
});

it("the trajectory index stays within the trajectory", () => {
  const { red } = match().players;
  const trajectory = [0, 1, 2].map((tile) => ({ tile, targetable: true }));
  const bomb = red.buildUnit(UnitType.AtomBomb, 0, { trajectory });
  // Three points have the indexes 0 to 2, so 7 becomes 2 and -1 becomes 0.
  bomb.setTrajectoryIndex(7);
  expect(bomb.trajectoryIndex()).toBe(2);
  bomb.setTrajectoryIndex(-1);
  expect(bomb.trajectoryIndex()).toBe(0);
});

it("the page gets a unit once a tick, even after many changes", () => {
  const { players, begin } = match();
  const silo = players.red.buildUnit(UnitType.MissileSilo, 0);
  const upgrades = Array.from(
    { length: 20 },
    () => new UpgradeStructureExecution(players.red, silo.id()),
  );
  const { [GameUpdateType.Unit]: reports } = begin(...upgrades);
  // One report for all upgrades, with the level after the last of them.
  expect(reports.map(({ level }) => level)).toEqual([silo.level()]);
  // Makes sure that the single report stands for many changes.
  expect(silo.level()).toBeGreaterThan(5);
});

it("the page gets a ship that loses troops or health, even if the ship doesn't move", () => {
  const { players, begin } = match();
  const boat = players.red.buildUnit(UnitType.TransportShip, 0, { troops: 500 });
  const warship = players.red.buildUnit(UnitType.Warship, 0);
  const { [GameUpdateType.Unit]: reports } = begin({
    init() {
      boat.setTroops(200);
      warship.modifyHealth(-250);
    },
    tick() {},
    isActive: () => false,
  });
  // The reports follow the order of the changes, and the warship has 1000 - 250 points.
  expect(reports).toMatchObject([{ troops: 200 }, { health: 750 }]);
});
