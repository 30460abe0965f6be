import { UnitType } from "../../protocol/vocabulary";
import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { Unit } from "../model/Unit";

/** The player's SAM launchers that reach a tile. */
export function coveringSams(game: Game, player: Player, tile: TileRef): Unit[] {
  return player.units(UnitType.SAMLauncher).filter((sam) => {
    const range = game.config().samRange(sam.level());
    return game.euclideanDistSquared(sam.tile(), tile) <= range * range;
  });
}

/** The levels of all of them together. */
export function samCover(game: Game, player: Player, tile: TileRef): number {
  return coveringSams(game, player, tile).reduce((levels, sam) => levels + sam.level(), 0);
}
