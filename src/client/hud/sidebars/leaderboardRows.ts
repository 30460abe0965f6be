/*
 * Turns the players of a match into ranked rows with finished texts for the leaderboard. Dead
 * players are dropped first, then the rest is sorted and numbered, and only after that is the list
 * cut to the top five. `landShare` is also used for the rows of the teams, so both tables measure
 * land in the same way.
 */
import { formatNumber, formatTroops } from "../../../simulation/basics/formatNumber";
import { formatPercent } from "../../foundation/text/numberTexts";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";

const TOP_PLAYERS = 5;

export type SortKey = "tiles" | "gold" | "maxtroops";

export interface Ranking {
  readonly key: SortKey;
  readonly order: "asc" | "desc";
  readonly showTopFive: boolean;
}

export interface LeaderboardRow {
  readonly name: string;
  readonly position: number;
  readonly score: string;
  readonly gold: string;
  readonly maxTroops: string;
  readonly isOnSameTeam: boolean;
  readonly player: PlayerView;
}

/** The living players in the order of the ranking. This page's player is always included. */
export function leaderboardRows(
  game: GameView,
  { key, order, showTopFive }: Ranking,
): LeaderboardRow[] {
  // Multiplying by -1 reverses the comparison but not ties: the sort is stable, so equal players
  // keep the order of `players()` in both directions.
  const sign = order === "asc" ? 1 : -1;
  const ranked = game
    .players()
    .filter((player) => player.isAlive())
    .map((player) => ({ player, value: rankedBy(game, player, key) }))
    .sort((a, b) => sign * (a.value - b.value))
    .map(({ player }, index) => ({ player, position: index + 1 }));

  // `slice` makes a copy, so replacing its last entry below leaves `ranked` intact.
  const shown = showTopFive ? ranked.slice(0, TOP_PLAYERS) : ranked;
  const me = game.myPlayer();
  const mine = ranked.find(({ player }) => player === me);
  // A player in place 9 replaces the fifth row and keeps position 9. In the full list, `mine` is
  // already included. A dead or missing player isn't found, and the top five stay as they are.
  if (mine && !shown.includes(mine)) shown[shown.length - 1] = mine;

  return shown.map(({ player, position }) => ({
    name: player.displayName(),
    position,
    score: landShare(game, player.numTilesOwned()),
    gold: formatNumber(player.gold()),
    maxTroops: formatTroops(game.config().maxTroops(player)),
    isOnSameTeam: me !== null && (player === me || player.isOnSameTeam(me)),
    player,
  }));
}

/**
 * Gold is a bigint and is converted, because the sort subtracts plain numbers.
 */
function rankedBy(game: GameView, player: PlayerView, key: SortKey): number {
  if (key === "tiles") return player.numTilesOwned();
  return key === "gold" ? Number(player.gold()) : game.config().maxTroops(player);
}

/** The percentage of all land without fallout. */
export function landShare(game: GameView, tiles: number): string {
  // Tiles with fallout don't count as land to be owned. If none remain, the share is 0 instead of
  // a division by zero.
  const land = game.numLandTiles() - game.numTilesWithFallout();
  return formatPercent(land > 0 ? tiles / land : 0);
}
