/*
 * Checks the ship search on the graph of clusters, with real graphs and tile searches. The results
 * are compared with rules that each route must keep, or with a second finder, rather than with
 * fixed lists of tiles. Several cases depend on distance, since near goals are searched directly
 * and never reach the graph.
 */
import { expect, test } from "vitest";
import { SeededRandom } from "../../basics/SeededRandom";
import type { GameMap, TileRef } from "../../board/GameMap";
import { drawnMap } from "../../testing/drawnMaps";
import { islandMaps } from "../../testing/islandMaps";
import { AbstractGraphBuilder } from "./AbstractGraphBuilder";
import { AStarWaterHierarchical } from "./AStarWaterHierarchical";

function finderFor(map: GameMap) {
  const graph = new AbstractGraphBuilder(map).build();
  return { graph, finder: new AStarWaterHierarchical(map, graph) };
}

function expectRoute(map: GameMap, path: TileRef[] | null, from: TileRef, to: TileRef) {
  expect([path?.[0], path?.at(-1)]).toEqual([from, to]);
  // Strays are tiles on land, or tiles that aren't exactly one step from the tile before.
  const strays = path!.filter(
    (tile, i) => map.isLand(tile) || (i > 0 && map.manhattanDist(tile, path![i - 1]) !== 1),
  );
  expect(strays).toEqual([]);
}

test("finds a path between any two tiles of the same water, and of no others", () => {
  const { miniMap } = islandMaps(600);
  const { graph, finder } = finderFor(miniMap);
  const random = new SeededRandom(7);
  const waters = Array.from({ length: 90_000 }, (_, tile) => tile).filter((t) =>
    miniMap.isWater(t),
  );
  for (let i = 0; i < 200; i++) {
    const [from, to] = [random.randElement(waters), random.randElement(waters)];
    const path = finder.findPath(from, to);
    if (graph.getComponentId(from) !== graph.getComponentId(to)) expect(path).toBeNull();
    else expectRoute(miniMap, path, from, to);
    // The second search uses the cached parts of the path.
    expect(finder.findPath(from, to)).toEqual(path);
  }
});

test("paths don't depend on earlier searches, even when land turns into water", () => {
  const map = drawnMap(
    ...Array.from(
      { length: 32 },
      (_, y) => `${"~".repeat(90)}${y < 28 ? "." : "~"}${"~".repeat(90)}`,
    ),
  );
  // Both graphs are built before the water changes, so the finders differ only in what `used` has
  // cached.
  const [used, fresh] = [finderFor(map).finder, finderFor(map).finder];
  const [from, to] = [map.ref(5, 2), map.ref(170, 2)];
  const detour = used.findPath(from, to)!;
  // Opens the wall, which so far could only be passed in the lowest four rows.
  for (let y = 0; y < 28; y++) map.setWater(map.ref(90, y));
  const route = used.findPath(from, to)!;
  expect(route).toEqual(fresh.findPath(from, to));
  expect(route.length).toBeLessThan(detour.length);
});

test("begins at the best of several starts", () => {
  const sea = drawnMap(...Array.from({ length: 40 }, () => "~".repeat(400)));
  const { finder } = finderFor(sea);
  const goal = sea.ref(390, 20);
  const [near, middle, far] = [sea.ref(300, 5), sea.ref(200, 5), sea.ref(10, 20)];
  // `near` is 90 + 15 = 105 steps from the goal, within the reach of 120 for the direct search.
  expectRoute(sea, finder.findPath([far, near, middle], goal), near, goal);
  // `middle` is 205 steps away, so here the graph has to choose the start.
  expectRoute(sea, finder.findPath([far, middle], goal), middle, goal);
  expect(finder.findPath([], goal)).toBeNull();
});

test("finds the goal on the sea although a lake is nearer", () => {
  // The goal is on the sea, but the nearest node of its cluster belongs to the lake.
  const rows = Array.from({ length: 64 }, (_, y) => {
    const coast = y < 28 || y > 36 ? "~" : ".";
    return `${"~".repeat(20)}${coast.repeat(20)}${"~".repeat(200)}`;
  });
  // The lake covers x = 21 to 36 in two rows, across the cluster borders at 32, so it has nodes in
  // the goal's cluster.
  for (const y of [31, 32]) rows[y] = `${"~".repeat(20)}.${"~~~~".repeat(4)}...${"~".repeat(200)}`;
  const map = drawnMap(...rows);
  const { finder, graph } = finderFor(map);
  const goal = map.ref(24, 27);
  // At 198 and 208 steps from the goal, both are too far for the direct search, which would not
  // use the nodes.
  const starts = [map.ref(200, 5), map.ref(210, 5)];
  expect(graph.getComponentId(map.ref(24, 31))).not.toBe(graph.getComponentId(goal));
  expectRoute(map, finder.findPath(starts, goal), starts[0], goal);
});
