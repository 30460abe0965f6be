import type { GameMap, TileRef } from "../../board/GameMap";

/**
 * The steps from a tile to its owner's border, at most `limit`. Searches around the tile for other
 * owners, because large countries have far more border tiles to compare.
 */
export function landDepth(map: GameMap, tile: TileRef, limit: number): number {
  const owner = map.ownerID(tile);
  const x = map.x(tile);
  const y = map.y(tile);
  const width = map.width();
  const height = map.height();
  for (let distance = 1; distance <= limit; distance++) {
    for (let dx = -distance; dx <= distance; dx++) {
      const column = x + dx;
      if (column < 0 || column >= width) continue;
      const dy = distance - Math.abs(dx);
      if (y >= dy && map.ownerID((y - dy) * width + column) !== owner) return distance - 1;
      if (y + dy < height && map.ownerID((y + dy) * width + column) !== owner) return distance - 1;
    }
  }
  return limit;
}
