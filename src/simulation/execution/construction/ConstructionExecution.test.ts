/*
 * Follows constructions tick by tick on a map of plains, 40 tiles wide and 10 high, with red on
 * the left half and blue on the right. The tests cover the countdown, the loss of a structure to
 * capture or destruction, instant build, bombs and the refusals.
 */
import { expect, it, vi } from "vitest";
import { UnitType } from "../../../protocol/vocabulary";
import { plains } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { SAMLauncherExecution } from "../defence/SAMLauncherExecution";
import { ConstructionExecution } from "./ConstructionExecution";

const warnings = vi.spyOn(console, "warn").mockImplementation(() => {});

/**
 * Tile 205 is column 5 of row 5, on red's land, and tile 230 is column 30 of the same row, on
 * blue's. Factories are disabled for the sake of one refusal below.
 */
const match = (instantBuild = false) =>
  testGame({
    map: plains(40, 10),
    players: { red: { gold: 10_000_000n, land: [0, 0, 20, 10] }, blue: { land: [20, 0, 20, 10] } },
    config: { instantBuild, disabledUnits: [UnitType.Factory] },
  });

it("starts a structure's execution when its construction is complete, even after a capture", () => {
  const { game, players, begin, tick } = match();
  const { red, blue } = players;
  begin(new ConstructionExecution(red, UnitType.SAMLauncher, 205));
  tick();
  const [launcher] = red.units();
  expect([launcher.tile(), launcher.isUnderConstruction()]).toEqual([205, true]);
  // The cost is paid when the structure is placed, not when it is complete.
  expect(red.gold()).toBeLessThan(10_000_000n);
  blue.captureUnit(launcher);
  // These 300 ticks bring the countdown to 0, but it takes one more tick to complete the launcher.
  tick(300);
  expect(launcher.isUnderConstruction()).toBe(true);
  tick();
  expect(launcher.isUnderConstruction()).toBe(false);
  // The launcher gets its own execution although the player who ordered it no longer owns it.
  const works = () => game.executions().some((one) => one instanceof SAMLauncherExecution);
  expect(works()).toBe(true);
});

it("ends if the structure is destroyed during construction", () => {
  const { players, begin, tick } = match();
  const construction = new ConstructionExecution(players.red, UnitType.City, 205);
  begin(construction);
  tick();
  players.red.units()[0].delete();
  // The construction notices the loss in its next tick.
  tick();
  expect(construction.isActive()).toBe(false);
});

it("builds at once in a match with instant build", () => {
  const { players, begin, tick } = match(true);
  begin(new ConstructionExecution(players.red, UnitType.City, 205));
  tick();
  // The structure is placed and completed in the same tick.
  expect(players.red.units()[0].isUnderConstruction()).toBe(false);
});

it("starts the execution of the bomb itself", () => {
  const { players, begin, tick } = match();
  const { red } = players;
  red.buildUnit(UnitType.MissileSilo, 205);
  begin(new ConstructionExecution(red, UnitType.AtomBomb, 230, false));
  // The construction only adds the bomb's execution, and that one builds the bomb, so the test
  // allows a second tick.
  tick(2);
  expect(red.units(UnitType.AtomBomb)).toHaveLength(1);
});

it.each([
  {
    type: UnitType.Factory,
    tile: 205,
    text: "cannot build construction Factory because it is disabled",
  },
  { type: UnitType.City, tile: 5.5, text: "cannot build construction invalid tile 5.5" },
  { type: UnitType.TradeShip, tile: 205, text: "unit type Trade Ship cannot be constructed" },
])("refuses: $text", ({ type, tile, text }) => {
  const { players, begin, tick } = match();
  begin(new ConstructionExecution(players.red, type, tile));
  // The disabled type and the invalid tile are refused in `init`, but the trade ship only in the
  // first tick.
  tick(2);
  expect(warnings).toHaveBeenLastCalledWith(text);
  // A refused construction costs nothing.
  expect(players.red.gold()).toBe(10_000_000n);
});
