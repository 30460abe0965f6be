/*
 * Shrinks terrain to half its width and height by choosing one tile for every block of 2 x 2.
 */
import { impassableTile, lakeTile, seaTile } from "./terrainColors";
import type { TerrainPicture } from "./terrainPicture";

/**
 * Both sides must be even, since they are halved without rounding.
 */
export function halveTerrain({ width, height, tiles }: TerrainPicture): TerrainPicture {
  const half = { width: width / 2, height: height / 2, tiles: new Uint8Array(tiles.length / 4) };
  for (let y = 0; y < half.height; y++) {
    for (let x = 0; x < half.width; x++) {
      const corner = 2 * (y * width + x);
      const block = [
        tiles[corner]!,
        tiles[corner + 1]!,
        tiles[corner + width]!,
        tiles[corner + width + 1]!,
      ];
      const land = block.filter((tile) => tile < seaTile);
      // Two land tiles suffice for land. Magnitudes 30 and 31 average 30.5, which rounds to 31, so
      // the cap keeps such a cell passable.
      half.tiles[y * half.width + x] =
        land.length < 2
          ? block.includes(seaTile)
            ? seaTile
            : lakeTile
          : land.filter((tile) => tile === impassableTile).length >= 2
            ? impassableTile
            : Math.min(30, Math.round(land.reduce((sum, tile) => sum + tile, 0) / land.length));
    }
  }
  return half;
}
