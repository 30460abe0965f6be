import { AStar, type GraphAdapter } from "../search/AStar";
import type { AbstractGraph } from "./AbstractGraph";

const MAX_ITERATIONS = 100_000;

/** Finds the sequence of crossings that leads from one node of the graph to another. */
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

/** The finished graph in flat arrays. */
class AbstractGraphAdapter implements GraphAdapter {
  private readonly xs: Int32Array;
  private readonly ys: Int32Array;
  /** The ways out of node n lie from `firstWay[n]` up to `firstWay[n + 1]`. */
  private readonly firstWay: Int32Array;
  private readonly wayTo: Int32Array;
  private readonly wayCost: Int32Array;
  private readonly maxWays: number;
  private readonly farthest: number;

  constructor(graph: AbstractGraph) {
    const nodes = graph.getAllNodes();
    this.farthest = graph.clusterSize * Math.max(graph.clustersX, 10) * 2;
    this.xs = Int32Array.from(nodes, (node) => node.x);
    this.ys = Int32Array.from(nodes, (node) => node.y);
    this.firstWay = new Int32Array(nodes.length + 1);
    this.wayTo = new Int32Array(graph.edgeCount * 2);
    this.wayCost = new Int32Array(graph.edgeCount * 2);
    let maxWays = 0;
    let way = 0;
    for (const { id } of nodes) {
      const edges = graph.getNodeEdges(id);
      for (const edge of edges) {
        this.wayTo[way] = graph.getOtherNode(edge, id);
        this.wayCost[way] = edge.cost;
        way++;
      }
      this.firstWay[id + 1] = way;
      maxWays = Math.max(maxWays, edges.length);
    }
    this.maxWays = maxWays;
  }

  numNodes(): number {
    return this.xs.length;
  }

  maxNeighbors(): number {
    return this.maxWays;
  }

  maxPriority(): number {
    return this.farthest;
  }

  neighbors(node: number, buffer: Int32Array): number {
    const first = this.firstWay[node];
    const count = this.firstWay[node + 1] - first;
    for (let i = 0; i < count; i++) buffer[i] = this.wayTo[first + i];
    return count;
  }

  cost(from: number, to: number): number {
    let way = this.firstWay[from];
    while (this.wayTo[way] !== to) way++;
    return this.wayCost[way];
  }

  heuristic(node: number, goal: number): number {
    return Math.abs(this.xs[node] - this.xs[goal]) + Math.abs(this.ys[node] - this.ys[goal]);
  }
}
