import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import { tileBoundingBox } from "../../board/geometry";

/** A rectangle of tiles. All four limits are inside it. */
export interface TileBox {
  minX: number;
  maxX: number;
  minY: number;
  maxY: number;
}

/** The smallest box around the tiles, plus a margin on all sides, but never outside the map. */
export function boxAround(
  map: ReadonlyGameMap,
  tiles: ArrayLike<TileRef>,
  margin: number,
): TileBox {
  const { min, max } = tileBoundingBox(map, tiles);
  return {
    minX: Math.max(0, min.x - margin),
    maxX: Math.min(map.width() - 1, max.x + margin),
    minY: Math.max(0, min.y - margin),
    maxY: Math.min(map.height() - 1, max.y + margin),
  };
}
