/*
 * Adds up the values of each team's living players and turns them into finished texts for the team
 * table. Players are first grouped by team, then the teams are sorted by total land, and the
 * remaining totals are computed last. Land shares come from the same function as in the
 * leaderboard.
 */
import { type Team, UnitType } from "../../../protocol/vocabulary";
import { formatNumber, formatTroops } from "../../../simulation/basics/formatNumber";
import { teamColorName } from "../../foundation/text/matchLabels";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import { landShare } from "./leaderboardRows";

export interface TeamStatsRow {
  readonly teamName: string;
  readonly isMyTeam: boolean;
  readonly totalScoreStr: string;
  readonly totalGold: string;
  readonly totalMaxTroops: string;
  readonly totalLaunchers: string;
  readonly totalSAMs: string;
  readonly totalWarShips: string;
  readonly totalCities: string;
}

/** The teams, sorted by their land. Only living players count. */
export function teamStatsRows(game: GameView): TeamStatsRow[] {
  // Dead players still create an entry for their team, so a team that has lost everyone stays in
  // the table with zeros. Players without a team are left out.
  const teams = new Map<Team, PlayerView[]>();
  for (const player of game.players()) {
    const team = player.team();
    if (team === null) continue;
    const living = teams.get(team) ?? [];
    if (player.isAlive()) living.push(player);
    teams.set(team, living);
  }
  // Undefined without a player and null without a team. Neither equals a key of the map, so no row
  // is marked as the player's own.
  const myTeam = game.myPlayer()?.team();
  return Array.from(teams, ([team, players]) => ({
    team,
    players,
    tiles: sum(players, (player) => player.numTilesOwned()),
  }))
    .sort((a, b) => b.tiles - a.tiles)
    .map(({ team, players, tiles }) => {
      // Adds up levels and not the number of units, so one city of level 3 counts as 3.
      const levels = (type: UnitType) =>
        formatNumber(sum(players, (player) => player.totalUnitLevels(type)));
      return {
        teamName: teamColorName(team),
        isMyTeam: team === myTeam,
        totalScoreStr: landShare(game, tiles),
        totalGold: formatNumber(players.reduce((gold, player) => gold + player.gold(), 0n)),
        totalMaxTroops: formatTroops(sum(players, (player) => game.config().maxTroops(player))),
        totalLaunchers: levels(UnitType.MissileSilo),
        totalSAMs: levels(UnitType.SAMLauncher),
        totalWarShips: levels(UnitType.Warship),
        totalCities: levels(UnitType.City),
      };
    });
}

/**
 * For plain numbers only. Gold is a bigint and can't be added to the 0 used here, so it has its
 * own `reduce` that starts with `0n`. An empty team gives 0.
 */
function sum(players: readonly PlayerView[], amount: (player: PlayerView) => number): number {
  return players.reduce((total, player) => total + amount(player), 0);
}
