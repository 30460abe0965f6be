/*
 * Checks `AStar` on a simple row of nodes: the choice among several starts, repeated use of one
 * instance, and the iteration limit.
 */
import { expect, test } from "vitest";
import { AStar, type GraphAdapter } from "./AStar";

/** Nodes 0 to 9 in a row. */
const row: GraphAdapter = {
  numNodes: () => 10,
  maxNeighbors: () => 2,
  maxPriority: () => 20,
  neighbors(node, buffer) {
    let count = 0;
    if (node > 0) buffer[count++] = node - 1;
    if (node < 9) buffer[count++] = node + 1;
    return count;
  },
  cost: () => 1,
  heuristic: (node, goal) => Math.abs(node - goal),
};

test("begins at the nearest of several starts, also in later searches", () => {
  const aStar = new AStar({ adapter: row });
  // Node 9 is two steps from the goal and node 0 is seven. The duplicate start does no harm.
  expect(aStar.findPath([0, 9, 9], 7)).toEqual([9, 8, 7]);
  expect(aStar.findPath(2, 4)).toEqual([2, 3, 4]);
  expect(aStar.findPath(4, 4)).toEqual([4]);
  expect(aStar.findPath([], 4)).toBeNull();
});

test("stops before the goal after too many iterations", () => {
  // The counter drops before each node is taken, so a limit of 4 allows three nodes: 0, 1 and the
  // goal.
  expect(new AStar({ adapter: row, maxIterations: 4 }).findPath(0, 2)).toEqual([0, 1, 2]);
  expect(new AStar({ adapter: row, maxIterations: 3 }).findPath(0, 2)).toBeNull();
});
