import type { TileRef } from "./GameMap";
import { hashTile } from "./TileSet";

const FREE = 0xffffffff;

/** An unordered set of tiles, fast for tiles that are often added and deleted. */
export class TileBag implements Iterable<TileRef> {
  private slots = new Uint32Array(64).fill(FREE);
  private count = 0;

  get size(): number {
    return this.count;
  }

  add(tile: TileRef): void {
    const slot = this.find(tile);
    if (this.slots[slot] === tile) return;
    this.slots[slot] = tile;
    this.count++;
    if (2 * this.count > this.slots.length) this.grow();
  }

  delete(tile: TileRef): void {
    const { slots } = this;
    const mask = slots.length - 1;
    let gap = this.find(tile);
    if (slots[gap] === FREE) return;
    this.count--;
    // `find` stops at a free slot. So later tiles move into the gap, but never before the slot that
    // their hash gives.
    for (let i = (gap + 1) & mask; slots[i] !== FREE; i = (i + 1) & mask) {
      const distance = (i - hashTile(slots[i])) & mask;
      if (distance < ((i - gap) & mask)) continue;
      slots[gap] = slots[i];
      gap = i;
    }
    slots[gap] = FREE;
  }

  *[Symbol.iterator](): Iterator<TileRef> {
    for (const tile of this.slots) if (tile !== FREE) yield tile;
  }

  /** The slot of the tile, or the free slot for it. */
  private find(tile: TileRef): number {
    const { slots } = this;
    const mask = slots.length - 1;
    let slot = hashTile(tile) & mask;
    while (slots[slot] !== FREE && slots[slot] !== tile) slot = (slot + 1) & mask;
    return slot;
  }

  private grow(): void {
    const { slots } = this;
    this.slots = new Uint32Array(2 * slots.length).fill(FREE);
    for (const tile of slots) if (tile !== FREE) this.slots[this.find(tile)] = tile;
  }
}
