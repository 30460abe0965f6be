export const firstRating = 1000;

/** What a winner takes from equals. */
const usualGain = 16;

interface Rated {
  playerId: string;
  rating: number;
  hasWon: boolean;
}

/**
 * What a match does to the ratings. Every winner takes something from every loser, and more
 * from the better ones. So a match of two is what chess players know, the last of sixty loses
 * little, and all points together stay the same.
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
