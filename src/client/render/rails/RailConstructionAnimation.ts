import type { TypedRailTile } from "./railTypes";

const INCREMENT = 3;

/** A railroad, which grows from both ends until they meet. */
export class RailConstructionAnimation {
  private headIndex = 0;
  private tailIndex: number;

  constructor(private readonly tiles: readonly TypedRailTile[]) {
    this.tailIndex = tiles.length;
  }

  get isComplete(): boolean {
    return this.headIndex >= this.tailIndex;
  }

  drawnTiles(): TypedRailTile[] {
    return [...this.tiles.slice(0, this.headIndex), ...this.tiles.slice(this.tailIndex)];
  }

  /** Answers the tiles of the next step. */
  tick(): readonly TypedRailTile[] {
    const { tiles, headIndex, tailIndex } = this;
    if (tailIndex - headIndex <= 2 * INCREMENT) return this.complete();
    this.headIndex += INCREMENT;
    this.tailIndex -= INCREMENT;
    return [...tiles.slice(headIndex, this.headIndex), ...tiles.slice(this.tailIndex, tailIndex)];
  }

  /** Answers the tiles that were still missing. */
  complete(): readonly TypedRailTile[] {
    const remaining = this.tiles.slice(this.headIndex, this.tailIndex);
    this.headIndex = this.tailIndex;
    return remaining;
  }
}
