import type { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Unit } from "../../model/Unit";

const PASSES = 3;
const TRIES_PER_PASS = 500;

/** A random tile around the patrol tile that the warship can reach, or null. */
export function randomTile(
  game: Game,
  warship: Unit,
  random: SeededRandom,
  allowShoreline = false,
): TileRef | null {
  const centre = warship.patrolTile();
  if (centre === undefined) return null;
  const centreX = game.x(centre);
  const centreY = game.y(centre);
  const component = game.getWaterComponent(warship.tile());
  let expand = game.config().warshipPatrolRange();
  for (let pass = 0; pass < PASSES; pass++) {
    const reach = Math.floor(expand / 2);
    for (let tries = 0; tries < TRIES_PER_PASS; ) {
      const x = centreX + random.nextInt(-reach, reach);
      const y = centreY + random.nextInt(-reach, reach);
      if (!game.isValidCoord(x, y)) continue;
      tries++;
      const tile = game.ref(x, y);
      if (!game.isOcean(tile) || (game.isShoreline(tile) && !allowShoreline)) continue;
      if (component === null || game.hasWaterComponent(tile, component)) return tile;
    }
    expand += Math.floor(expand / 2);
  }
  return null;
}
