import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

/** What lies next to a player's land. */
export interface Frontier {
  players: readonly Player[];
  hasFreeLand: boolean;
  /** Free land that is still hot from a bomb. */
  hasFallout: boolean;
}

export function surveyFrontier(game: Game, player: Player): Frontier {
  const map = game.map();
  const players = player.neighbors().filter((neighbor) => neighbor.isPlayer());
  let hasFreeLand = false;
  let hasFallout = false;
  const around = new Uint32Array(4);
  for (const tile of player.frontierWith(game.terraNullius())) {
    const n = map.neighborsInto(tile, around);
    for (let i = 0; i < n; i++) {
      if (map.hasOwner(around[i]) || map.isWater(around[i])) continue;
      if (map.hasFallout(around[i])) hasFallout = true;
      else hasFreeLand = true;
    }
  }
  return { players, hasFreeLand, hasFallout };
}

/** The player's tiles at the ocean, from which boats leave and where ports can stand. */
export function coastOf(game: Game, player: Player): TileRef[] {
  const coast: TileRef[] = [];
  for (const tile of player.borderTiles().toArray()) if (game.isOceanShore(tile)) coast.push(tile);
  return coast;
}

export function hasCoast(game: Game, player: Player): boolean {
  for (const tile of player.borderTiles().toArray()) if (game.isOceanShore(tile)) return true;
  return false;
}
