/*
 * Checks the searches of `UnitGrid` on a map that spans several cells, with small fake units. The
 * tests cover the order of results, the exact limit of the range, the filters by owner and state,
 * and the bookkeeping when a unit moves or is removed.
 */
import { expect, test } from "vitest";
import { UnitType } from "../../protocol/vocabulary";
import { GameMap } from "./GameMap";
import { UnitGrid } from "./UnitGrid";

/**
 * With cells of 100 tiles this gives three columns and two rows, the last of each only partly
 * filled.
 */
const map = new GameMap(250, 120, new Uint8Array(250 * 120), 0);

class TestUnit {
  active = true;
  underConstruction = false;
  private previous: number;

  constructor(
    readonly name: string,
    private readonly kind: UnitType,
    private at: number,
  ) {
    this.previous = at;
  }

  type = () => this.kind;
  tile = () => this.at;
  lastTile = () => this.previous;
  isActive = () => this.active;
  isUnderConstruction = () => this.underConstruction;
  owner = () => ({ id: () => `owner of ${this.name}` });

  move(to: number) {
    // Keeps the tile before the move, which `updateUnitCell` reads through `lastTile` to find the
    // old cell.
    this.previous = this.at;
    this.at = to;
  }
}

function gridWith(...units: TestUnit[]) {
  const grid = new UnitGrid<TestUnit>(map);
  for (const unit of units) grid.addUnit(unit);
  return grid;
}

test("finds the units in range, in all cells, ordered by type", () => {
  const port = new TestUnit("port", UnitType.Port, map.ref(80, 50));
  const city = new TestUnit("city", UnitType.City, map.ref(90, 50));
  const far = new TestUnit("far", UnitType.City, map.ref(110, 50));
  const grid = gridWith(port, far, city);
  const names = (range: number, types: UnitType[]) =>
    grid.nearbyUnits(map.ref(80, 50), range, types).map(({ unit }) => unit.name);

  // `port` and `city` share the first cell, where the order of `types` decides. `far` is a city
  // too, but comes last because it is in the next cell.
  expect(names(30, [UnitType.City, UnitType.Port])).toEqual(["city", "port", "far"]);
  // The search still visits the cell of `far`, since 80 + 29 reaches column 109, but 900 is more
  // than 29 * 29.
  expect(names(29, [UnitType.City, UnitType.Port])).toEqual(["city", "port"]);
  expect(names(0, [UnitType.Port])).toEqual(["port"]);
  expect(grid.nearbyUnits(map.ref(80, 50), 30, UnitType.City, (e) => e.distSquared > 100)).toEqual([
    { unit: far, distSquared: 900 },
  ]);
  expect(grid.hasUnitNearby(far.tile(), 30, UnitType.Port, "owner of port")).toBe(true);
  expect(grid.hasUnitNearby(far.tile(), 30, UnitType.Port, "owner of city")).toBe(false);
  expect(grid.anyUnitNearby(far.tile(), 30, [UnitType.City], (unit) => unit === city)).toBe(true);
});

test("skips inactive units, and by default those under construction", () => {
  const site = new TestUnit("site", UnitType.City, 0);
  const grid = gridWith(site);
  // The grid isn't told about this change, because it asks the units for their state at each
  // search.
  site.underConstruction = true;
  expect(grid.hasUnitNearby(0, 5, UnitType.City)).toBe(false);
  expect(grid.hasUnitNearby(0, 5, UnitType.City, undefined, true)).toBe(true);
  site.active = false;
  expect(grid.hasUnitNearby(0, 5, UnitType.City, undefined, true)).toBe(false);
});

test("finds a unit at its new tile after a move, and not after its removal", () => {
  const ship = new TestUnit("ship", UnitType.Warship, map.ref(99, 119));
  const grid = gridWith(ship);
  ship.move(map.ref(249, 119));
  // Moves the ship from cell 3 to cell 5. Without this call the search below, which visits only
  // the last column, would miss it.
  grid.updateUnitCell(ship);
  expect(grid.hasUnitNearby(map.ref(249, 100), 19, UnitType.Warship)).toBe(true);
  grid.removeUnit(ship);
  expect(grid.hasUnitNearby(map.ref(125, 60), 200, UnitType.Warship)).toBe(false);
});
