import type { TileRef } from "../../board/GameMap";
import type { TileSet } from "../../board/TileSet";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TerraNullius } from "../../model/TerraNullius";

/** The maximum distance of an attack over unowned land, in tiles. */
const MAX_MARCH_DISTANCE = 200;

export function shareBorder(game: Game, player: Player, other: Player | TerraNullius): boolean {
  // Both players' borders give the same answer, so the shorter one is searched.
  if (other.isPlayer() && other.borderTiles().size < player.borderTiles().size) {
    return touches(game, other.borderTiles(), player.smallID());
  }
  return touches(game, player.borderTiles(), other.smallID());
}

function touches(game: Game, border: TileSet, ownerID: number): boolean {
  const map = game.map();
  for (const tile of border.toArray())
    if (map.countNeighborsOwnedBy(tile, ownerID) > 0) return true;
  return false;
}

/** Whether unowned land connects the player's land with an unowned tile. */
export function canMarchTo(game: Game, player: Player, tile: TileRef): boolean {
  let isConnected = false;
  // The filter also gets the neighbours of the unowned land. Once it finds the player's land, it
  // rejects every tile, which ends the search.
  game.bfs(tile, (map, next) => {
    if (map.ownerID(next) === player.smallID()) isConnected = true;
    return (
      !isConnected &&
      map.isLand(next) &&
      !map.hasOwner(next) &&
      map.manhattanDist(tile, next) <= MAX_MARCH_DISTANCE
    );
  });
  return isConnected;
}
