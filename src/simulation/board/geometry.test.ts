/*
 * Checks the geometry helpers on a small map of 20 by 10 tiles, with expected values that can be
 * counted by hand. Many cases concern empty input, ties between equally near tiles and positions
 * beyond the edge. The tests share the map, and the one for the central tile changes owners on it.
 */
import { expect, test } from "vitest";
import { Cell } from "./Cell";
import { GameMap, type TileRef } from "./GameMap";
import {
  boxCenter,
  centralBorderTile,
  circleFilter,
  closestTileTo,
  closestTwoTiles,
  everyOnSquareRing,
  manhattanFilter,
  tileBoundingBox,
} from "./geometry";
import { TileSet } from "./TileSet";

const map = new GameMap(20, 10, new Uint8Array(200).fill(128), 200);
const tiles = (...cells: [x: number, y: number][]) => cells.map(([x, y]) => map.ref(x, y));

test("a box contains its corners, and the box of no tiles is empty", () => {
  const land = tiles([3, 7], [8, 2]);
  expect(tileBoundingBox(map, land)).toEqual({ min: new Cell(3, 2), max: new Cell(8, 7) });
  // The sides are 5 long, and half of that is rounded down: 3 + 2 and 2 + 2.
  expect(boxCenter(tileBoundingBox(map, land))).toEqual(new Cell(5, 4));
  expect(tileBoundingBox(map, []).min.x).toBe(Number.POSITIVE_INFINITY);
});

/** The tiles of the ring, row by row. */
function squareRing(x: number, y: number, radius: number): TileRef[] {
  const ring: TileRef[] = [];
  // `push` returns the new length, which is above 0, so the walk never stops early.
  everyOnSquareRing(map, map.ref(x, y), radius, (tile) => ring.push(tile) > 0);
  return ring.sort((a, b) => a - b);
}

test("a ring keeps its distance from the center and stays on the map", () => {
  expect(squareRing(5, 5, 1)).toEqual(
    tiles([4, 4], [5, 4], [6, 4], [4, 5], [6, 5], [4, 6], [5, 6], [6, 6]),
  );
  expect(squareRing(0, 0, 1)).toEqual(tiles([1, 0], [0, 1], [1, 1]));
  const isLeftOf = (limit: number) => (tile: TileRef) => map.x(tile) < limit;
  // The ring covers columns 3 to 7, so a limit of 8 passes and a limit of 7 fails at column 7.
  expect(everyOnSquareRing(map, map.ref(5, 5), 2, isLeftOf(8))).toBe(true);
  expect(everyOnSquareRing(map, map.ref(5, 5), 2, isLeftOf(7))).toBe(false);
});

test("finds the closest tile, the first of several", () => {
  const [a, b, c] = tiles([1, 1], [5, 1], [9, 1]);
  // `a` and `b` are both 2 away, and `a` comes first in the list.
  expect(closestTileTo(map, [c, a, b], map.ref(3, 1))).toEqual([a, 2]);
  expect(closestTileTo(map, [], a)).toEqual([null, Number.POSITIVE_INFINITY]);
  expect(closestTwoTiles(map, [c, a], tiles([7, 1], [19, 9]))).toEqual({ x: c, y: map.ref(7, 1) });
  expect(closestTwoTiles(map, [], [a])).toBeNull();
});

test("the central tile of a ring around foreign land lies on the ring", () => {
  const ring = squareRing(5, 5, 2);
  const player = { smallID: () => 3, borderTiles: () => new TileSet(ring) };
  for (const tile of ring) map.setOwnerID(tile, 3);
  // The middle of the box, (5, 5), isn't the player's. The middles of the four sides are equally
  // near to it, and (5, 3) comes first in the border.
  expect(centralBorderTile(map, player)).toBe(map.ref(5, 3));
  map.setOwnerID(map.ref(5, 5), 3);
  expect(centralBorderTile(map, player)).toBe(map.ref(5, 5));
  expect(centralBorderTile(map, { ...player, borderTiles: () => new TileSet() })).toBeNull();
});

test("filters with `fromCorner` give shapes of even width", () => {
  const center = map.ref(5, 5);
  const count = (filter: ReturnType<typeof circleFilter>) => map.bfs(center, filter).size;
  // From the corner, the offsets are -0.5 and 0.5 for the four nearest tiles, whose squares add up
  // to 0.5. The next offset, 1.5, already gives more than 1.
  expect([circleFilter(center, 1), circleFilter(center, 1, true)].map(count)).toEqual([5, 4]);
  expect([manhattanFilter(center, 2), manhattanFilter(center, 2, true)].map(count)).toEqual([
    13, 12,
  ]);
});
