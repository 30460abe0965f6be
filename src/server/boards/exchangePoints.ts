export const firstRating = 1000;

/** The points that a winner gains from an opponent with the same rating. */
const usualGain = 16;

interface Rated {
  playerId: string;
  rating: number;
  hasWon: boolean;
}

/**
 * The change of each player's rating. Every winner takes points from every loser, and more from
 * stronger ones. So a 1v1 match works like in chess, the losers of a large match lose little, and
 * the sum of all ratings stays the same.
 */
export function exchangePoints(players: readonly Rated[]): Map<string, number> {
  const changes = new Map(players.map(({ playerId }) => [playerId, 0]));
  const winners = players.filter(({ hasWon }) => hasWon);
  const losers = players.filter(({ hasWon }) => !hasWon);
  for (const winner of winners) {
    for (const loser of losers) {
      const surprise = 1 / (1 + 10 ** ((winner.rating - loser.rating) / 400));
      const points = (2 * usualGain * surprise) / Math.max(winners.length, losers.length);
      changes.set(winner.playerId, (changes.get(winner.playerId) ?? 0) + points);
      changes.set(loser.playerId, (changes.get(loser.playerId) ?? 0) - points);
    }
  }
  return changes;
}
