/*
 * Works on the tiles of a map as a grid without diagonal steps. Both larger functions spread
 * outwards from a queue of starting tiles: one turns lakes into sea, the other measures how far
 * water lies from its shore and packs this into bytes. Lakes that touch the sea must be joined
 * before packing, because only sea tiles get the ocean bit.
 */
import { impassableTile, lakeTile, seaTile } from "./terrainColors";

const landBit = 1 << 7;
const shorelineBit = 1 << 6;
const oceanBit = 1 << 5;
const maxDepth = 31;

/** The neighbours of a tile that lie on the map, without diagonal ones. */
export function neighborsOf(tile: number, width: number, size: number): number[] {
  const x = tile % width;
  const neighbors: number[] = [];
  if (tile >= width) neighbors.push(tile - width);
  if (tile + width < size) neighbors.push(tile + width);
  // The tests of the column stop a step from wrapping into the next or previous row.
  if (x > 0) neighbors.push(tile - 1);
  if (x < width - 1) neighbors.push(tile + 1);
  return neighbors;
}

/** Turns lakes that touch the sea into sea, as the game does after a flood. */
export function joinWaters(tiles: Uint8Array, width: number): void {
  // A lake tile becomes sea as it is queued, so no tile enters twice and the queue cannot
  // overflow.
  const queue = new Int32Array(tiles.length);
  let end = 0;
  tiles.forEach((tile, at) => {
    if (tile === seaTile) {
      queue[end++] = at;
    }
  });
  for (let at = 0; at < end; at++) {
    for (const neighbor of neighborsOf(queue[at], width, tiles.length)) {
      if (tiles[neighbor] === lakeTile) {
        tiles[neighbor] = seaTile;
        queue[end++] = neighbor;
      }
    }
  }
}

/** The terrain as the game reads it: one byte per tile, with land, shore, ocean and magnitude. */
export function terrainBytes(tiles: Uint8Array, width: number): Uint8Array {
  const size = tiles.length;
  const bytes = new Uint8Array(size);
  // 255 marks tiles that the search hasn't reached.
  const distance = new Uint8Array(size).fill(255);
  const queue = new Int32Array(size);
  let end = 0;

  for (let tile = 0; tile < size; tile++) {
    const kind = tiles[tile];
    const isWater = kind >= seaTile;
    // Impassable tiles neither are shore nor make their neighbours shore.
    const isShore =
      kind !== impassableTile &&
      neighborsOf(tile, width, size).some(
        (neighbor) => tiles[neighbor] !== impassableTile && tiles[neighbor] >= seaTile !== isWater,
      );
    bytes[tile] = (isShore ? shorelineBit : 0) | (isWater ? 0 : landBit | kind);
    if (kind === seaTile) {
      bytes[tile] |= oceanBit;
    }
    if (isWater && isShore) {
      distance[tile] = 0;
      queue[end++] = tile;
    }
  }

  for (let at = 0; at < end; at++) {
    const tile = queue[at];
    // The cap of 62 keeps distances apart from the mark 255 and still gives the greatest depth.
    const next = Math.min(distance[tile] + 1, 2 * maxDepth);
    for (const neighbor of neighborsOf(tile, width, size)) {
      if (tiles[neighbor] >= seaTile && distance[neighbor] === 255) {
        distance[neighbor] = next;
        queue[end++] = neighbor;
      }
    }
  }
  for (let tile = 0; tile < size; tile++) {
    if (tiles[tile] >= seaTile) {
      // Distances 0, 1, 2 and 3 give depths 0, 1, 1 and 2. Water without any shore keeps 255 and
      // gets 31, which just fits the five low bits.
      bytes[tile] |= Math.min(maxDepth, Math.ceil(distance[tile] / 2));
    }
  }
  return bytes;
}
