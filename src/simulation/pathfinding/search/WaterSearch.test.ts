/*
 * Runs the water searches on small drawn maps, through both wrappers of `WaterSearch`.
 */
import { expect, test } from "vitest";
import { drawnMap } from "../../testing/drawnMaps";
import { AStarWater } from "./AStarWater";
import { AStarWaterBounded } from "./AStarWaterBounded";

/**
 * The ring of land encloses a lake of four tiles, x from 3 to 6 in row 2.
 */
const strait = drawnMap(
  "~~~~~~~~~~", //
  "~~......~~",
  "~~.~~~~.~~",
  "~~......~~",
  "~~~~~~~~~~",
);
const at = (x: number, y: number) => strait.ref(x, y);

test("goes around land, except if the goal is on land", () => {
  const search = new AStarWater(strait);
  const around = search.findPath([at(1, 0), at(1, 3)], at(8, 4))!;
  expect(around[0]).toBe(at(1, 3));
  expect(around.every((tile) => strait.isWater(tile))).toBe(true);
  expect(search.findPath(at(4, 0), at(4, 1))).toEqual([at(4, 0), at(4, 1)]);
  // Starts are not checked for land, so a path can also begin on it.
  expect(search.findPath(at(4, 1), at(4, 0))).toEqual([at(4, 1), at(4, 0)]);
  expect(search.findPath(at(4, 0), at(4, 0))).toEqual([at(4, 0)]);
});

test("finds no path to separate water", () => {
  const search = new AStarWater(strait);
  // The few tiles run out long before the flood from the goal would begin, so the empty queue ends
  // this search.
  expect(search.findPath(at(0, 0), at(4, 2))).toBeNull();
  expect(search.findPath(at(4, 2), at(0, 0))).toBeNull();
  expect(search.findPath([at(0, 0), at(3, 2)], at(4, 2))).toEqual([at(3, 2), at(4, 2)]);
});

test("avoids coasts and stays close to the straight line", () => {
  const bay = drawnMap(...Array.from({ length: 30 }, (_, y) => (y === 0 ? "." : "~").repeat(30)));
  const along = new AStarWater(bay).findPath(bay.ref(2, 1), bay.ref(27, 1))!;
  // The direct way along row 1 would have 26 tiles, each beside the land of row 0.
  expect(along.filter((tile) => bay.magnitude(tile) < 3).length).toBeLessThan(14);

  const across = new AStarWater(bay).findPath(bay.ref(5, 8), bay.ref(17, 20))!;
  // 12 columns and 12 rows make 24 steps, thus 25 tiles.
  expect(across).toHaveLength(25);
  for (const tile of across) expect(Math.abs(bay.x(tile) - 5 - (bay.y(tile) - 8))).toBeLessThan(2);
});

test("a bounded search stays in its box, and moves outside ends to its edge", () => {
  const search = new AStarWaterBounded(strait, 10);
  const topRow = { minX: 0, maxX: 9, minY: 0, maxY: 0 };
  // The box has exactly 10 tiles, the full capacity. One more row makes 20, which gives null.
  expect(search.searchBounded(at(0, 1), at(2, 0), topRow)).toEqual([at(0, 0), at(1, 0), at(2, 0)]);
  expect(search.searchBounded(at(0, 0), at(9, 4), topRow)?.at(-1)).toBe(at(9, 0));
  expect(search.searchBounded(at(0, 0), at(2, 0), { ...topRow, maxY: 1 })).toBeNull();
});
