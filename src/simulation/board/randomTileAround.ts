import type { SeededRandom } from "../basics/SeededRandom";
import type { Cell } from "./Cell";
import type { ReadonlyGameMap, TileRef } from "./GameMap";

/** A random tile in the square around a cell. Null if the chosen position is outside the map. */
export function randomTileAround(
  map: ReadonlyGameMap,
  random: SeededRandom,
  { x, y }: Cell,
  radius: number,
): TileRef | null {
  const column = random.nextInt(x - radius, x + radius);
  const row = random.nextInt(y - radius, y + radius);
  return map.isValidCoord(column, row) ? map.ref(column, row) : null;
}
