import type { SeededRandom } from "../basics/SeededRandom";
import type { Cell } from "./Cell";
import type { ReadonlyGameMap, TileRef } from "./GameMap";

/** A tile of the square around a place, or null where the draw falls beside the map. */
export function randomTileAround(
  map: ReadonlyGameMap,
  random: SeededRandom,
  { x, y }: Cell,
  reach: number,
): TileRef | null {
  const column = random.nextInt(x - reach, x + reach);
  const row = random.nextInt(y - reach, y + reach);
  return map.isValidCoord(column, row) ? map.ref(column, row) : null;
}
