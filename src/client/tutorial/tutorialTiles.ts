import type { TileRef } from "../../protocol/match/terrain";
import type { GameView } from "../session/view/GameView";
import type { PlayerView } from "../session/view/PlayerView";

/** Free land in the south-west, where the learner has room. */
export function findTutorialSpawnTile(game: GameView): TileRef | null {
  const [left, right] = [Math.floor(game.width() * 0.2), Math.floor(game.width() * 0.55)];
  for (let y = Math.floor(game.height() * 0.45); y < game.height(); y++) {
    for (let x = left; x < right; x++) {
      const tile = game.ref(x, y);
      if (game.isLand(tile) && !game.hasOwner(tile)) return tile;
    }
  }
  return null;
}

/** Where there is no coast, any tile must do. */
export function findPlayerTile(
  game: GameView,
  player: PlayerView,
  coastal: boolean,
): TileRef | null {
  const owner = player.smallID();
  const tiles = game.width() * game.height();
  let found: TileRef | null = null;
  for (let tile = 0; tile < tiles; tile++) {
    if (game.ownerID(tile) !== owner) continue;
    found = tile;
    if (!coastal || isCoastalTile(game, tile)) break;
  }
  return found;
}

export function isCoastalTile(game: GameView, tile: TileRef): boolean {
  return game.neighbors(tile).some((neighbor) => !game.isLand(neighbor));
}
