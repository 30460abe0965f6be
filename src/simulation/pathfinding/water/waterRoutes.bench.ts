/*
 * Measures ship path searches on one large island map, then the cost of rebuilding the water graph
 * with a first search on the result. Setup sorts the tiles into shores, sea and lakes once, so
 * that the benchmarks only pick random ones. The last benchmark turns mini map tiles into water
 * for good, so it comes after those that use the original graph.
 */
import { bench, describe } from "vitest";
import { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import { islandMaps } from "../../testing/islandMaps";
import { AStarWater } from "../search/AStarWater";
import { AbstractGraphBuilder } from "./AbstractGraphBuilder";
import { AStarWaterHierarchical } from "./AStarWaterHierarchical";
import { buildWaterPathChain } from "./buildWaterPathChain";

// Four million tiles, which is the size of the largest maps.
const { map, miniMap } = islandMaps(2000);
const builder = new AbstractGraphBuilder(miniMap);
const graph = builder.build();

function chainOn(waterGraph: typeof graph) {
  const finder = new AStarWaterHierarchical(miniMap, waterGraph);
  return buildWaterPathChain({
    map: () => map,
    miniMap: () => miniMap,
    miniWaterGraph: () => waterGraph,
    miniWaterHPA: () => finder,
  });
}

const random = new SeededRandom(1);
const shores: TileRef[] = [];
const sea: TileRef[] = [];
const lake: TileRef[] = [];
/**
 * This takes the component of mini map tile 0 as the ocean, so the corner of the map has to be
 * water of the open sea.
 */
const ocean = graph.getComponentId(0);
const mini = (tile: TileRef) => miniMap.ref(map.x(tile) >> 1, map.y(tile) >> 1);
map.forEachTile((tile) => {
  if (map.isShore(tile)) shores.push(tile);
  // Both the tile and its mini map tile must be water, because the two maps can differ along a
  // coast.
  if (map.isLand(tile) || miniMap.isLand(mini(tile))) return;
  (graph.getComponentId(mini(tile)) === ocean ? sea : lake).push(tile);
});

describe("ship paths on four million tiles", () => {
  const chain = chainOn(graph);
  bench("between two random ocean tiles", () => {
    chain.findPath(random.randElement(sea), random.randElement(sea));
  });
  bench("from the best of 500 shores", () => {
    const starts = Array.from({ length: 500 }, () => random.randElement(shores));
    chain.findPath(starts, random.randElement(sea));
  });
  bench("to a lake that can't be reached", () => {
    chain.findPath(random.randElement(sea), random.randElement(lake));
  });
  const plain = new AStarWater(miniMap);
  bench("without a graph, to a lake", () => {
    plain.findPath(mini(random.randElement(sea)), mini(random.randElement(lake)));
  });
});

describe("after the water changed", () => {
  bench("the graph and the first path on it", () => {
    const cell = mini(random.randElement(shores));
    // The check has to come before `setWater`, after which the tile no longer counts as land and
    // would be missing from the list for the builder.
    const sunk = miniMap.isLand(cell) ? [cell] : [];
    miniMap.setWater(cell);
    chainOn(builder.build(sunk)).findPath(random.randElement(sea), random.randElement(sea));
  });
});
