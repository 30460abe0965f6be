/*
 * Stores the tiles of a match row by row, so that a tile is just the number `y * width + x`. The
 * terrain byte says what the ground is, the state word who owns it and which effects lie on it.
 * Queries mask out the bits they need, and the methods that change tiles keep the totals of land
 * and fallout tiles in step, so that reading a total needs no scan. Tile numbers aren't checked on
 * these paths, so callers must pass valid ones.
 */
import type { TileRef } from "../../protocol/match/terrain";
import { TerrainType } from "../../protocol/vocabulary";
import { Cell } from "./Cell";
import type { ReadonlyGameMap, TileFilter } from "./ReadonlyGameMap";
import { TileSet } from "./TileSet";

export type { TileRef } from "../../protocol/match/terrain";
export type { ReadonlyGameMap, TileFilter } from "./ReadonlyGameMap";

// The bits of a tile's terrain byte, in memory and in map files.
const LAND = 1 << 7;
const SHORELINE = 1 << 6;
const OCEAN = 1 << 5;
const MAGNITUDE_MASK = 31;
/**
 * The largest magnitude that fits the mask. It blocks land only: water may have it too.
 */
const IMPASSABLE_MAGNITUDE = 31;

// The bits of a tile's state word.
const PLAYER_ID_MASK = 4095;
/**
 * Lies above bits 0 to 11, which hold the owner, so each can change without the other.
 */
const FALLOUT = 1 << 13;
const DEFENSE_BONUS = 1 << 14;

/** The tiles of a match. Flat arrays hold a terrain byte and a state word for each tile. */
export class GameMap implements ReadonlyGameMap {
  private readonly state: Uint16Array;
  /** The first tile of the last row. */
  private readonly lastRow: number;
  private readonly inverseWidth: number;
  /**
   * Changed only together with a fallout bit, in `setFallout` and `updateTile`.
   */
  private falloutTiles = 0;

  /** The map keeps the `terrain` array and changes it. */
  constructor(
    private readonly mapWidth: number,
    private readonly mapHeight: number,
    private readonly terrain: Uint8Array,
    private landTiles: number,
  ) {
    // One byte for each tile. The number of land tiles is taken from the caller and not counted
    // here.
    const size = mapWidth * mapHeight;
    if (terrain.length !== size) {
      throw new Error(
        `Terrain data length ${terrain.length} doesn't match dimensions ${mapWidth}x${mapHeight}`,
      );
    }
    // The system provides memory on first use: `fill` makes that happen now, not during a tick.
    this.state = new Uint16Array(size).fill(0);
    this.lastRow = size - mapWidth;
    this.inverseWidth = 1 / mapWidth;
  }

  width(): number {
    return this.mapWidth;
  }

  height(): number {
    return this.mapHeight;
  }

  numLandTiles(): number {
    return this.landTiles;
  }

  numTilesWithFallout(): number {
    return this.falloutTiles;
  }

  ref(x: number, y: number): TileRef {
    // Without this check, x = 5 in a map 5 wide would silently give the first tile of the next
    // row.
    if (!this.isValidCoord(x, y)) throw new Error(`Invalid coordinates: ${x},${y}`);
    return y * this.mapWidth + x;
  }

  isValidRef(ref: number): boolean {
    // `isInteger` also turns away NaN, infinities and fractions.
    return Number.isInteger(ref) && ref >= 0 && ref < this.terrain.length;
  }

  isValidCoord(x: number, y: number): boolean {
    return (
      Number.isInteger(x) &&
      Number.isInteger(y) &&
      x >= 0 &&
      x < this.mapWidth &&
      y >= 0 &&
      y < this.mapHeight
    );
  }

  x(tile: TileRef): number {
    // Takes away the tiles of the rows above. In a map 5 wide, tile 19 is in row 3, as 19.5 * 0.2
    // = 3.9 is cut to 3, and 19 - 3 * 5 leaves column 4.
    return tile - this.y(tile) * this.mapWidth;
  }

  /**
   * The most frequently called method, so it multiplies, which is faster than a division. The
   * added 0.5 keeps rounding errors from giving the row above or below.
   */
  y(tile: TileRef): number {
    return ((tile + 0.5) * this.inverseWidth) | 0;
  }

  cell(tile: TileRef): Cell {
    return new Cell(this.x(tile), this.y(tile));
  }

  isLand(tile: TileRef): boolean {
    return (this.terrain[tile] & LAND) !== 0;
  }

  isWater(tile: TileRef): boolean {
    return (this.terrain[tile] & LAND) === 0;
  }

  isOcean(tile: TileRef): boolean {
    return (this.terrain[tile] & OCEAN) !== 0;
  }

  isLake(tile: TileRef): boolean {
    // A lake is what has neither bit: the byte 12 is a lake with magnitude 12.
    return (this.terrain[tile] & (LAND | OCEAN)) === 0;
  }

  isShoreline(tile: TileRef): boolean {
    return (this.terrain[tile] & SHORELINE) !== 0;
  }

  isShore(tile: TileRef): boolean {
    // Both bits are needed, because the shoreline bit can be on water as well.
    return (this.terrain[tile] & (LAND | SHORELINE)) === (LAND | SHORELINE);
  }

  isOceanShore(tile: TileRef): boolean {
    // Looks at the neighbors' ocean bits instead of the shoreline bit, so it is right even before
    // shoreline bits are updated.
    if (!this.isLand(tile)) return false;
    const { mapWidth } = this;
    const x = this.x(tile);
    return (
      (tile >= mapWidth && this.isOcean(tile - mapWidth)) ||
      (tile < this.lastRow && this.isOcean(tile + mapWidth)) ||
      (x > 0 && this.isOcean(tile - 1)) ||
      (x < mapWidth - 1 && this.isOcean(tile + 1))
    );
  }

  isImpassable(tile: TileRef): boolean {
    return this.isLand(tile) && this.magnitude(tile) === IMPASSABLE_MAGNITUDE;
  }

  magnitude(tile: TileRef): number {
    return this.terrain[tile] & MAGNITUDE_MASK;
  }

  terrainByte(tile: TileRef): number {
    return this.terrain[tile];
  }

  terrainCopy(): Uint8Array<ArrayBuffer> {
    // A copy, so the caller can change it without touching the map.
    return new Uint8Array(this.terrain);
  }

  terrainType(tile: TileRef): TerrainType {
    if (this.isLand(tile)) {
      // 0 to 9 is plains, 10 to 19 highland, 20 to 31 mountain.
      const height = this.magnitude(tile);
      if (height < 10) return TerrainType.Plains;
      return height < 20 ? TerrainType.Highland : TerrainType.Mountain;
    }
    return this.isOcean(tile) ? TerrainType.Ocean : TerrainType.Lake;
  }

  cost(tile: TileRef): number {
    // Depends on magnitude alone, so water follows the same rule as land.
    return this.magnitude(tile) < 10 ? 2 : 1;
  }

  /** Turns land into a lake with magnitude 0. Changes neither water nor impassable land. */
  setWater(tile: TileRef): void {
    if (!this.isLand(tile) || this.isImpassable(tile)) return;
    // Clears the shoreline bit too. The neighbors keep theirs, which have to be updated
    // separately.
    this.terrain[tile] = 0;
    this.landTiles--;
  }

  setShorelineBit(tile: TileRef): void {
    this.terrain[tile] |= SHORELINE;
  }

  clearShorelineBit(tile: TileRef): void {
    this.terrain[tile] &= ~SHORELINE;
  }

  setOcean(tile: TileRef): void {
    // Keeps the other bits, so a lake made by `setWater` becomes ocean with magnitude 0.
    this.terrain[tile] |= OCEAN;
  }

  setMagnitude(tile: TileRef, magnitude: number): void {
    // Only the low five bits of the new magnitude count: 33 would be stored as 1.
    this.terrain[tile] = (this.terrain[tile] & ~MAGNITUDE_MASK) | (magnitude & MAGNITUDE_MASK);
  }

  ownerID(tile: TileRef): number {
    return this.state[tile] & PLAYER_ID_MASK;
  }

  hasOwner(tile: TileRef): boolean {
    // Owner 0 means that nobody owns the tile.
    return (this.state[tile] & PLAYER_ID_MASK) !== 0;
  }

  setOwnerID(tile: TileRef, playerID: number): void {
    // A larger number would spill into the bits above the owner: 4096 would set bit 12 and read
    // back as owner 0.
    if (playerID > PLAYER_ID_MASK) {
      throw new Error(`Player ID ${playerID} exceeds maximum value ${PLAYER_ID_MASK}`);
    }
    this.state[tile] = (this.state[tile] & ~PLAYER_ID_MASK) | playerID;
  }

  hasFallout(tile: TileRef): boolean {
    return (this.state[tile] & FALLOUT) !== 0;
  }

  setFallout(tile: TileRef, on: boolean): void {
    // Needed for the two lines below: the XOR would flip a bit that is already right, and the
    // total would drift.
    if (this.hasFallout(tile) === on) return;
    this.state[tile] ^= FALLOUT;
    this.falloutTiles += on ? 1 : -1;
  }

  hasDefenseBonus(tile: TileRef): boolean {
    return (this.state[tile] & DEFENSE_BONUS) !== 0;
  }

  tileState(tile: TileRef): number {
    return this.state[tile];
  }

  /**
   * Copies a tile from another copy of this map. `packed` has the state word in bits 0 to 15 and
   * the terrain byte in bits 16 to 23. Returns whether the terrain changed.
   */
  updateTile(tile: TileRef, packed: number): boolean {
    const terrain = (packed >>> 16) & 0xff;
    // Must be read before the state word is overwritten, or the total couldn't be corrected.
    const hadFallout = this.hasFallout(tile);
    this.state[tile] = packed & 0xffff;
    this.falloutTiles += Number(this.hasFallout(tile)) - Number(hadFallout);

    // By now the state is already copied, so false doesn't mean that nothing changed.
    if (terrain === this.terrain[tile]) return false;
    const wasLand = this.isLand(tile);
    this.terrain[tile] = terrain;
    // Adds 1 if water became land, subtracts 1 for the reverse, and 0 if only other bits differ.
    this.landTiles += Number(this.isLand(tile)) - Number(wasLand);
    return true;
  }

  neighbors(tile: TileRef): TileRef[] {
    const x = this.x(tile);
    const found: TileRef[] = [];
    // The order above, below, left, right must match `neighborsInto`, and `bfs` results depend on
    // it. The checks of x stop a tile at the side from reaching into the next or previous row.
    if (tile >= this.mapWidth) found.push(tile - this.mapWidth);
    if (tile < this.lastRow) found.push(tile + this.mapWidth);
    if (x > 0) found.push(tile - 1);
    if (x < this.mapWidth - 1) found.push(tile + 1);
    return found;
  }

  neighborsInto(tile: TileRef, out: Uint32Array): number {
    // Fills the caller's array, which saves a new one for each call in hot loops. Entries from `n`
    // on keep their old values.
    const x = this.x(tile);
    let n = 0;
    if (tile >= this.mapWidth) out[n++] = tile - this.mapWidth;
    if (tile < this.lastRow) out[n++] = tile + this.mapWidth;
    if (x > 0) out[n++] = tile - 1;
    if (x < this.mapWidth - 1) out[n++] = tile + 1;
    return n;
  }

  /** How many neighbors of the tile belong to the owner. */
  countNeighborsOwnedBy(tile: TileRef, ownerID: number): number {
    const { mapWidth } = this;
    const x = this.x(tile);
    let count = 0;
    if (tile >= mapWidth && this.ownerID(tile - mapWidth) === ownerID) count++;
    if (tile < this.lastRow && this.ownerID(tile + mapWidth) === ownerID) count++;
    if (x > 0 && this.ownerID(tile - 1) === ownerID) count++;
    if (x < mapWidth - 1 && this.ownerID(tile + 1) === ownerID) count++;
    return count;
  }

  isOnEdgeOfMap(tile: TileRef): boolean {
    const x = this.x(tile);
    return x === 0 || x === this.mapWidth - 1 || tile < this.mapWidth || tile >= this.lastRow;
  }

  isBorder(tile: TileRef): boolean {
    // The edge of the map alone makes no border. Unowned tiles count as owner 0, so they are
    // borders too where they touch an owned tile.
    const { mapWidth } = this;
    const owner = this.ownerID(tile);
    const x = this.x(tile);
    return (
      (tile >= mapWidth && this.ownerID(tile - mapWidth) !== owner) ||
      (tile < this.lastRow && this.ownerID(tile + mapWidth) !== owner) ||
      (x > 0 && this.ownerID(tile - 1) !== owner) ||
      (x < mapWidth - 1 && this.ownerID(tile + 1) !== owner)
    );
  }

  forEachTile(visit: (tile: TileRef) => void): void {
    const size = this.terrain.length;
    for (let tile = 0; tile < size; tile++) visit(tile);
  }

  manhattanDist(a: TileRef, b: TileRef): number {
    return Math.abs(this.x(a) - this.x(b)) + Math.abs(this.y(a) - this.y(b));
  }

  euclideanDistSquared(a: TileRef, b: TileRef): number {
    const dx = this.x(a) - this.x(b);
    const dy = this.y(a) - this.y(b);
    // Left squared to save the root, so compare it with a squared radius.
    return dx * dx + dy * dy;
  }

  circleSearch(
    center: TileRef,
    radius: number,
    filter?: (tile: TileRef, distSquared: number) => boolean,
  ): TileSet {
    const found = new TileSet();
    const cx = this.x(center);
    const cy = this.y(center);
    // Cuts the square around the circle to the map. The radius must be whole, because the loops
    // start at center minus radius and go in steps of 1.
    const maxX = Math.min(this.mapWidth - 1, cx + radius);
    const minY = Math.max(0, cy - radius);
    const maxY = Math.min(this.mapHeight - 1, cy + radius);
    const radiusSquared = radius * radius;
    for (let x = Math.max(0, cx - radius); x <= maxX; x++) {
      for (let y = minY; y <= maxY; y++) {
        // With radius 2, the offset (1, 1) gives 2 and is inside, while (2, 1) gives 5, more than
        // 4, and is outside.
        const distSquared = (x - cx) * (x - cx) + (y - cy) * (y - cy);
        if (distSquared > radiusSquared) continue;
        const tile = y * this.mapWidth + x;
        if (!filter || filter(tile, distSquared)) found.add(tile);
      }
    }
    return found;
  }

  bfs(start: TileRef, passes: TileFilter): TileSet {
    const found = new TileSet();
    if (!passes(this, start)) return found;
    found.add(start);
    // The newest tile is continued first, so tiles aren't found in order of distance.
    const stack = [start];
    const neighbors = new Uint32Array(4);
    for (let tile = stack.pop(); tile !== undefined; tile = stack.pop()) {
      const n = this.neighborsInto(tile, neighbors);
      for (let i = 0; i < n; i++) {
        const next = neighbors[i];
        // Rejected tiles aren't remembered, so the filter can be asked about the same tile again
        // and should give the same answer.
        if (found.has(next) || !passes(this, next)) continue;
        // Marked before it is pushed, so that no tile gets on the stack twice.
        found.add(next);
        stack.push(next);
      }
    }
    return found;
  }
}
