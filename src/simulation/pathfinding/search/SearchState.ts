const LAST_STAMP = 0xffffffff;

/** The `cameFrom` of a node where the search began. */
export const START = -1;

/**
 * What a search knows of each node. An entry counts only while it bears the
 * stamp of the running search, so nothing is cleared between two of them.
 */
export class SearchState {
  readonly closedStamp: Uint32Array;
  readonly gScoreStamp: Uint32Array;
  /** The least known cost from a start. */
  readonly gScore: Uint32Array;
  readonly cameFrom: Int32Array;
  private stamp = 1;

  constructor(numNodes: number) {
    this.closedStamp = new Uint32Array(numNodes);
    this.gScoreStamp = new Uint32Array(numNodes);
    this.gScore = new Uint32Array(numNodes);
    this.cameFrom = new Int32Array(numNodes);
  }

  /** Forgets the last search and answers the stamp of the new one. */
  begin(): number {
    if (this.stamp === LAST_STAMP) {
      this.closedStamp.fill(0);
      this.gScoreStamp.fill(0);
      this.stamp = 0;
    }
    return ++this.stamp;
  }

  open(node: number, gScore: number, cameFrom: number, stamp: number): void {
    this.gScoreStamp[node] = stamp;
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
