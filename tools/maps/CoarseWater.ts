import { seaTile } from "./terrainColors";
import type { TerrainPicture } from "./terrainPicture";

/** Water among the four tiles of a cell: upper left 1, upper right 2, lower left 4, lower right 8. */
type Parts = number;

const allWater: Parts = 15;
const countOf = [0, 1, 1, 2, 1, 2, 2, 3, 1, 2, 2, 3, 2, 3, 3, 4];
/** Two waters that meet at a corner only. */
const isSplit = (parts: Parts) => parts === 6 || parts === 9;

/**
 * The water of a map at half its size, a cell for every four tiles. Cells lie in rows of
 * `stride`, with a frame around them that stands for what is beyond the map's edge.
 */
export class CoarseWater {
  readonly stride: number;
  /** 1 for each cell of water. */
  readonly water: Uint8Array;
  private readonly parts: Uint8Array;
  /** 1 where land and water meet in the cell or at its edge. */
  private readonly isShore: Uint8Array;
  private readonly isBeyond: Uint8Array;
  /** The steps to the eight cells around one, clockwise from the right. */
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

  /** Cells that hold some land, those with the least water first. */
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

  /** Turns a cell to land unless that would cut a water, end it, or leave a shore dry. */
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
   * Cells where a channel and its bank are too thin for both to be shown. Of those that
   * lie side by side only one is named, rather the end of a creek than a strait.
   */
  knots(): number[] {
    const candidates: number[] = [];
    for (let cell = 0; cell < this.water.length; cell++) {
      const isKnot = this.water[cell]
        ? this.parts[cell] !== allWater && this.leadsThroughLand(cell)
        : isSplit(this.parts[cell]) && this.cutsPassage(cell);
      if (isKnot) {
        candidates.push(cell);
      }
      if (this.isDry(cell)) {
        const causes = [cell, ...this.sides.map((step) => cell + step)];
        candidates.push(...causes.filter((near) => this.parts[near] !== 0 && !this.isBeyond[near]));
      }
    }
    const knots = new Set<number>();
    for (const cell of candidates.sort((a, b) => this.branches(a) - this.branches(b) || a - b)) {
      if (!this.ring.some((step) => knots.has(cell + step))) {
        knots.add(cell);
      }
    }
    return [...knots];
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

  /** Into how many separate waters the surroundings would fall apart without this cell. */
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

  /** The same for a water that leaves the map here and goes on beyond its edge. */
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

  /** Whether a ship would round a corner in this split cell that it cannot round beside it. */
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

  /** Whether the next cell has water right beside this one's tile. */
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
