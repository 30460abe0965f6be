import type { TileRef } from "../../protocol/match/terrain";

const DEAD = 0xffffffff;
/** The slot of a tile that is no member. */
const NONE = -1;
const EMPTY = -1;
const TOMBSTONE = -2;
const MIN_CAPACITY = 64;
const MIN_INDEX_LENGTH = 128;
const NO_INDEX = new Int32Array(0);

/**
 * A stretch of the set's life in which slots keep their numbers. A walk remembers the
 * layout it began in and finds its place again when the set was packed meanwhile, so
 * the set need not know of its walks, and one that is abandoned leaves nothing behind.
 */
interface Layout {
  end: { slots: Uint32Array; next: Layout } | null;
}

/**
 * A set of tiles in insertion order. Members may be added and deleted during a
 * walk: what is added is still visited, what is deleted no longer is.
 *
 * The members stand in one dense array; an open-addressing table finds their slots.
 */
export class TileSet implements Iterable<TileRef> {
  protected slots = new Uint32Array(MIN_CAPACITY);
  protected slotsUsed = 0;
  private indexUsed = 0;
  private members = 0;
  private layout: Layout = { end: null };
  private list: Uint32Array | null = null;

  constructor(
    tiles: ArrayLike<TileRef> = [],
    private index = new Int32Array(MIN_INDEX_LENGTH).fill(EMPTY),
  ) {
    for (let i = 0; i < tiles.length; i++) this.add(tiles[i]);
  }

  get size(): number {
    return this.members;
  }

  has(tile: TileRef): boolean {
    return this.slotOf(tile) !== NONE;
  }

  add(tile: TileRef): this {
    if (this.slotOf(tile) !== NONE) return this;
    if (this.slotsUsed === this.slots.length) this.makeRoom();
    this.enter(tile, this.slotsUsed);
    this.slots[this.slotsUsed++] = tile;
    this.members++;
    this.list = null;
    return this;
  }

  delete(tile: TileRef): boolean {
    const slot = this.slotOf(tile);
    if (slot === NONE) return false;
    this.strike(tile, slot);
    this.slots[slot] = DEAD;
    this.members--;
    this.list = null;
    if (this.slotsUsed >= 64 && this.slotsUsed - this.members > 2 * this.members) {
      this.pack(powerOfTwoFrom(MIN_CAPACITY, this.members));
    }
    return true;
  }

  /** The members as they are now. Whoever only reads walks over them several times faster. */
  toArray(): Uint32Array {
    if (this.list === null) {
      this.list = new Uint32Array(this.members);
      this.copyMembersTo(this.list);
    }
    return this.list;
  }

  private copyMembersTo(target: Uint32Array): void {
    const { slots, members } = this;
    // A dead one is overwritten by the next: no processor could guess a branch here.
    for (let i = 0, n = 0; n < members; i++) {
      target[n] = slots[i];
      n += 1 - (slots[i] >>> 31);
    }
  }

  forEach(visit: (tile: TileRef, sameTile: TileRef, set: TileSet) => void): void {
    let layout = this.layout;
    for (let i = 0; i < this.slotsUsed; i++) {
      const tile = this.slots[i];
      if (tile === DEAD) continue;
      visit(tile, tile, this);
      if (layout !== this.layout) {
        i = follow(layout, i + 1) - 1;
        layout = this.layout;
      }
    }
  }

  values(): IterableIterator<TileRef> {
    return this[Symbol.iterator]();
  }

  // Written out, since generators are several times slower.
  [Symbol.iterator](): IterableIterator<TileRef> {
    let layout = this.layout;
    let i = 0;
    return {
      next: (): IteratorResult<TileRef, undefined> => {
        if (layout !== this.layout) {
          i = follow(layout, i);
          layout = this.layout;
        }
        while (i < this.slotsUsed) {
          const tile = this.slots[i++];
          if (tile !== DEAD) return { value: tile, done: false };
        }
        return { value: undefined, done: true };
      },
      [Symbol.iterator]() {
        return this;
      },
    };
  }

  // The index. A set whose tiles can be found more easily replaces these four.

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

  protected enter(tile: TileRef, slot: number): void {
    if ((this.indexUsed + 1) * 4 > this.index.length * 3) {
      const crowded = this.members * 4 > this.index.length;
      this.rebuildIndex(crowded ? this.index.length * 2 : this.index.length);
    }
    const index = this.index;
    const mask = index.length - 1;
    let i = hashTile(tile) & mask;
    while (index[i] >= 0) i = (i + 1) & mask;
    if (index[i] === EMPTY) this.indexUsed++;
    index[i] = slot;
  }

  protected strike(tile: TileRef, slot: number): void {
    const mask = this.index.length - 1;
    let i = hashTile(tile) & mask;
    while (this.index[i] !== slot) i = (i + 1) & mask;
    this.index[i] = TOMBSTONE;
  }

  private makeRoom(): void {
    const dead = this.slotsUsed - this.members;
    if (dead >= this.members) {
      this.pack(this.slots.length);
    } else {
      const larger = new Uint32Array(this.slots.length * 2);
      larger.set(this.slots);
      this.slots = larger;
    }
  }

  private pack(capacity: number): void {
    const packed = new Uint32Array(capacity);
    this.copyMembersTo(packed);
    const next: Layout = { end: null };
    this.layout.end = { slots: this.slots, next };
    this.layout = next;
    this.slots = packed;
    this.slotsUsed = this.members;
    // With room to spare: a border that moves on adds as many tiles as it loses.
    this.rebuildIndex(powerOfTwoFrom(MIN_INDEX_LENGTH, 4 * this.members));
  }

  protected rebuildIndex(length: number): void {
    const index = new Int32Array(length).fill(EMPTY);
    const slots = this.slots;
    const mask = length - 1;
    for (let slot = 0; slot < this.slotsUsed; slot++) {
      if (slots[slot] === DEAD) continue;
      let i = hashTile(slots[slot]) & mask;
      while (index[i] !== EMPTY) i = (i + 1) & mask;
      index[i] = slot;
    }
    this.index = index;
    this.indexUsed = this.members;
  }
}

/**
 * For sets of which only one holds a tile at a time, as those of all players do. They
 * share one table with the slot of every tile on the map, and search for nothing.
 *
 * Two kinds of such sets stand side by side in the table, two words for each tile: who
 * changes one mostly changes the other, and the way to memory is what takes the time.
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
   * In whichever set has the tile. Nobody may add or delete what another one holds, so only
   * `has` must look into the slots, and the others save a way to memory.
   */
  protected override slotOf(tile: TileRef): number {
    return this.slotTable[2 * tile + this.kind] - 1;
  }

  protected override enter(tile: TileRef, slot: number): void {
    this.slotTable[2 * tile + this.kind] = slot + 1;
  }

  protected override strike(tile: TileRef): void {
    this.slotTable[2 * tile + this.kind] = 0;
  }

  protected override rebuildIndex(): void {
    for (let slot = 0; slot < this.slotsUsed; slot++) {
      if (this.slots[slot] !== DEAD) this.enter(this.slots[slot], slot);
    }
  }
}

/** The slot at which a walk goes on that stood before slot `position` of an earlier layout. */
function follow(layout: Layout, position: number): number {
  for (let end = layout.end; end !== null; end = end.next.end) {
    let live = 0;
    const visited = Math.min(position, end.slots.length);
    for (let i = 0; i < visited; i++) if (end.slots[i] !== DEAD) live++;
    position = live;
  }
  return position;
}

export function hashTile(tile: TileRef): number {
  const product = Math.imul(tile, 0x9e3779b1);
  return product ^ (product >>> 15);
}

function powerOfTwoFrom(start: number, atLeast: number): number {
  let power = start;
  while (power < atLeast) power *= 2;
  return power;
}
