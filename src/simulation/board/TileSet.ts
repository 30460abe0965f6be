import type { TileRef } from "../../protocol/match/terrain";

/** The value of a slot whose tile was deleted. */
const DELETED = 0xffffffff;
/** The slot number of a tile that is not in the set. */
const NONE = -1;
// Values in the index that aren't slot numbers.
const EMPTY = -1;
const TOMBSTONE = -2;
const MIN_CAPACITY = 64;
const MIN_INDEX_LENGTH = 128;
const NO_INDEX = new Int32Array(0);

/**
 * Changes with every call of `pack`, which moves tiles to other slots. An iteration remembers its
 * layout, so that `currentPosition` can find its new position.
 */
interface Layout {
  /** Set when the layout ends: its last slots, and the next layout. */
  end: { slots: Uint32Array; next: Layout } | null;
}

/**
 * A set of tiles in insertion order. Like a native `Set`, it may be changed during an iteration,
 * which visits added tiles and skips deleted ones.
 *
 * `slots` holds the tiles in order. `index` is a hash table that finds the slot of a tile.
 */
export class TileSet implements Iterable<TileRef> {
  protected slots = new Uint32Array(MIN_CAPACITY);
  protected slotsUsed = 0;
  private indexUsed = 0;
  private count = 0;
  private layout: Layout = { end: null };
  private array: Uint32Array | null = null;

  constructor(
    tiles: ArrayLike<TileRef> = [],
    private index = new Int32Array(MIN_INDEX_LENGTH).fill(EMPTY),
  ) {
    for (let i = 0; i < tiles.length; i++) this.add(tiles[i]);
  }

  get size(): number {
    return this.count;
  }

  has(tile: TileRef): boolean {
    return this.slotOf(tile) !== NONE;
  }

  add(tile: TileRef): this {
    if (this.slotOf(tile) !== NONE) return this;
    if (this.slotsUsed === this.slots.length) this.makeRoom();
    this.addToIndex(tile, this.slotsUsed);
    this.slots[this.slotsUsed++] = tile;
    this.count++;
    this.array = null;
    return this;
  }

  delete(tile: TileRef): boolean {
    const slot = this.slotOf(tile);
    if (slot === NONE) return false;
    this.deleteFromIndex(tile, slot);
    this.slots[slot] = DELETED;
    this.count--;
    this.array = null;
    if (this.slotsUsed >= 64 && this.slotsUsed - this.count > 2 * this.count) {
      this.pack(powerOfTwoFrom(MIN_CAPACITY, this.count));
    }
    return true;
  }

  /** The current tiles. Iterating over this array is several times faster than over the set. */
  toArray(): Uint32Array {
    if (this.array === null) {
      this.array = new Uint32Array(this.count);
      this.copyTilesTo(this.array);
    }
    return this.array;
  }

  private copyTilesTo(target: Uint32Array): void {
    const { slots, count } = this;
    // A deleted value is overwritten by the next tile. That is faster than an unpredictable branch.
    for (let i = 0, n = 0; n < count; i++) {
      target[n] = slots[i];
      n += 1 - (slots[i] >>> 31);
    }
  }

  forEach(visit: (tile: TileRef, sameTile: TileRef, set: TileSet) => void): void {
    let layout = this.layout;
    for (let i = 0; i < this.slotsUsed; i++) {
      const tile = this.slots[i];
      if (tile === DELETED) continue;
      visit(tile, tile, this);
      if (layout !== this.layout) {
        i = currentPosition(layout, i + 1) - 1;
        layout = this.layout;
      }
    }
  }

  values(): IterableIterator<TileRef> {
    return this[Symbol.iterator]();
  }

  // Not a generator function, which would be several times slower.
  [Symbol.iterator](): IterableIterator<TileRef> {
    let layout = this.layout;
    let i = 0;
    return {
      next: (): IteratorResult<TileRef, undefined> => {
        if (layout !== this.layout) {
          i = currentPosition(layout, i);
          layout = this.layout;
        }
        while (i < this.slotsUsed) {
          const tile = this.slots[i++];
          if (tile !== DELETED) return { value: tile, done: false };
        }
        return { value: undefined, done: true };
      },
      [Symbol.iterator]() {
        return this;
      },
    };
  }

  // The four methods of the index, which `ExclusiveTileSet` overrides.

  protected slotOf(tile: TileRef): number {
    const index = this.index;
    const slots = this.slots;
    const mask = index.length - 1;
    for (let i = hashTile(tile) & mask; ; i = (i + 1) & mask) {
      const slot = index[i];
      if (slot === EMPTY) return NONE;
      if (slot !== TOMBSTONE && slots[slot] === tile) return slot;
    }
  }

  protected addToIndex(tile: TileRef, slot: number): void {
    if ((this.indexUsed + 1) * 4 > this.index.length * 3) {
      const crowded = this.count * 4 > this.index.length;
      this.rebuildIndex(crowded ? this.index.length * 2 : this.index.length);
    }
    const index = this.index;
    const mask = index.length - 1;
    let i = hashTile(tile) & mask;
    while (index[i] >= 0) i = (i + 1) & mask;
    if (index[i] === EMPTY) this.indexUsed++;
    index[i] = slot;
  }

  protected deleteFromIndex(tile: TileRef, slot: number): void {
    const mask = this.index.length - 1;
    let i = hashTile(tile) & mask;
    while (this.index[i] !== slot) i = (i + 1) & mask;
    this.index[i] = TOMBSTONE;
  }

  private makeRoom(): void {
    const deleted = this.slotsUsed - this.count;
    if (deleted >= this.count) {
      this.pack(this.slots.length);
    } else {
      const larger = new Uint32Array(this.slots.length * 2);
      larger.set(this.slots);
      this.slots = larger;
    }
  }

  private pack(capacity: number): void {
    const packed = new Uint32Array(capacity);
    this.copyTilesTo(packed);
    const next: Layout = { end: null };
    this.layout.end = { slots: this.slots, next };
    this.layout = next;
    this.slots = packed;
    this.slotsUsed = this.count;
    // Leaves free space: the border of a growing territory adds as many tiles as it deletes.
    this.rebuildIndex(powerOfTwoFrom(MIN_INDEX_LENGTH, 4 * this.count));
  }

  protected rebuildIndex(length: number): void {
    const index = new Int32Array(length).fill(EMPTY);
    const slots = this.slots;
    const mask = length - 1;
    for (let slot = 0; slot < this.slotsUsed; slot++) {
      if (slots[slot] === DELETED) continue;
      let i = hashTile(slots[slot]) & mask;
      while (index[i] !== EMPTY) i = (i + 1) & mask;
      index[i] = slot;
    }
    this.index = index;
    this.indexUsed = this.count;
  }
}

/**
 * For groups of sets in which each tile belongs to one set at most, such as the lands of all
 * players. The sets share `slotTable`, which holds the slot of every tile on the map.
 *
 * The table serves two groups: lands (kind 0) and borders (kind 1). Their entries for a tile lie
 * side by side, because they often change together, and memory access takes most of the time.
 */
export class ExclusiveTileSet extends TileSet {
  constructor(
    private readonly slotTable: Uint32Array,
    private readonly kind: 0 | 1,
  ) {
    super(undefined, NO_INDEX);
  }

  override has(tile: TileRef): boolean {
    const slot = this.slotOf(tile);
    return slot < this.slotsUsed && this.slots[slot] === tile;
  }

  /**
   * The slot of the tile in the set that holds it, which may be another set. Only `has` checks
   * that, to save time: callers must never add or delete a tile that another set holds.
   */
  protected override slotOf(tile: TileRef): number {
    return this.slotTable[2 * tile + this.kind] - 1;
  }

  protected override addToIndex(tile: TileRef, slot: number): void {
    this.slotTable[2 * tile + this.kind] = slot + 1;
  }

  protected override deleteFromIndex(tile: TileRef): void {
    this.slotTable[2 * tile + this.kind] = 0;
  }

  protected override rebuildIndex(): void {
    for (let slot = 0; slot < this.slotsUsed; slot++) {
      if (this.slots[slot] !== DELETED) this.addToIndex(this.slots[slot], slot);
    }
  }
}

/** Converts the next position of an iteration from an earlier layout to the current one. */
function currentPosition(layout: Layout, position: number): number {
  for (let end = layout.end; end !== null; end = end.next.end) {
    let remaining = 0;
    const visited = Math.min(position, end.slots.length);
    for (let i = 0; i < visited; i++) if (end.slots[i] !== DELETED) remaining++;
    position = remaining;
  }
  return position;
}

export function hashTile(tile: TileRef): number {
  const product = Math.imul(tile, 0x9e3779b1);
  return product ^ (product >>> 15);
}

function powerOfTwoFrom(start: number, min: number): number {
  let power = start;
  while (power < min) power *= 2;
  return power;
}
