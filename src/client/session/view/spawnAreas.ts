import type { SpawnArea, TileRef } from "../../../protocol/match/terrain";
import type { Team, TeamCountConfig } from "../../../protocol/vocabulary";
import type { TerrainMapData } from "../../../simulation/board/terrainMap";
import { teamNames } from "../../../simulation/state/teams";
import type { GameView } from "./GameView";

/** The teams by whose number and order a map lists its areas. */
export function spawnAreaTeamNames(rules: { playerTeams(): TeamCountConfig }): Team[] {
  const teams = rules.playerTeams();
  // How many duos there are depends on the players; the areas of two teams stand in for them.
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

/** Where the player at this screen has to begin, if the team has a part of the map to itself. */
export function ownSpawnArea(game: GameView): SpawnArea | undefined {
  return game.teamSpawnArea(game.myPlayer()?.team() ?? null);
}

/**
 * Whether there is room for the player at this screen, also in a place that the team may not
 * choose. A first choice can be corrected: one's own land is free.
 */
export function isFreeToSpawn(game: GameView, tile: TileRef): boolean {
  if (!game.inSpawnPhase() || game.config().isRandomSpawn() || !game.isLand(tile)) return false;
  return !game.hasOwner(tile) || game.ownerID(tile) === game.myPlayer()?.smallID();
}

/** Whether the player at this screen may choose the tile as a start. */
export function canSpawnAt(game: GameView, tile: TileRef): boolean {
  const area = ownSpawnArea(game);
  return isFreeToSpawn(game, tile) && (!area || isTileInArea(game, tile, area));
}

export function spawnPhaseSecondsLeft(game: GameView): number {
  return Math.max(0, Math.ceil((game.config().numSpawnPhaseTurns() - game.ticks()) / 10));
}
