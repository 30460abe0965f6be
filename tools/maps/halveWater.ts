import { seaTile } from "./terrainColors";
import type { TerrainPicture } from "./terrainPicture";

/**
 * The water of a map at half its size. Ships plan their way on it, so it tells the
 * truth about passages: between two cells of water that touch, the full map can be
 * sailed; a strait stays open; the thinnest land still parts; and no shore loses the
 * water beside it.
 */
export interface HalvedWater {
  /** 1 for each cell of water. */
  water: Uint8Array;
  /** Cells where a channel and its bank are too thin for both to be shown. */
  knots: number[];
}

/** Water among the four tiles of a cell: upper left 1, upper right 2, lower left 4, lower right 8. */
const waterCount = [0, 1, 1, 2, 1, 2, 2, 3, 1, 2, 2, 3, 2, 3, 3, 4];
/** Two waters that meet at a corner only. */
const isSplit = (part: number) => part === 6 || part === 9;

export function halveWater({ width, height, tiles }: TerrainPicture): HalvedWater {
  const columns = width / 2;
  const rows = height / 2;
  // One row and column of land on each side spare every look-up its border check.
  const stride = columns + 2;
  const size = stride * (rows + 2);
  const parts = new Uint8Array(size);
  const water = new Uint8Array(size);
  const isShore = new Uint8Array(size);

  const cellOf = (tile: number) =>
    ((Math.floor(tile / width) >> 1) + 1) * stride + ((tile % width) >> 1) + 1;
  for (let tile = 0; tile < tiles.length; tile++) {
    const isWater = tiles[tile]! >= seaTile;
    const x = tile % width;
    const cell = cellOf(tile);
    if (isWater) {
      parts[cell]! |= 1 << ((x & 1) + 2 * (Math.floor(tile / width) & 1));
    }
    for (const next of [x < width - 1 ? tile + 1 : tile, tile + width]) {
      if (next < tiles.length && tiles[next]! >= seaTile !== isWater) {
        isShore[cell] = 1;
        isShore[cellOf(next)] = 1;
      }
    }
  }
  const outside = new Set<number>();
  for (let cell = 0; cell < size; cell++) {
    water[cell] = parts[cell] === 0 || isSplit(parts[cell]!) ? 0 : 1;
    const column = cell % stride;
    if (cell < stride || cell >= size - stride || column === 0 || column === stride - 1) {
      outside.add(cell);
      parts[cell] = 15;
    }
  }

  /** Whether a ship on the full map can cross from a cell to the next one, if both are water. */
  const isOpen = (from: number, to: number): boolean => {
    const first = parts[Math.min(from, to)]!;
    const second = parts[Math.max(from, to)]!;
    return Math.abs(from - to) === 1
      ? ((first >> 1) & second & 5) !== 0
      : ((first >> 2) & second & 3) !== 0;
  };

  const ring = [1, 1 + stride, stride, stride - 1, -1, -1 - stride, -stride, 1 - stride];
  const isJoined = (from: number, to: number) =>
    water[from] === 1 && water[to] === 1 && isOpen(from, to);

  /** In how many separate waters the surroundings fall apart without this cell. */
  const branches = (cell: number): number => {
    let count = 0;
    for (let side = 0; side < 8; side += 2) {
      const here = cell + ring[side]!;
      if (isJoined(cell, here)) {
        const corner = cell + ring[side + 1]!;
        const next = cell + ring[(side + 2) % 8]!;
        count += isJoined(here, corner) && isJoined(corner, next) && isJoined(cell, next) ? 0 : 1;
      }
    }
    return count;
  };

  /** The same for a water that leaves the map here and goes on beyond its edge. */
  const branchesAtEdge = (cell: number): number => {
    const beyond = ring.map((step) => cell + step).filter((near) => outside.has(near));
    for (const near of beyond) {
      water[near] = 1;
    }
    const count = branches(cell);
    for (const near of beyond) {
      water[near] = 0;
    }
    return count;
  };

  const hasWaterNear = (cell: number) =>
    water[cell]! +
      water[cell - 1]! +
      water[cell + 1]! +
      water[cell - stride]! +
      water[cell + stride]! >
    0;

  /** Whether a ship would round a corner in this split cell that it cannot round beside it. */
  const cutsPassage = (cell: number) =>
    [
      [1, -stride, 4, -1, 2],
      [2, -stride, 8, 1, 1],
      [4, stride, 1, -1, 8],
      [8, stride, 2, 1, 4],
    ].some(([tile, upDown, upDownTile, side, sideTile]) => {
      const first = cell + upDown!;
      const second = cell + side!;
      const corner = first + side!;
      return (
        (parts[cell]! & tile!) > 0 &&
        (parts[first]! & upDownTile!) > 0 &&
        (parts[second]! & sideTile!) > 0 &&
        !(isJoined(first, corner) && isJoined(corner, second))
      );
    });

  /** Turns a cell to land unless that would cut a water, end it, or leave a shore dry. */
  const drain = (cell: number): boolean => {
    if (branches(cell) !== 1 || branchesAtEdge(cell) !== 1) {
      return false;
    }
    water[cell] = 0;
    for (const near of [cell, cell - 1, cell + 1, cell - stride, cell + stride]) {
      if (isShore[near] && !hasWaterNear(near)) {
        water[cell] = 1;
        return false;
      }
    }
    return true;
  };

  const isFalse = (cell: number) =>
    [cell - 1, cell + 1, cell - stride, cell + stride].some(
      (next) => water[next] === 1 && !isOpen(cell, next),
    );
  const shores: number[] = [];
  for (let cell = 0; cell < size; cell++) {
    if (water[cell] && parts[cell] !== 15) {
      shores.push(cell);
    }
  }
  shores.sort((a, b) => waterCount[parts[a]!]! - waterCount[parts[b]!]! || a - b);

  // Waters that only seem to touch get land between them.
  for (let hasChanged = true; hasChanged; ) {
    hasChanged = false;
    for (const cell of shores) {
      if (water[cell] && isFalse(cell) && drain(cell)) {
        hasChanged = true;
      }
    }
  }
  // Cells that are mostly land become land where nothing depends on them.
  for (const cell of shores) {
    const count = waterCount[parts[cell]!]!;
    if (water[cell] && count <= 2) {
      let nearby = 0;
      for (const step of ring) {
        nearby += waterCount[parts[cell + step]!]!;
      }
      if (count === 1 || nearby < 16) {
        drain(cell);
      }
    }
  }

  const knots = new Set<number>();
  for (let cell = 0; cell < size; cell++) {
    if (isSplit(parts[cell]!) && cutsPassage(cell)) {
      knots.add(cell);
    }
  }
  for (const cell of shores) {
    if (water[cell] && isFalse(cell)) {
      knots.add(cell);
    }
  }
  for (let cell = 0; cell < size; cell++) {
    if (isShore[cell] && !hasWaterNear(cell)) {
      for (const near of [cell, cell - 1, cell + 1, cell - stride, cell + stride]) {
        if (parts[near] !== 0 && !outside.has(near)) {
          knots.add(near);
        }
      }
    }
  }

  const inner = (cell: number) => (Math.floor(cell / stride) - 1) * columns + (cell % stride) - 1;
  const result = { water: new Uint8Array(columns * rows), knots: Array.from(knots, inner) };
  for (let row = 1; row <= rows; row++) {
    const start = row * stride + 1;
    result.water.set(water.subarray(start, start + columns), inner(start));
  }
  return result;
}
