/*
 * Runs the general A* search on the water graph, through an adapter that keeps nodes and edges in
 * flat arrays indexed by node id. The graph is read only in the constructor, so a search doesn't
 * see edges added later, and a changed graph needs a new instance.
 */
import { AStar, type GraphAdapter } from "../search/AStar";
import type { AbstractGraph } from "./AbstractGraph";

const MAX_ITERATIONS = 100_000;

/** Finds the shortest path in the graph, as a list of node ids. */
export class AbstractGraphAStar {
  private readonly aStar: AStar;

  constructor(graph: AbstractGraph) {
    this.aStar = new AStar({
      adapter: new AbstractGraphAdapter(graph),
      maxIterations: MAX_ITERATIONS,
    });
  }

  findPath(from: number | readonly number[], goal: number): number[] | null {
    return this.aStar.findPath(from, goal);
  }
}

/** Copies the graph to flat arrays, which are faster to search. */
class AbstractGraphAdapter implements GraphAdapter {
  private readonly xs: Int32Array;
  private readonly ys: Int32Array;
  /** The edges of node n have the indices from `firstEdge[n]` up to `firstEdge[n + 1] - 1`. */
  private readonly firstEdge: Int32Array;
  private readonly edgeTarget: Int32Array;
  private readonly edgeCost: Int32Array;
  private readonly maxEdges: number;
  private readonly maxCost: number;

  constructor(graph: AbstractGraph) {
    const nodes = graph.getAllNodes();
    this.maxCost = graph.clusterSize * Math.max(graph.clustersX, 10) * 2;
    this.xs = Int32Array.from(nodes, (node) => node.x);
    this.ys = Int32Array.from(nodes, (node) => node.y);
    this.firstEdge = new Int32Array(nodes.length + 1);
    // Each edge is stored twice, once from each of its nodes, so that it can be followed in both
    // directions.
    this.edgeTarget = new Int32Array(graph.edgeCount * 2);
    this.edgeCost = new Int32Array(graph.edgeCount * 2);
    let maxEdges = 0;
    let index = 0;
    for (const { id } of nodes) {
      const edges = graph.getNodeEdges(id);
      for (const edge of edges) {
        this.edgeTarget[index] = graph.getOtherNode(edge, id);
        this.edgeCost[index] = edge.cost;
        index++;
      }
      // This needs `nodes` in the order of their ids, from 0 without gaps. Nodes with 2, 0 and 3
      // edges give 0, 2, 2, 5, so node 1 has an empty range.
      this.firstEdge[id + 1] = index;
      maxEdges = Math.max(maxEdges, edges.length);
    }
    this.maxEdges = maxEdges;
  }

  numNodes(): number {
    return this.xs.length;
  }

  maxNeighbors(): number {
    return this.maxEdges;
  }

  maxPriority(): number {
    return this.maxCost;
  }

  neighbors(node: number, buffer: Int32Array): number {
    const first = this.firstEdge[node];
    const count = this.firstEdge[node + 1] - first;
    for (let i = 0; i < count; i++) buffer[i] = this.edgeTarget[first + i];
    return count;
  }

  cost(from: number, to: number): number {
    let index = this.firstEdge[from];
    // `to` must be a neighbor of `from`, because nothing else ends this scan.
    while (this.edgeTarget[index] !== to) index++;
    return this.edgeCost[index];
  }

  heuristic(node: number, goal: number): number {
    // Ships move in horizontal and vertical steps, so this never exceeds the real distance, which
    // A* needs to find the shortest path.
    return Math.abs(this.xs[node] - this.xs[goal]) + Math.abs(this.ys[node] - this.ys[goal]);
  }
}
