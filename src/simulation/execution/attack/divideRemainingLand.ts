import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/** An attacked player with fewer tiles than this is beaten. */
export const MIN_TILES_TO_SURVIVE = 100;

const MAX_PASSES = 10;

/** Gives the land of a beaten player to the conqueror and the other neighbours. */
export function divideRemainingLand(game: Game, conqueror: Player, beaten: Player): void {
  game.conquerPlayer(conqueror, beaten);
  for (let pass = 0; pass < MAX_PASSES; pass++) {
    const before = beaten.numTilesOwned();
    for (const tile of beaten.tiles()) newOwnerOf(game, tile, conqueror, beaten)?.conquer(tile);
    if (beaten.numTilesOwned() === before) return;
  }
}

function newOwnerOf(
  game: Game,
  tile: TileRef,
  conqueror: Player,
  beaten: Player,
): Player | undefined {
  const neighbors = game.neighbors(tile).map((neighbor) => game.owner(neighbor));
  if (neighbors.includes(conqueror)) return conqueror;
  for (const owner of neighbors) {
    if (owner.isPlayer() && owner !== beaten && !owner.isFriendly(beaten)) return owner;
  }
  return undefined;
}
