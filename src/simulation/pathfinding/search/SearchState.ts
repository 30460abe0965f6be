const LAST_STAMP = 0xfffffffe;

/** The `cameFrom` value of a start node. */
export const START = -1;

/**
 * The data of a search for each node. Every search has its own stamp, and ignores nodes with older
 * marks. So the arrays need not be cleared between two searches.
 */
export class SearchState {
  /** `stamp` for a node that the search has seen, `stamp + 1` for a node that is done. */
  readonly marks: Uint32Array;
  /** The lowest known cost from a start to the node. */
  readonly gScore: Uint32Array;
  readonly cameFrom: Int32Array;
  private stamp = 0;

  constructor(numNodes: number) {
    this.marks = new Uint32Array(numNodes);
    this.gScore = new Uint32Array(numNodes);
    this.cameFrom = new Int32Array(numNodes);
  }

  /** Returns the stamp of the new search. */
  begin(): number {
    if (this.stamp === LAST_STAMP) {
      this.marks.fill(0);
      this.stamp = 0;
    }
    this.stamp += 2;
    return this.stamp;
  }

  open(node: number, gScore: number, cameFrom: number, stamp: number): void {
    this.marks[node] = stamp;
    this.gScore[node] = gScore;
    this.cameFrom[node] = cameFrom;
  }

  /** The path to the goal, including both ends. */
  buildPath(goal: number): number[] {
    const path: number[] = [];
    for (let node = goal; node !== START; node = this.cameFrom[node]) path.push(node);
    return path.reverse();
  }
}
