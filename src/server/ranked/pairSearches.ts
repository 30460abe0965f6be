interface Waiting {
  playerId: string;
  rating: number;
  createdAt: number;
}

/** An equal opponent is worth a wait, but not every wait. */
const firstDistance = 100;
const distancePerSecond = 15;

/** Who plays whom: whoever has waited longest chooses first, and takes the nearest. */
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
      // Two pages that search in the same moment both stay in the queue.
      playerId === first.playerId ? Number.POSITIVE_INFINITY : Math.abs(rating - first.rating),
    );
    const nearest = Math.min(...distances);
    if (nearest > reach) continue;
    const [second] = left.splice(distances.indexOf(nearest), 1);
    pairs.push([first, second]);
  }
  return pairs;
}
