import type { SpawnArea, TileRef } from "../../../protocol/match/terrain";
import type { Team, TeamCountConfig } from "../../../protocol/vocabulary";
import type { TerrainMapData } from "../../../simulation/board/terrainMap";
import { teamNames } from "../../../simulation/state/teams";
import type { GameView } from "./GameView";

/** The teams in the order of their spawn areas. Their number selects one of the map's lists. */
export function spawnAreaTeamNames(rules: { playerTeams(): TeamCountConfig }): Team[] {
  const teams = rules.playerTeams();
  // The number of duos depends on the number of players, so they use the areas for two teams.
  return typeof teams === "number" && teams < 2 ? [] : teamNames(teams, 2);
}

export function teamSpawnAreaFor(
  rules: { playerTeams(): TeamCountConfig },
  { teamGameSpawnAreas }: Pick<TerrainMapData, "teamGameSpawnAreas">,
  team: Team | null,
): SpawnArea | undefined {
  if (team === null || !teamGameSpawnAreas) return undefined;
  const teams = spawnAreaTeamNames(rules);
  return teamGameSpawnAreas[String(teams.length)]?.[teams.indexOf(team)];
}

export function isTileInArea(
  game: GameView,
  tile: TileRef,
  { x, y, width, height }: SpawnArea,
): boolean {
  const column = game.x(tile) - x;
  const row = game.y(tile) - y;
  return column >= 0 && column < width && row >= 0 && row < height;
}

/** The area in which the local player has to spawn, if the team has one. */
export function ownSpawnArea(game: GameView): SpawnArea | undefined {
  return game.teamSpawnArea(game.myPlayer()?.team() ?? null);
}

/**
 * Whether the tile is free for the local player, even if it is outside the team's area. The
 * player's own land counts as free, so that the player can choose again.
 */
export function isFreeToSpawn(game: GameView, tile: TileRef): boolean {
  if (!game.inSpawnPhase() || game.config().isRandomSpawn() || !game.isLand(tile)) return false;
  return !game.hasOwner(tile) || game.ownerID(tile) === game.myPlayer()?.smallID();
}

/** Whether the local player may spawn on the tile. */
export function canSpawnAt(game: GameView, tile: TileRef): boolean {
  const area = ownSpawnArea(game);
  return isFreeToSpawn(game, tile) && (!area || isTileInArea(game, tile, area));
}

export function spawnPhaseSecondsLeft(game: GameView): number {
  return Math.max(0, Math.ceil((game.config().numSpawnPhaseTurns() - game.ticks()) / 10));
}
