import type { TileRef } from "../../board/GameMap";
import type { ReadonlyGameMap } from "../../board/ReadonlyGameMap";

/** A rectangle of tiles, borders included. */
export interface TileBox {
  minX: number;
  maxX: number;
  minY: number;
  maxY: number;
}

/** The box around some tiles, widened by the margin as far as the map goes. */
export function boxAround(
  map: ReadonlyGameMap,
  tiles: readonly TileRef[],
  margin: number,
): TileBox {
  const box = { minX: map.width(), maxX: -1, minY: map.height(), maxY: -1 };
  for (const tile of tiles) {
    const x = map.x(tile);
    const y = map.y(tile);
    box.minX = Math.min(box.minX, x);
    box.maxX = Math.max(box.maxX, x);
    box.minY = Math.min(box.minY, y);
    box.maxY = Math.max(box.maxY, y);
  }
  return {
    minX: Math.max(0, box.minX - margin),
    maxX: Math.min(map.width() - 1, box.maxX + margin),
    minY: Math.max(0, box.minY - margin),
    maxY: Math.min(map.height() - 1, box.maxY + margin),
  };
}
