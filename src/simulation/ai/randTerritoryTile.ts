/*
 * Draws random points in the box around a player's land and keeps those the player owns. The box
 * is computed once from the border tiles, which already reach as far as the land does, and is
 * reused for each draw.
 */
import type { SeededRandom } from "../basics/SeededRandom";
import type { TileRef } from "../board/GameMap";
import { type BoundingBox, tileBoundingBox } from "../board/geometry";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

const MAX_TRIES = 100;
const MAX_TILES_FOR_LIST = 100;

/** Up to `n` random tiles of a player's land. A tile can be in the list more than once. */
export function randTerritoryTileArray(
  random: SeededRandom,
  game: Game,
  player: Player,
  n: number,
): TileRef[] {
  const box = tileBoundingBox(game, player.borderTiles().toArray());
  const tiles: TileRef[] = [];
  for (let i = 0; i < n; i++) {
    const tile = randTerritoryTile(random, game, player, box);
    if (tile !== null) tiles.push(tile);
  }
  return tiles;
}

function randTerritoryTile(
  random: SeededRandom,
  game: Game,
  player: Player,
  { min, max }: BoundingBox,
): TileRef | null {
  for (let i = 0; i < MAX_TRIES; i++) {
    const x = random.nextInt(min.x, max.x);
    const y = random.nextInt(min.y, max.y);
    if (!game.isValidCoord(x, y)) continue;
    const tile = game.ref(x, y);
    if (game.ownerID(tile) === player.smallID()) return tile;
  }
  // After 100 misses a small territory is drawn from directly. A larger one gives null, so the
  // list can be shorter than `n`.
  const owned = player.numTilesOwned();
  return owned > 0 && owned <= MAX_TILES_FOR_LIST ? random.randFromSet(player.tiles()) : null;
}
