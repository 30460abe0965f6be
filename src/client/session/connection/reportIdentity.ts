/*
 * Makes the identifiers of a match report: a digest that depends only on the outcome, and an id
 * that is new at each call.
 */
import type { AllPlayersStats } from "../../../protocol/match/playerStats";
import type { Winner } from "../../../protocol/match/winner";
import { fnv1a } from "../../../protocol/textHash";
import { randomUuid } from "../../foundation/platform/randomUuid";

/** All clients compute the same digest for the same outcome. */
export function computeOutcomeDigest(
  winner: Winner | null | undefined,
  allPlayersStats: AllPlayersStats,
  gameEndTick: number | null | undefined,
): string {
  // Clients may have inserted the players in different orders, and JSON.stringify keeps insertion
  // order.
  const stats = Object.keys(allPlayersStats)
    .sort()
    .map((clientId) => {
      // JSON.stringify drops undefined fields, so null makes a missing value and a null one hash
      // alike.
      const { finalTiles = null, playerType = null } = allPlayersStats[clientId];
      return { clientId, finalTiles, playerType };
    });
  const outcome = { winner: winner ?? null, gameEndTick: gameEndTick ?? null, stats };
  return `outcome-${fnv1a(JSON.stringify(outcome)).toString(16)}`;
}

export function newReportId(gameID: string): string {
  return `${gameID}:${randomUuid()}`;
}
