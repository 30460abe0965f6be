const keptMs = 30_000;

interface Count {
  points: number;
  players: number;
}

/**
 * How many players of an event have how many points, the most points first. Every home screen asks
 * where its player stands, so this is counted once for all of them, and kept for a while.
 */
export class PointCounts {
  private readonly kept = new Map<string, { countedAt: number; counts: Promise<Count[]> }>();

  constructor(private readonly count: (eventId: string) => Promise<Count[]>) {}

  /** How many have more, and what the next of them has. */
  async above(eventId: string, points: number): Promise<{ players: number; next?: number }> {
    const more = (await this.of(eventId)).filter((count) => count.points > points);
    const players = more.reduce((sum, count) => sum + count.players, 0);
    return { players, next: more.at(-1)?.points };
  }

  private of(eventId: string): Promise<Count[]> {
    const now = Date.now();
    const kept = this.kept.get(eventId);
    if (kept && now - kept.countedAt < keptMs) return kept.counts;
    const counts = this.count(eventId);
    this.kept.set(eventId, { countedAt: now, counts });
    counts.catch(() => this.kept.delete(eventId));
    return counts;
  }
}
