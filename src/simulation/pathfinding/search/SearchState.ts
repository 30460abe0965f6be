const LAST_STAMP = 0xfffffffe;

/** The `cameFrom` of a node where the search began. */
export const START = -1;

/**
 * What a search knows of each node. An entry counts only while it bears a mark of the
 * running search, so nothing is cleared between two of them.
 */
export class SearchState {
  /** The search's stamp for a node that it has seen, one more for a node that is done. */
  readonly marks: Uint32Array;
  /** The least known cost from a start. */
  readonly gScore: Uint32Array;
  readonly cameFrom: Int32Array;
  private stamp = 0;

  constructor(numNodes: number) {
    this.marks = new Uint32Array(numNodes);
    this.gScore = new Uint32Array(numNodes);
    this.cameFrom = new Int32Array(numNodes);
  }

  /** Forgets the last search and answers the stamp of the new one. */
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

  /** The nodes from the start that the search grew from to the goal. */
  buildPath(goal: number): number[] {
    const path: number[] = [];
    for (let node = goal; node !== START; node = this.cameFrom[node]) path.push(node);
    return path.reverse();
  }
}
