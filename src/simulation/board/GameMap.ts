import type { TileRef } from "../../protocol/match/terrain";
import { TerrainType } from "../../protocol/vocabulary";
import { Cell } from "./Cell";
import type { ReadonlyGameMap, TileFilter } from "./ReadonlyGameMap";
import { TileSet } from "./TileSet";

export type { TileRef } from "../../protocol/match/terrain";
export type { ReadonlyGameMap, TileFilter } from "./ReadonlyGameMap";

// The terrain byte of a tile, as the map files hold it.
const LAND = 1 << 7;
const SHORELINE = 1 << 6;
const OCEAN = 1 << 5;
const MAGNITUDE_MASK = 31;
const IMPASSABLE_MAGNITUDE = 31;

// The state word of a tile.
const PLAYER_ID_MASK = 4095;
const FALLOUT = 1 << 13;
const DEFENSE_BONUS = 1 << 14;

/** The tiles of a match: a terrain byte and a state word each, in flat arrays. */
export class GameMap implements ReadonlyGameMap {
  private readonly state: Uint16Array;
  /** The tiles from this one on have none below them. */
  private readonly lastRow: number;
  private readonly rowsPerTile: number;
  private falloutTiles = 0;

  /** The terrain bytes belong to the map from here on. */
  constructor(
    private readonly mapWidth: number,
    private readonly mapHeight: number,
    private readonly terrain: Uint8Array,
    private landTiles: number,
  ) {
    const size = mapWidth * mapHeight;
    if (terrain.length !== size) {
      throw new Error(
        `Terrain data length ${terrain.length} doesn't match dimensions ${mapWidth}x${mapHeight}`,
      );
    }
    // Filled, so that no tick has to wait for memory that was never used.
    this.state = new Uint16Array(size).fill(0);
    this.lastRow = size - mapWidth;
    this.rowsPerTile = 1 / mapWidth;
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
    if (!this.isValidCoord(x, y)) throw new Error(`Invalid coordinates: ${x},${y}`);
    return y * this.mapWidth + x;
  }

  isValidRef(ref: number): boolean {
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
    return tile - this.y(tile) * this.mapWidth;
  }

  /**
   * Asked more often than anything else, and a division takes longer. From the middle of a
   * tile it is so far to the next row that the rounded factor never leads there.
   */
  y(tile: TileRef): number {
    return ((tile + 0.5) * this.rowsPerTile) | 0;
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
    return (this.terrain[tile] & (LAND | OCEAN)) === 0;
  }

  isShoreline(tile: TileRef): boolean {
    return (this.terrain[tile] & SHORELINE) !== 0;
  }

  isShore(tile: TileRef): boolean {
    return (this.terrain[tile] & (LAND | SHORELINE)) === (LAND | SHORELINE);
  }

  isOceanShore(tile: TileRef): boolean {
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
    return new Uint8Array(this.terrain);
  }

  terrainType(tile: TileRef): TerrainType {
    if (this.isLand(tile)) {
      const height = this.magnitude(tile);
      if (height < 10) return TerrainType.Plains;
      return height < 20 ? TerrainType.Highland : TerrainType.Mountain;
    }
    return this.isOcean(tile) ? TerrainType.Ocean : TerrainType.Lake;
  }

  cost(tile: TileRef): number {
    return this.magnitude(tile) < 10 ? 2 : 1;
  }

  /** Turns land into bare water. Water and impassable land stay as they are. */
  setWater(tile: TileRef): void {
    if (!this.isLand(tile) || this.isImpassable(tile)) return;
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
    this.terrain[tile] |= OCEAN;
  }

  setMagnitude(tile: TileRef, magnitude: number): void {
    this.terrain[tile] = (this.terrain[tile] & ~MAGNITUDE_MASK) | (magnitude & MAGNITUDE_MASK);
  }

  ownerID(tile: TileRef): number {
    return this.state[tile] & PLAYER_ID_MASK;
  }

  hasOwner(tile: TileRef): boolean {
    return (this.state[tile] & PLAYER_ID_MASK) !== 0;
  }

  setOwnerID(tile: TileRef, playerID: number): void {
    if (playerID > PLAYER_ID_MASK) {
      throw new Error(`Player ID ${playerID} exceeds maximum value ${PLAYER_ID_MASK}`);
    }
    this.state[tile] = (this.state[tile] & ~PLAYER_ID_MASK) | playerID;
  }

  hasFallout(tile: TileRef): boolean {
    return (this.state[tile] & FALLOUT) !== 0;
  }

  setFallout(tile: TileRef, on: boolean): void {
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
   * Takes over a tile from another copy of this map: the state word in bits 0 to 15,
   * the terrain byte in bits 16 to 23. Answers whether the terrain changed.
   */
  updateTile(tile: TileRef, packed: number): boolean {
    const terrain = (packed >>> 16) & 0xff;
    const hadFallout = this.hasFallout(tile);
    this.state[tile] = packed & 0xffff;
    this.falloutTiles += Number(this.hasFallout(tile)) - Number(hadFallout);

    if (terrain === this.terrain[tile]) return false;
    const wasLand = this.isLand(tile);
    this.terrain[tile] = terrain;
    this.landTiles += Number(this.isLand(tile)) - Number(wasLand);
    return true;
  }

  neighbors(tile: TileRef): TileRef[] {
    const x = this.x(tile);
    const found: TileRef[] = [];
    if (tile >= this.mapWidth) found.push(tile - this.mapWidth);
    if (tile < this.lastRow) found.push(tile + this.mapWidth);
    if (x > 0) found.push(tile - 1);
    if (x < this.mapWidth - 1) found.push(tile + 1);
    return found;
  }

  neighborsInto(tile: TileRef, out: Uint32Array): number {
    const x = this.x(tile);
    let n = 0;
    if (tile >= this.mapWidth) out[n++] = tile - this.mapWidth;
    if (tile < this.lastRow) out[n++] = tile + this.mapWidth;
    if (x > 0) out[n++] = tile - 1;
    if (x < this.mapWidth - 1) out[n++] = tile + 1;
    return n;
  }

  /** How many of the tiles beside this one belong to an owner. */
  countBeside(tile: TileRef, ownerID: number): number {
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
    return dx * dx + dy * dy;
  }

  circleSearch(
    centre: TileRef,
    radius: number,
    filter?: (tile: TileRef, distSquared: number) => boolean,
  ): TileSet {
    const found = new TileSet();
    const cx = this.x(centre);
    const cy = this.y(centre);
    const maxX = Math.min(this.mapWidth - 1, cx + radius);
    const minY = Math.max(0, cy - radius);
    const maxY = Math.min(this.mapHeight - 1, cy + radius);
    const radiusSquared = radius * radius;
    for (let x = Math.max(0, cx - radius); x <= maxX; x++) {
      for (let y = minY; y <= maxY; y++) {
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
    const open = [start];
    const around = new Uint32Array(4);
    for (let tile = open.pop(); tile !== undefined; tile = open.pop()) {
      const n = this.neighborsInto(tile, around);
      for (let i = 0; i < n; i++) {
        const next = around[i];
        if (found.has(next) || !passes(this, next)) continue;
        found.add(next);
        open.push(next);
      }
    }
    return found;
  }
}
