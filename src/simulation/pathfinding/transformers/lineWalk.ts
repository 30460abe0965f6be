import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";

const IS_LAND = 1 << 7;
const MAGNITUDE_MASK = 31;

/**
 * Walks the straight line between two tiles in steps to the four sides, around either
 * corner of a diagonal. Answers whether every tile on the way is water that lies at least
 * `minMagnitude` off the coast.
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

    const goesAcross = 2 * error > -dy;
    const goesAlong = 2 * error < dx;
    if (goesAcross && goesAlong) {
      let corner = tile + stepX;
      if (!isOpen(map, corner, minMagnitude)) {
        corner = tile + stepY;
        if (!isOpen(map, corner, minMagnitude)) return false;
      }
      trace?.push(corner);
    }
    if (goesAcross) {
      tile += stepX;
      error -= dy;
    }
    if (goesAlong) {
      tile += stepY;
      error += dx;
    }
  }
}

export function isOpen(map: ReadonlyGameMap, tile: TileRef, minMagnitude: number): boolean {
  const terrain = map.terrainByte(tile);
  return (terrain & IS_LAND) === 0 && (terrain & MAGNITUDE_MASK) >= minMagnitude;
}
