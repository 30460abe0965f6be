/*
 * Tests the three commands on a map with a single row of tiles. `match` builds the game and skips
 * the early ticks in which deletions are refused. Each test then hands executions to `begin` and
 * looks at the units afterwards.
 */
import { expect, it, vi } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { UnitType } from "../../../protocol/vocabulary";
import { testGame } from "../../testing/testGame";
import { DeleteUnitExecution } from "./DeleteUnitExecution";
import { MoveWarshipExecution } from "./MoveWarshipExecution";
import { UpgradeStructureExecution } from "./UpgradeStructureExecution";

/**
 * Keeps the expected refusals out of the output and records them, so that a test can check their
 * text.
 */
const warnings = vi.spyOn(console, "warn").mockImplementation(() => {});

function match() {
  // Tiles count from the left: 0 to 2 are red's, 3 and 4 are blue's, 5 to 7 are water, and 8 is
  // past the end.
  const started = testGame({
    map: ["rrrbb~~~"],
    players: { red: { gold: 10_000_000n }, blue: { gold: 10_000_000n } },
  });
  // Players can't delete units before this tick.
  started.tick(300);
  return started;
}

it("deletes a marked unit after 300 ticks, unless another player captured it", () => {
  const { players, begin, tick } = match();
  const { red, blue } = players;
  const [city, other] = [red.buildUnit(UnitType.City, 0), red.buildUnit(UnitType.City, 2)];
  // Both requests pass the checks on the unit, but the first one starts the player's cooldown, so
  // the second is refused.
  begin(new DeleteUnitExecution(red, city.id()), new DeleteUnitExecution(red, other.id()));
  expect([city.isMarkedForDeletion(), other.isMarkedForDeletion()]).toEqual([true, false]);
  tick(300);
  // After 300 ticks the city still stands. The next tick deletes it and reports the message.
  expect(city.isActive()).toBe(true);
  expect(tick()[GameUpdateType.DisplayEvent]).toMatchObject([
    { message: "events_display.unit_voluntarily_deleted", playerID: red.smallID() },
  ]);
  expect(city.isActive()).toBe(false);

  const deletion = new DeleteUnitExecution(red, other.id());
  begin(deletion);
  // The capture takes the mark away, so the execution ends and the city outlasts the waiting time.
  blue.captureUnit(other);
  tick(302);
  expect([other.isActive(), deletion.isActive()]).toEqual([true, false]);
});

it("deletes only units on the player's own land", () => {
  const { players, begin } = match();
  const { red, blue } = players;
  // Red's city stands on blue's land, red's warship on water, and the last city belongs to blue.
  const units = [
    red.buildUnit(UnitType.City, 3),
    red.buildUnit(UnitType.Warship, 6, { patrolTile: 6 }),
    blue.buildUnit(UnitType.City, 4),
  ];
  warnings.mockClear();
  // No unit has the ID -1, so it is refused in the same way as blue's city.
  begin(...[...units.map((unit) => unit.id()), -1].map((id) => new DeleteUnitExecution(red, id)));
  expect(units.some((unit) => unit.isMarkedForDeletion())).toBe(false);
  expect(warnings.mock.calls.every(([text]) => text.startsWith("SECURITY: "))).toBe(true);
  // A refused request must not start the cooldown.
  expect(red.canDeleteUnit()).toBe(true);
});

it("upgrades a structure unless it is marked for deletion", () => {
  const { players, begin } = match();
  const { red } = players;
  const city = red.buildUnit(UnitType.City, 0);
  const gold = red.gold();
  begin(new UpgradeStructureExecution(red, city.id()));
  expect(city.level()).toBe(2);
  expect(red.gold()).toBeLessThan(gold);
  city.markForDeletion();
  begin(new UpgradeStructureExecution(red, city.id()));
  // The level stays at 2 because the mark blocks the second upgrade.
  expect(city.level()).toBe(2);
});

it("moves only the player's own warships, and only to valid tiles", () => {
  const { players, begin } = match();
  const { red, blue } = players;
  const warship = red.buildUnit(UnitType.Warship, 6, { patrolTile: 6, targetTile: 5 });
  // The first order comes from a player who doesn't own the warship, the second names a fraction,
  // and the third a tile just past the end of the map.
  begin(
    new MoveWarshipExecution(blue, warship.id(), 7),
    new MoveWarshipExecution(red, warship.id(), 5.5),
    new MoveWarshipExecution(red, warship.id(), 8),
  );
  expect([warship.patrolTile(), warship.targetTile()]).toEqual([6, 5]);
  begin(new MoveWarshipExecution(red, warship.id(), 7));
  expect([warship.patrolTile(), warship.targetTile()]).toEqual([7, undefined]);
});
