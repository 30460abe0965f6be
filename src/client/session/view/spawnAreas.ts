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

/** Whether the player at this screen may choose the tile as a start. */
export function canSpawnAt(game: GameView, tile: TileRef): boolean {
  if (!game.inSpawnPhase() || game.config().isRandomSpawn()) return false;
  if (!game.isLand(tile) || game.hasOwner(tile)) return false;
  const area = game.teamSpawnArea(game.myPlayer()?.team() ?? null);
  return !area || isTileInArea(game, tile, area);
}

export function spawnPhaseSecondsLeft(game: GameView): number {
  return Math.max(0, Math.ceil((game.config().numSpawnPhaseTurns() - game.ticks()) / 10));
}
