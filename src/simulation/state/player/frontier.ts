import type { TileRef } from "../../board/GameMap";
import type { TileSet } from "../../board/TileSet";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TerraNullius } from "../../model/TerraNullius";

/** How far a march over unowned land may go. */
const MARCH = 200;

export function shareBorder(game: Game, player: Player, other: Player | TerraNullius): boolean {
  // Two players have the border in common, so the shorter of their frontiers tells as much.
  if (other.isPlayer() && other.borderTiles().size < player.borderTiles().size) {
    return touches(game, other.borderTiles(), player.smallID());
  }
  return touches(game, player.borderTiles(), other.smallID());
}

function touches(game: Game, border: TileSet, ownerID: number): boolean {
  const map = game.map();
  for (const tile of border.toArray()) if (map.countBeside(tile, ownerID) > 0) return true;
  return false;
}

/** Whether unowned land connects the player with an unowned tile. */
export function canMarchTo(game: Game, player: Player, tile: TileRef): boolean {
  let arrived = false;
  // The search tests every neighbour of the land that it walks. Once one of them
  // is the player's, nothing passes any more and the search runs dry.
  game.bfs(tile, (map, next) => {
    if (map.ownerID(next) === player.smallID()) arrived = true;
    return (
      !arrived && map.isLand(next) && !map.hasOwner(next) && map.manhattanDist(tile, next) <= MARCH
    );
  });
  return arrived;
}
