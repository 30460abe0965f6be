/*
 * Picks a patrol destination for a warship by drawing random tiles around its patrol tile until
 * one is ocean, fits the shoreline rule and lies in the warship's own water component.
 */
import type { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import { randomTileAround } from "../../board/randomTileAround";
import type { Game } from "../../model/Game";
import type { Unit } from "../../model/Unit";

const PASSES = 3;
const TRIES_PER_PASS = 500;

/** A random tile near the patrol tile that the warship can reach, or null. */
export function randomTile(
  game: Game,
  warship: Unit,
  random: SeededRandom,
  allowShoreline = false,
): TileRef | null {
  const patrolTile = warship.patrolTile();
  if (patrolTile === undefined) return null;
  const centre = game.cell(patrolTile);
  const component = game.getWaterComponent(warship.tile());
  let expand = game.config().warshipPatrolRange();
  for (let pass = 0; pass < PASSES; pass++) {
    const reach = Math.floor(expand / 2);
    for (let tries = 0; tries < TRIES_PER_PASS; ) {
      const tile = randomTileAround(game, random, centre, reach);
      if (tile === null) continue;
      tries++;
      if (!game.isOcean(tile) || (game.isShoreline(tile) && !allowShoreline)) continue;
      // If the warship's tile has no component, the first ocean tile that passes the shoreline
      // rule is taken.
      if (component === null || game.hasWaterComponent(tile, component)) return tile;
    }
    // A range of 100 gives a reach of 50, then 75 (half of 150), then 112 (half of 225, rounded
    // down).
    expand += Math.floor(expand / 2);
  }
  return null;
}
