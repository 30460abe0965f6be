/*
 * Checks the graph of a small drawn map whose path lengths can be counted by hand, and then that a
 * builder updated step by step gives the same graph as a new one.
 */
import { expect, test } from "vitest";
import { drawnMap } from "../../testing/drawnMaps";
import { islandMaps } from "../../testing/islandMaps";
import { AbstractGraphBuilder } from "./AbstractGraphBuilder";

test("connects the nodes of a cluster by the shortest paths", () => {
  const map = drawnMap(
    "~~~~~~~~~", //
    "~~~.~~~~.",
    "~~~~.~~~~",
    "...~~~~~~",
    ".~~~.....",
  );
  const graph = new AbstractGraphBuilder(map, 4).build();
  expect(graph.getAllNodes().map(({ x, y }) => [x, y])).toEqual([
    [3, 0],
    [3, 3],
    [7, 0],
    [7, 3],
  ]);
  // The tile below (3, 3) is water too, so this one node also serves the lower border.
  expect(graph.getCluster(0, 1)?.nodeIds).toEqual([1]);
  // From (3, 0) to (3, 3), the left cluster needs 5 steps around the land at (3, 1), the right one
  // 7.
  const edges = graph.getAllEdges().map(({ nodeA, nodeB, cost }) => [nodeA, nodeB, cost]);
  expect(edges.sort()).toEqual([
    [0, 1, 5],
    [0, 2, 4],
    [0, 3, 7],
    [1, 2, 7],
    [1, 3, 4],
    [2, 3, 3],
  ]);
  // The right cluster has a longer path between nodes 0 and 1.
  expect(graph.getEdgeBetween(1, 0)).toMatchObject({ clusterX: 0, clusterY: 0 });
});

test("updates the graph after new water as if it were built from nothing", () => {
  const { miniMap } = islandMaps(400);
  const builder = new AbstractGraphBuilder(miniMap);
  builder.build();
  for (const column of [20, 63, 64, 150]) {
    // The land must be picked before the loop below sinks it, because `build` expects just the
    // tiles that are new water.
    const sunk = Array.from({ length: 180 }, (_, i) => miniMap.ref(column, i + 10)).filter((tile) =>
      miniMap.isLand(tile),
    );
    for (const tile of sunk) miniMap.setWater(tile);
    const rebuilt = builder.build(sunk);
    const expected = new AbstractGraphBuilder(miniMap).build();
    expect(rebuilt.getAllNodes()).toEqual(expected.getAllNodes());
    expect(rebuilt.getAllEdges()).toEqual(expected.getAllEdges());
  }
});
