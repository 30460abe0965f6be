import type { TileRef } from "../../../protocol/match/terrain";
import { SeededRandom } from "../../../simulation/basics/SeededRandom";

/**
 * Tiles that wait to be painted, each only once. Tiles of older ticks come first. Tiles of the
 * same tick come in random order, so that a border doesn't move row by row.
 */
export class TileQueue {
  private readonly random = new SeededRandom(123);
  private readonly isWaiting: Uint8Array;
  private tiles = new Uint32Array(1024);
  private first = 0;
  private end = 0;
  private tick = -1;
  private firstOfTick = 0;

  constructor(numTiles: number) {
    this.isWaiting = new Uint8Array(numTiles);
  }

  get size(): number {
    return this.end - this.first;
  }

  push(tile: TileRef, tick: number): void {
    if (this.isWaiting[tile] === 1) return;
    this.isWaiting[tile] = 1;
    if (this.end === this.tiles.length) this.makeRoom();
    if (tick !== this.tick) {
      this.tick = tick;
      this.firstOfTick = this.end;
    }
    const { tiles } = this;
    const start = Math.max(this.firstOfTick, this.first);
    // Swaps the new tile with a random one of the same tick.
    const place = this.random.nextInt(start, this.end + 1);
    tiles[this.end++] = tiles[place];
    tiles[place] = tile;
  }

  /** Must not be called while the queue is empty. */
  pop(): TileRef {
    const tile = this.tiles[this.first++];
    this.isWaiting[tile] = 0;
    return tile;
  }

  private makeRoom(): void {
    const waiting = this.tiles.subarray(this.first, this.end);
    if (waiting.length * 2 > this.tiles.length) this.tiles = new Uint32Array(2 * this.tiles.length);
    this.tiles.set(waiting);
    this.firstOfTick -= this.first;
    this.first = 0;
    this.end = waiting.length;
  }
}
