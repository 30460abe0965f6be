import type { TypedRailTile } from "./railTypes";

const TILES_PER_TICK = 3;

/** A railroad under construction, which grows from both ends. */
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

  /** Returns the tiles that are added in this tick. */
  tick(): readonly TypedRailTile[] {
    const { tiles, headIndex, tailIndex } = this;
    if (tailIndex - headIndex <= 2 * TILES_PER_TICK) return this.complete();
    this.headIndex += TILES_PER_TICK;
    this.tailIndex -= TILES_PER_TICK;
    return [...tiles.slice(headIndex, this.headIndex), ...tiles.slice(this.tailIndex, tailIndex)];
  }

  /** Ends the construction. Returns the tiles that were still missing. */
  complete(): readonly TypedRailTile[] {
    const remaining = this.tiles.slice(this.headIndex, this.tailIndex);
    this.headIndex = this.tailIndex;
    return remaining;
  }
}
