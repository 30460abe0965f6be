import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";

const IS_LAND = 1 << 7;
const MAGNITUDE_MASK = 31;

/**
 * Follows the straight line between two tiles, and replaces each diagonal step by two steps. Adds
 * the tiles to `trace`. Returns whether all of them are water with at least `minMagnitude`.
 */
export function walkLine(
  map: ReadonlyGameMap,
  from: TileRef,
  to: TileRef,
  minMagnitude: number,
  trace?: TileRef[],
): boolean {
  const width = map.width();
  const dx = Math.abs(map.x(to) - map.x(from));
  const dy = Math.abs(map.y(to) - map.y(from));
  const stepX = map.x(from) < map.x(to) ? 1 : -1;
  const stepY = map.y(from) < map.y(to) ? width : -width;
  let error = dx - dy;
  let tile = from;

  while (true) {
    if (!isOpen(map, tile, minMagnitude)) return false;
    trace?.push(tile);
    if (tile === to) return true;

    const movesX = 2 * error > -dy;
    const movesY = 2 * error < dx;
    if (movesX && movesY) {
      let corner = tile + stepX;
      if (!isOpen(map, corner, minMagnitude)) {
        corner = tile + stepY;
        if (!isOpen(map, corner, minMagnitude)) return false;
      }
      trace?.push(corner);
    }
    if (movesX) {
      tile += stepX;
      error -= dy;
    }
    if (movesY) {
      tile += stepY;
      error += dx;
    }
  }
}

export function isOpen(map: ReadonlyGameMap, tile: TileRef, minMagnitude: number): boolean {
  const terrain = map.terrainByte(tile);
  return (terrain & IS_LAND) === 0 && (terrain & MAGNITUDE_MASK) >= minMagnitude;
}
