import type { TileRef } from "../../board/GameMap";

const FIRST_CAPACITY = 1024;

/**
 * A binary heap in a flat array, the lowest priority first. Priorities are whole numbers. The order
 * of equal priorities affects every match, so the comparisons must not change.
 */
export class TilePriorityQueue {
  /** The priority and the tile of each entry. */
  private entries = new Int32Array(2 * FIRST_CAPACITY);
  private length = 0;

  size(): number {
    return this.length;
  }

  /** A tile may be queued several times. */
  enqueue(tile: TileRef, priority: number): void {
    if (2 * this.length === this.entries.length) this.grow();
    const { entries } = this;
    let slot = this.length++;
    while (slot > 0) {
      const parent = (slot - 1) >> 1;
      if (priority >= entries[2 * parent]) break;
      entries[2 * slot] = entries[2 * parent];
      entries[2 * slot + 1] = entries[2 * parent + 1];
      slot = parent;
    }
    entries[2 * slot] = priority;
    entries[2 * slot + 1] = tile;
  }

  dequeue(): TileRef {
    if (this.length === 0) throw new Error("heap empty");
    const { entries } = this;
    const first = entries[1];
    const length = --this.length;
    const priority = entries[2 * length];
    const tile = entries[2 * length + 1];
    let slot = 0;
    for (let child = 1; child < length; child = 2 * slot + 1) {
      // Adds 1 if the second child is lower, without a branch, which would be slow. If there is no
      // second child, the old last entry is still in its place.
      child += (entries[2 * child + 2] - entries[2 * child]) >>> 31;
      if (priority <= entries[2 * child]) break;
      entries[2 * slot] = entries[2 * child];
      entries[2 * slot + 1] = entries[2 * child + 1];
      slot = child;
    }
    entries[2 * slot] = priority;
    entries[2 * slot + 1] = tile;
    return first;
  }

  private grow(): void {
    const { entries } = this;
    this.entries = new Int32Array(2 * entries.length);
    this.entries.set(entries);
  }
}
