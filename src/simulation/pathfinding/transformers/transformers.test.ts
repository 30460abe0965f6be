/*
 * Checks the wrappers around a path search one at a time, on small drawn maps. The inner search is
 * a mock, so a test sees both what a wrapper passes on, through the recorded calls, and what it
 * makes of the path that comes back. Only the smoothing tests add a real tile search, for the ends
 * of the path. Two tests keep one finder while land turns into water, so there the order matters:
 * fill the cache, change the map, then search again.
 */
import { expect, test, vi } from "vitest";
import type { GameMap, TileRef } from "../../board/GameMap";
import { drawnMap, drawRows } from "../../testing/drawnMaps";
import type { PathFinder } from "../PathFinder";
import { AStarWaterBounded } from "../search/AStarWaterBounded";
import { CachingTransformer } from "./CachingTransformer";
import { ComponentCheckTransformer } from "./ComponentCheckTransformer";
import { MiniMapTransformer } from "./MiniMapTransformer";
import { ShoreCoercingTransformer } from "./ShoreCoercingTransformer";
import { SmoothingTransformer } from "./SmoothingTransformer";

/** A fake search that always returns the same path. */
function fixedSearch(path: TileRef[] | null) {
  // Each call returns a new array, so a finder that changes its result in place can't alter the
  // path of the next call.
  const findPath = vi.fn<PathFinder<TileRef>["findPath"]>(() => path && [...path]);
  return { findPath };
}

test("converts a path on the mini map to single steps between the real ends", () => {
  const map = drawnMap(...Array(6).fill("~".repeat(9)));
  const miniMap = drawnMap(...Array(3).fill("~~~~"));
  // On the mini map, 4 tiles wide, these are (0, 0), (1, 0), (2, 0) and (2, 1). Doubled, they
  // become (0, 0), (2, 0), (4, 0) and (4, 2) on the map.
  const inner = fixedSearch([0, 1, 2, 6]);
  const finder = new MiniMapTransformer(inner, map, miniMap);

  expect(finder.findPath([map.ref(8, 5), map.ref(1, 1)], map.ref(5, 2))).toEqual(
    Uint32Array.from(
      [
        [1, 1],
        [0, 0],
        [1, 0],
        [2, 0],
        [3, 0],
        [4, 0],
        [4, 1],
        [4, 2],
        [5, 2],
      ],
      ([x, y]) => map.ref(x, y),
    ),
  );
  // x = 8 is the last column of the map, which belongs to x = 3 on the mini map.
  expect(inner.findPath).toHaveBeenCalledWith([11, 0], 6);
  // Both ends now lie on the enlarged path: tile 2 is (2, 0) and tile 13 is (4, 1). The result is
  // cut to the part between them, without (0, 0), (1, 0) and (4, 2).
  expect(finder.findPath(2, map.ref(4, 1))).toEqual(Uint32Array.of(2, 3, 4, 13));
});

test("a path from or to land uses the adjacent water with the most water around it", () => {
  const map = drawnMap(
    ".~..~", //
    "~~.~~",
    ".~...",
    ".~...",
  );
  // Three of its four neighbours are water. The other water beside `west`, at (3, 1), has only one
  // such neighbour, so the choice is clear.
  const open = map.ref(1, 1);
  const inner = fixedSearch([open, map.ref(1, 2)]);
  const finder = new ShoreCoercingTransformer(inner, map);
  // All three are land. `inland` touches no water, so it can be neither a start nor a goal.
  const [west, south, inland] = [map.ref(2, 1), map.ref(0, 2), map.ref(4, 3)];
  expect(finder.findPath(west, south)).toEqual([west, open, map.ref(1, 2), south]);
  expect(finder.findPath([inland, open], open)).toEqual([open, map.ref(1, 2)]);
  // `inland` was dropped, and the one start left is passed as a plain tile, not as an array.
  expect(inner.findPath).toHaveBeenLastCalledWith(open, open);
  expect(finder.findPath(inland, open)).toBeNull();
  expect(finder.findPath(open, inland)).toBeNull();
});

test("searches only from starts in the same water as the goal", () => {
  const inner = fixedSearch([1]);
  // The parity of a tile stands for its body of water: odd tiles are in one, even tiles in the
  // other.
  const finder = new ComponentCheckTransformer(inner, (tile) => tile % 2);
  finder.findPath([1, 2, 3], 5);
  finder.findPath([1, 2], 4);
  expect(finder.findPath([1, 3], 4)).toBeNull();
  // Only two calls, because the last query has no start in the water of its goal and must end
  // before the inner search.
  expect(inner.findPath.mock.calls).toEqual([
    [[1, 3], 5],
    [2, 4],
  ]);
});

function smoother(map: GameMap, path: TileRef[] | null): SmoothingTransformer {
  // The capacity covers the whole map, so no search box can be too large for it.
  const endSearch = new AStarWaterBounded(map, map.width() * map.height());
  return new SmoothingTransformer(fixedSearch(path), map, endSearch);
}

test("straightens a path with detours, on water and between the same ends", () => {
  const map = drawnMap(
    ...Array.from({ length: 60 }, (_, y) =>
      y > 20 && y < 30 ? `${"~".repeat(40)}${".".repeat(10)}${"~".repeat(50)}` : "~".repeat(100),
    ),
  );
  // First up along the left edge of the map, then right along the upper edge.
  const detour = [
    ...Array.from({ length: 56 }, (_, i) => map.ref(2, 57 - i)),
    ...Array.from({ length: 95 }, (_, i) => map.ref(3 + i, 2)),
  ];
  // The arguments don't matter, because the fake search ignores them and returns `detour`.
  const smooth = smoother(map, detour).findPath(0, 0)!;
  expect([smooth[0], smooth.at(-1)]).toEqual([detour[0], detour.at(-1)]);
  // The detour has 151 tiles, and its ends are 95 + 55 = 150 steps apart, so it is already as
  // short as possible. Smoothing may change its shape but not its length.
  expect(smooth).toHaveLength(detour.length);
  // `slice(1)` shifts the index by one, so `smooth[i]` is the tile before `tile`.
  smooth.slice(1).forEach((tile, i) => {
    expect(map.isWater(tile) && map.manhattanDist(tile, smooth[i])).toBe(1);
  });
  // Counts the changes of direction. The detour has a single one, while a slanted line made of
  // single steps has many.
  const turns = smooth.filter(
    (tile, i) => i > 1 && tile - smooth[i - 1] !== smooth[i - 1] - smooth[i - 2],
  );
  expect(turns.length).toBeGreaterThan(20);
  expect(smoother(map, null).findPath(0, 0)).toBeNull();
});

test("ships use a new channel, even if the old path is in the cache", () => {
  const isWall = (x: number, y: number) => x >= 20 && x < 23 && y < 40;
  const map = drawnMap(...drawRows(200, 60, (x, y) => (isWall(x, y) ? "." : "~")));
  // The ends, at x = 18 and x = 174, are 156 steps apart. Even when straightened, the path thus
  // stays above the minimum length for caching its refined ends.
  const aroundTheWall = [
    ...Array.from({ length: 25 }, (_, i) => map.ref(18, 20 + i)),
    ...Array.from({ length: 7 }, (_, i) => map.ref(18 + i, 45)),
    ...Array.from({ length: 25 }, (_, i) => map.ref(25, 45 - i)),
    ...Array.from({ length: 150 }, (_, i) => map.ref(25 + i, 20)),
  ];
  const newFinder = () => smoother(map, aroundTheWall);
  const finder = newFinder();
  const before = finder.findPath(0, 0);
  expect(finder.findPath(0, 0)).toEqual(before);
  map.forEachTile((tile) => map.setWater(tile));
  const after = finder.findPath(0, 0);
  expect(after).not.toEqual(before);
  // A finder with an empty cache shows what the result must be after the change.
  expect(after).toEqual(newFinder().findPath(0, 0));
});

test("searches a long path again only after land has turned into water", () => {
  const map = drawnMap(`.${"~".repeat(400)}`);
  const findPath = vi.fn((_from: unknown, to: TileRef) => Uint32Array.of(to));
  const finder = new CachingTransformer({ findPath }, map);
  // The three queries differ in start or goal. The fake result depends only on the goal, so only
  // the number of calls shows that the start counts too.
  const sail = () => [finder.findPath(1, 399), finder.findPath(1, 398), finder.findPath(2, 399)];
  expect(sail()).toEqual([399, 398, 399].map((tile) => Uint32Array.of(tile)));
  expect(sail()).toEqual([399, 398, 399].map((tile) => Uint32Array.of(tile)));
  expect(findPath).toHaveBeenCalledTimes(3);
  map.setWater(0);
  sail();
  expect(findPath).toHaveBeenCalledTimes(6);
});

test("a short path over open sea equals the result of the full smoothing", () => {
  const map = drawnMap(...drawRows(60, 50, () => "~"));
  map.forEachTile((tile) => map.setMagnitude(tile, 5));
  // From (10, 10) to (40, 30) in 50 steps, the longest path that may still skip the full
  // smoothing.
  const corner = [
    ...Array.from({ length: 30 }, (_, i) => map.ref(10 + i, 10)),
    ...Array.from({ length: 21 }, (_, i) => map.ref(40, 10 + i)),
  ];
  const finder = smoother(map, corner);
  const overOpenSea = finder.findPath(0, 0);
  // A tile near the coast, away from the path. It only causes the full smoothing.
  map.setMagnitude(map.ref(10, 30), 2);
  expect(finder.findPath(0, 0)).toEqual(overOpenSea);
  // Without this, the test would also pass if both ways returned the path unchanged.
  expect(overOpenSea).not.toEqual(corner);
});
