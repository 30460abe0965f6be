/*
 * Runs an A* search over any graph that an adapter describes. Nodes wait in a bucket queue ordered
 * by cost so far plus estimate, and the search state records marks, costs and predecessors, from
 * which the path is built at the goal. Queue, state and buffer are reused by later searches, so
 * one instance can't run two searches at once.
 */
import { BucketQueue } from "./BucketQueue";
import { SearchState, START } from "./SearchState";

const MAX_ITERATIONS = 500_000;

/** A graph for `AStar`. Nodes are numbers from 0, and costs are whole numbers. */
export interface GraphAdapter {
  numNodes(): number;
  maxNeighbors(): number;
  /** The queue treats all priorities above this one as equal. */
  maxPriority(): number;
  /** Writes the neighbors into the buffer and returns their number. */
  neighbors(node: number, buffer: Int32Array): number;
  /** `prev` is the node before `from`, or -1 when `from` is a start. */
  cost(from: number, to: number, prev: number): number;
  heuristic(node: number, goal: number): number;
}

export interface AStarOptions {
  adapter: GraphAdapter;
  maxIterations?: number;
}

export class AStar {
  private readonly adapter: GraphAdapter;
  private readonly maxIterations: number;
  private readonly state: SearchState;
  private readonly queue: BucketQueue;
  private readonly neighborBuffer: Int32Array;

  constructor({ adapter, maxIterations = MAX_ITERATIONS }: AStarOptions) {
    this.adapter = adapter;
    this.maxIterations = maxIterations;
    // The size is fixed here, so a graph that gains nodes needs a new `AStar`.
    this.state = new SearchState(adapter.numNodes());
    this.queue = new BucketQueue(adapter.maxPriority());
    this.neighborBuffer = new Int32Array(adapter.maxNeighbors());
  }

  findPath(from: number | readonly number[], goal: number): number[] | null {
    const { adapter, state, queue, neighborBuffer } = this;
    const { marks, gScore, cameFrom } = state;
    const seen = state.begin();
    // A node has the mark `seen` while it is open and `done` once it is finished. Marks of earlier
    // searches must equal neither value.
    const done = seen + 1;
    // A search that reached its goal or its limit can leave nodes in the queue.
    queue.clear();

    for (const start of typeof from === "number" ? [from] : from) {
      state.open(start, 0, START, seen);
      queue.push(start, adapter.heuristic(start, goal));
    }

    let iterations = this.maxIterations;
    while (!queue.isEmpty()) {
      if (--iterations <= 0) return null;
      const node = queue.pop();
      // A node is pushed again when a cheaper way to it turns up, so its older entries are skipped
      // here. They still count as iterations.
      if (marks[node] === done) continue;
      marks[node] = done;
      // Testing the goal here and not when it is first seen leaves time to find a cheaper way to
      // it.
      if (node === goal) return state.buildPath(goal);

      const prev = cameFrom[node];
      const count = adapter.neighbors(node, neighborBuffer);
      for (let i = 0; i < count; i++) {
        const neighbor = neighborBuffer[i];
        // Finished nodes aren't opened again, so a heuristic that estimates too much can lead to a
        // path that isn't the cheapest.
        if (marks[neighbor] === done) continue;
        const g = gScore[node] + adapter.cost(node, neighbor, prev);
        if (marks[neighbor] === seen && g >= gScore[neighbor]) continue;
        state.open(neighbor, g, node, seen);
        queue.push(neighbor, g + adapter.heuristic(neighbor, goal));
      }
    }
    return null;
  }
}
