/*
 * Checks the counting of land and the choice of affected players on a single row of tiles, with a
 * real map and unit grid but no match. The target is tile 5, so the inner radius covers tiles 3 to
 * 7 and the outer one tiles 1 to 9.
 */
import { expect, it } from "vitest";
import { UnitType } from "../../../protocol/vocabulary";
import { GameMap } from "../../board/GameMap";
import { type GridUnit, UnitGrid } from "../../board/UnitGrid";
import { computeNukeBlastCounts, nukeAffectedPlayers } from "./nukeAffectedPlayers";

/** A row of land, without a match. Each digit is the small id of a tile's owner. */
function site(owners: string) {
  const land = new Uint8Array(owners.length).fill(1 << 7);
  const map = new GameMap(owners.length, 1, land, owners.length);
  for (let x = 0; x < owners.length; x++) map.setOwnerID(x, Number(owners[x]));
  const grid = new UnitGrid<GridUnit & { owner(): { id(): string; smallID(): number } }>(map);
  const addCity = (tile: number, smallID: number, inConstruction = false) =>
    grid.addUnit({
      type: () => UnitType.City,
      tile: () => tile,
      lastTile: () => tile,
      isActive: () => true,
      isUnderConstruction: () => inConstruction,
      owner: () => ({ id: () => `${smallID}`, smallID: () => smallID }),
    });
  const game = {
    ownerID: map.ownerID.bind(map),
    circleSearch: map.circleSearch.bind(map),
    nearbyUnits: grid.nearbyUnits.bind(grid),
  };
  return { game, addCity };
}

const blast = { targetTile: 5, magnitude: { inner: 2, outer: 4 } };

it("counts the tiles in a blast, and half of each tile outside the inner radius", () => {
  const { game } = site("11223330001");
  // Player 2 has tile 3 in full and tile 2 by half, which makes 1.5. Player 1 gets half for tile
  // 1, and tile 10 is out of range.
  expect([...computeNukeBlastCounts({ game, ...blast })]).toEqual([
    [1, 0.5],
    [2, 1.5],
    [3, 3],
  ]);
});

it("includes players with more land than the threshold or with a finished structure", () => {
  const { game, addCity } = site("11223330001");
  addCity(1, 4);
  addCity(2, 5, true);
  addCity(0, 6);
  // Player 2 has exactly 1.5, which isn't more than the threshold. The city of 4 lies exactly on
  // the outer radius and counts, that of 5 is unfinished, and that of 6 is too far away.
  expect([...nukeAffectedPlayers({ game, ...blast, threshold: 1.5 })]).toEqual([3, 4]);
});
