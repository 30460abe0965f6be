interface Waiting {
  playerId: string;
  rating: number;
  createdAt: number;
}

/** The accepted difference in rating grows with the waiting time. */
const firstDistance = 100;
const distancePerSecond = 15;

/** Players who have waited longest choose first, and get the opponent with the nearest rating. */
export function pairSearches<Search extends Waiting>(
  searches: readonly Search[],
  now: number,
): [Search, Search][] {
  const left = [...searches].sort((a, b) => a.createdAt - b.createdAt);
  const pairs: [Search, Search][] = [];
  while (left.length > 1) {
    const [first] = left.splice(0, 1);
    const reach = firstDistance + (distancePerSecond * (now - first.createdAt)) / 1000;
    const distances = left.map(({ playerId, rating }) =>
      // A player with two searches must not become their own opponent.
      playerId === first.playerId ? Number.POSITIVE_INFINITY : Math.abs(rating - first.rating),
    );
    const nearest = Math.min(...distances);
    if (nearest > reach) continue;
    const [second] = left.splice(distances.indexOf(nearest), 1);
    pairs.push([first, second]);
  }
  return pairs;
}
