const cacheMs = 30_000;

interface Count {
  points: number;
  players: number;
}

/**
 * The number of an event's players with each number of points, the most points first. Every home
 * screen shows its player's rank, so the counts are cached.
 */
export class PointCounts {
  private readonly cache = new Map<string, { countedAt: number; counts: Promise<Count[]> }>();

  constructor(private readonly count: (eventId: string) => Promise<Count[]>) {}

  /** The number of players with more points, and the lowest points among them. */
  async above(eventId: string, points: number): Promise<{ players: number; next?: number }> {
    const more = (await this.of(eventId)).filter((count) => count.points > points);
    const players = more.reduce((sum, count) => sum + count.players, 0);
    return { players, next: more.at(-1)?.points };
  }

  private of(eventId: string): Promise<Count[]> {
    const now = Date.now();
    const kept = this.cache.get(eventId);
    if (kept && now - kept.countedAt < cacheMs) return kept.counts;
    const counts = this.count(eventId);
    this.cache.set(eventId, { countedAt: now, counts });
    counts.catch(() => this.cache.delete(eventId));
    return counts;
  }
}
