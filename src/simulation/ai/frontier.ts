/*
 * Answers what lies next to a player's land: other players, unowned land with or without fallout,
 * and ocean shore. The survey gathers its answers into one result, while the coast functions scan
 * the border again on every call.
 */
import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

export interface Frontier {
  players: readonly Player[];
  hasFreeLand: boolean;
  /** Whether unowned land with fallout is next to the player's land. */
  hasFallout: boolean;
}

export function surveyFrontier(game: Game, player: Player): Frontier {
  const map = game.map();
  const players = player.neighbors().filter((neighbor) => neighbor.isPlayer());
  let hasFreeLand = false;
  let hasFallout = false;
  // One buffer serves all tiles. Only the first `n` entries belong to the current tile, and later
  // ones may be left from an earlier tile.
  const neighbors = new Uint32Array(4);
  for (const tile of player.frontierWith(game.terraNullius())) {
    const n = map.neighborsInto(tile, neighbors);
    for (let i = 0; i < n; i++) {
      if (map.hasOwner(neighbors[i]) || map.isWater(neighbors[i])) continue;
      if (map.hasFallout(neighbors[i])) hasFallout = true;
      else hasFreeLand = true;
    }
  }
  return { players, hasFreeLand, hasFallout };
}

/** The player's ocean shore tiles, where boats start and ports can be built. */
export function coastOf(game: Game, player: Player): TileRef[] {
  const coast: TileRef[] = [];
  for (const tile of player.borderTiles().toArray()) if (game.isOceanShore(tile)) coast.push(tile);
  return coast;
}

/**
 * Stops at the first shore tile, so it avoids building the list of `coastOf`.
 */
export function hasCoast(game: Game, player: Player): boolean {
  for (const tile of player.borderTiles().toArray()) if (game.isOceanShore(tile)) return true;
  return false;
}
