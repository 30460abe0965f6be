/*
 * Runs the ship path finder over a drawn strait, once with the water graph and once with plain
 * tile search. The same drawing at scales 2 and 1 serves as the map and its mini map, so both show
 * the same coasts.
 */
import { expect, test } from "vitest";
import { drawnMap } from "../../testing/drawnMaps";
import { AbstractGraphBuilder } from "./AbstractGraphBuilder";
import { AStarWaterHierarchical } from "./AStarWaterHierarchical";
import { buildWaterPathChain } from "./buildWaterPathChain";

/** Water between a left and a right coast, with an island in the middle. */
function strait(scale: number) {
  const row = (middle: string) =>
    [".".repeat(10), "~".repeat(110), middle.repeat(100), "~".repeat(110), ".".repeat(10)]
      .map((part) => part.replace(/./g, (tile) => tile.repeat(scale)))
      .join("");
  const height = 300 * scale;
  return drawnMap(
    ...Array.from({ length: height }, (_, y) => row(y > height / 4 && y < height / 2 ? "." : "~")),
  );
}

test.each([
  ["with a graph", true],
  ["without one", false],
])("finds a path from shore to shore, %s", (_, hasGraph) => {
  const map = strait(2);
  const miniMap = strait(1);
  const graph = hasGraph ? new AbstractGraphBuilder(miniMap).build() : null;
  const chain = buildWaterPathChain({
    map: () => map,
    miniMap: () => miniMap,
    miniWaterGraph: () => graph,
    miniWaterHPA: () => graph && new AStarWaterHierarchical(miniMap, graph),
  });
  // At scale 2 the left coast covers columns 0 to 19 and the right one begins at column 660, so
  // both ends are shore tiles. Rows 200 and 210 run into the island in rows 151 to 299, which
  // forces a detour.
  const [from, to] = [map.ref(19, 200), map.ref(660, 210)];
  const path = chain.findPath([map.ref(2, 2), from], to)!;
  expect([path[0], path.at(-1)]).toEqual([from, to]);
  expect([...path].filter((tile) => map.isLand(tile))).toEqual([from, to]);
  expect(path.length).toBeLessThan(1.3 * map.manhattanDist(from, to));
  // `slice(1)` shifts the indexes by one, so `path[i]` is the tile before `tile`.
  path.slice(1).forEach((tile, i) => {
    expect(map.manhattanDist(tile, path[i])).toBeLessThanOrEqual(2);
  });
});
