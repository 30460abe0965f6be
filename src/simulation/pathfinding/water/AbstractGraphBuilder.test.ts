import { expect, test } from "vitest";
import { drawnMap } from "../../testing/drawnMaps";
import { islandMaps } from "../../testing/islandMaps";
import { AbstractGraphBuilder } from "./AbstractGraphBuilder";

test("joins the open stretches between clusters by the shortest way inside one", () => {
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
  expect(graph.getCluster(0, 1)?.nodeIds).toEqual([1]);
  const ways = graph.getAllEdges().map(({ nodeA, nodeB, cost }) => [nodeA, nodeB, cost]);
  expect(ways.sort()).toEqual([
    [0, 1, 5],
    [0, 2, 4],
    [0, 3, 7],
    [1, 2, 7],
    [1, 3, 4],
    [2, 3, 3],
  ]);
  // The cluster on the right knows a longer way between the first two.
  expect(graph.getEdgeBetween(1, 0)).toMatchObject({ clusterX: 0, clusterY: 0 });
});

test("after new water, the graph is the one that a fresh build gives", () => {
  const { miniMap } = islandMaps(400);
  const builder = new AbstractGraphBuilder(miniMap);
  builder.build();
  for (const column of [20, 63, 64, 150]) {
    const sunk = Array.from({ length: 180 }, (_, i) => miniMap.ref(column, i + 10)).filter((tile) =>
      miniMap.isLand(tile),
    );
    for (const tile of sunk) miniMap.setWater(tile);
    const rebuilt = builder.build(sunk);
    const fresh = new AbstractGraphBuilder(miniMap).build();
    expect(rebuilt.getAllNodes()).toEqual(fresh.getAllNodes());
    expect(rebuilt.getAllEdges()).toEqual(fresh.getAllEdges());
  }
});
