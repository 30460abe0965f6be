import type { TileRef } from "../../board/GameMap";

const FIRST_CAPACITY = 1024;

/**
 * A binary heap in flat arrays, the lowest priority first. Priorities are stored as
 * 32-bit floats, but a new one is compared before it is rounded. Which of two equals
 * comes out first is part of every match, so the comparisons must stay as they are.
 */
export class TilePriorityQueue {
  private tiles = new Uint32Array(FIRST_CAPACITY);
  private priorities = new Float32Array(FIRST_CAPACITY);
  private length = 0;

  size(): number {
    return this.length;
  }

  /** A tile may be queued several times. */
  enqueue(tile: TileRef, priority: number): void {
    if (this.length === this.tiles.length) this.grow();
    const { tiles, priorities } = this;
    let slot = this.length++;
    while (slot > 0) {
      const parent = (slot - 1) >> 1;
      if (priority >= priorities[parent]) break;
      tiles[slot] = tiles[parent];
      priorities[slot] = priorities[parent];
      slot = parent;
    }
    tiles[slot] = tile;
    priorities[slot] = priority;
  }

  dequeue(): TileRef {
    if (this.length === 0) throw new Error("heap empty");
    const { tiles, priorities } = this;
    const first = tiles[0];
    const length = --this.length;
    const tile = tiles[length];
    const priority = priorities[length];
    let slot = 0;
    for (let child = 1; child < length; child = 2 * slot + 1) {
      if (child + 1 < length && priorities[child + 1] < priorities[child]) child++;
      if (priority <= priorities[child]) break;
      tiles[slot] = tiles[child];
      priorities[slot] = priorities[child];
      slot = child;
    }
    tiles[slot] = tile;
    priorities[slot] = priority;
    return first;
  }

  private grow(): void {
    const { tiles, priorities } = this;
    this.tiles = new Uint32Array(2 * tiles.length);
    this.tiles.set(tiles);
    this.priorities = new Float32Array(2 * priorities.length);
    this.priorities.set(priorities);
  }
}
