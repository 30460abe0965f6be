import { seaTile } from "./terrainColors";
import type { TerrainPicture } from "./terrainPicture";

/**
 * A bit for each water tile of a cell: upper left 1, upper right 2, lower left 4, lower right 8.
 */
type Parts = number;

const allWater: Parts = 15;
const countOf = [0, 1, 1, 2, 1, 2, 2, 3, 1, 2, 2, 3, 2, 3, 3, 4];
/** Two water tiles that touch only at a corner. */
const isSplit = (parts: Parts) => parts === 6 || parts === 9;

/**
 * The water of a map at half its size, with a cell for every four tiles. Cells lie in rows of
 * `stride`. The cells of a frame around them stand for the area beyond the map's edge.
 */
export class CoarseWater {
  readonly stride: number;
  /** 1 for each cell of water. */
  readonly water: Uint8Array;
  private readonly parts: Uint8Array;
  /** 1 where land and water meet in the cell or at its edge. */
  private readonly isShore: Uint8Array;
  private readonly isBeyond: Uint8Array;
  /**
   * Differences between a cell's index and those of its eight neighbours, clockwise from the right.
   */
  private readonly ring: readonly number[];
  private readonly sides: readonly number[];

  constructor({ width, height, tiles }: TerrainPicture) {
    const stride = width / 2 + 2;
    const size = stride * (height / 2 + 2);
    this.stride = stride;
    this.ring = [1, 1 + stride, stride, stride - 1, -1, -1 - stride, -stride, 1 - stride];
    this.sides = [1, stride, -1, -stride];
    this.parts = new Uint8Array(size);
    this.isShore = new Uint8Array(size);
    this.readTiles(width, tiles);
    this.water = this.parts.map((parts) => (parts === 0 || isSplit(parts) ? 0 : 1));
    this.isBeyond = this.parts.map((_, cell) => {
      const column = cell % stride;
      const isInside = cell > stride && cell < size - stride && column > 0 && column < stride - 1;
      return isInside ? 0 : 1;
    });
    this.parts.forEach((_, cell) => {
      if (this.isBeyond[cell]) {
        this.parts[cell] = allWater;
      }
    });
  }

  /** Water cells that contain some land, those with the least water first. */
  shores(): number[] {
    const cells: number[] = [];
    this.water.forEach((isWater, cell) => {
      if (isWater && this.parts[cell] !== allWater) {
        cells.push(cell);
      }
    });
    return cells.sort((a, b) => this.waterIn(a) - this.waterIn(b) || a - b);
  }

  /** How many of the cell's four tiles are water. */
  waterIn(cell: number): number {
    return countOf[this.parts[cell]];
  }

  waterAround(cell: number): number {
    return this.ring.reduce((sum, step) => sum + this.waterIn(cell + step), 0);
  }

  /** Whether the cell touches water that no ship can reach from it on the full map. */
  leadsThroughLand(cell: number): boolean {
    return this.sides.some(
      (step) => this.water[cell + step] === 1 && !this.isOpen(cell, cell + step),
    );
  }

  /**
   * Turns a cell into land, unless that would split or end a body of water, or leave a shore
   * without water.
   */
  drain(cell: number): boolean {
    if (this.branches(cell) !== 1 || this.branchesBeyond(cell) !== 1) {
      return false;
    }
    this.water[cell] = 0;
    if (this.isDry(cell) || this.sides.some((step) => this.isDry(cell + step))) {
      this.water[cell] = 1;
      return false;
    }
    return true;
  }

  /**
   * Cells in which a channel and its bank are too thin to show both. Of adjacent cells only one is
   * returned, rather the end of a creek than a strait.
   */
  conflicts(): number[] {
    const candidates: number[] = [];
    for (let cell = 0; cell < this.water.length; cell++) {
      const isConflict = this.water[cell]
        ? this.parts[cell] !== allWater && this.leadsThroughLand(cell)
        : isSplit(this.parts[cell]) && this.cutsPassage(cell);
      if (isConflict) {
        candidates.push(cell);
      }
      if (this.isDry(cell)) {
        const causes = [cell, ...this.sides.map((step) => cell + step)];
        candidates.push(...causes.filter((near) => this.parts[near] !== 0 && !this.isBeyond[near]));
      }
    }
    const conflicts = new Set<number>();
    for (const cell of candidates.sort((a, b) => this.branches(a) - this.branches(b) || a - b)) {
      if (!this.ring.some((step) => conflicts.has(cell + step))) {
        conflicts.add(cell);
      }
    }
    return [...conflicts];
  }

  private readTiles(width: number, tiles: Uint8Array): void {
    const cellOf = (tile: number) =>
      ((Math.floor(tile / width) >> 1) + 1) * this.stride + ((tile % width) >> 1) + 1;
    for (let tile = 0; tile < tiles.length; tile++) {
      const isWater = tiles[tile] >= seaTile;
      const cell = cellOf(tile);
      if (isWater) {
        this.parts[cell] |= 1 << (((tile % width) & 1) + 2 * (Math.floor(tile / width) & 1));
      }
      for (const next of [(tile + 1) % width > 0 ? tile + 1 : tile, tile + width]) {
        if (next < tiles.length && tiles[next] >= seaTile !== isWater) {
          this.isShore[cell] = 1;
          this.isShore[cellOf(next)] = 1;
        }
      }
    }
  }

  /** Whether a ship on the full map can cross from a cell to the next one. */
  private isOpen(from: number, to: number): boolean {
    const first = this.parts[Math.min(from, to)];
    const second = this.parts[Math.max(from, to)];
    return Math.abs(from - to) === 1
      ? ((first >> 1) & second & 5) !== 0
      : ((first >> 2) & second & 3) !== 0;
  }

  private isJoined(from: number, to: number): boolean {
    return this.water[from] === 1 && this.water[to] === 1 && this.isOpen(from, to);
  }

  private isDry(cell: number): boolean {
    return (
      this.isShore[cell] === 1 &&
      this.water[cell] === 0 &&
      this.sides.every((step) => this.water[cell + step] === 0)
    );
  }

  /** How many separate bodies of water would remain around this cell if it were land. */
  private branches(cell: number): number {
    let count = 0;
    for (let side = 0; side < 8; side += 2) {
      const here = cell + this.ring[side];
      if (this.isJoined(cell, here)) {
        const corner = cell + this.ring[side + 1];
        const next = cell + this.ring[(side + 2) % 8];
        const isRound =
          this.isJoined(here, corner) && this.isJoined(corner, next) && this.isJoined(cell, next);
        count += isRound ? 0 : 1;
      }
    }
    return count;
  }

  /** Like `branches`, but with water beyond the map's edge. */
  private branchesBeyond(cell: number): number {
    const beyond = this.ring.map((step) => cell + step).filter((near) => this.isBeyond[near]);
    for (const near of beyond) {
      this.water[near] = 1;
    }
    const count = this.branches(cell);
    for (const near of beyond) {
      this.water[near] = 0;
    }
    return count;
  }

  /** Whether ships can turn a corner in this split cell, but not beside it. */
  private cutsPassage(cell: number): boolean {
    return [-this.stride, this.stride].some((upDown) =>
      [-1, 1].some((side) => {
        const tile = (upDown < 0 ? 1 : 4) << (side < 0 ? 0 : 1);
        const first = cell + upDown;
        const second = cell + side;
        return (
          (this.parts[cell] & tile) !== 0 &&
          !this.isBeyond[first] &&
          !this.isBeyond[second] &&
          this.isOpenAt(tile, cell, first) &&
          this.isOpenAt(tile, cell, second) &&
          !(this.isJoined(first, first + side) && this.isJoined(first + side, second))
        );
      }),
    );
  }

  /** Whether the tile's neighbour in the next cell is water. */
  private isOpenAt(tile: Parts, cell: number, next: number): boolean {
    const isBeside = Math.abs(cell - next) === 1;
    const opposite = isBeside
      ? tile & 5
        ? tile << 1
        : tile >> 1
      : tile & 3
        ? tile << 2
        : tile >> 2;
    return (this.parts[next] & opposite) !== 0;
  }
}
