const minIgnoredMs = 60_000;
const maxIgnoredMs = 10 * 60_000;
const forgottenMs = 60 * 60_000;

interface FalseReports {
  count: number;
  ignoredUntil: number;
}

/**
 * Players who report a victory. A report can cause a replay of the whole match, while other players
 * wait for their prizes. So the reports of a player who was wrong are ignored for a while.
 */
export class Claimants {
  private readonly waiting = new Set<string>();
  private readonly falseReports = new Map<string, FalseReports>();

  /** The queue for a replay that these players cause. Undefined while all of them are ignored. */
  queueFor(players: readonly string[]): "verdicts" | "lowPriority" | undefined {
    const now = performance.now();
    const accepted = players.filter(
      (player) =>
        !this.waiting.has(player) && now >= (this.falseReports.get(player)?.ignoredUntil ?? 0),
    );
    if (accepted.length === 0) return undefined;
    return accepted.every((player) => this.falseReports.has(player)) ? "lowPriority" : "verdicts";
  }

  /** While `areRight` runs, reports of these players cause no other replay. */
  async judge(players: readonly string[], areRight: () => Promise<boolean>): Promise<void> {
    this.forgetOld();
    // Some of the players may already wait for the replay of another match.
    const added = players.filter((player) => !this.waiting.has(player));
    for (const player of added) this.waiting.add(player);
    try {
      if (!(await areRight())) for (const player of players) this.blame(player);
    } finally {
      for (const player of added) this.waiting.delete(player);
    }
  }

  private blame(player: string): void {
    const count = (this.falseReports.get(player)?.count ?? 0) + 1;
    const ignoredMs = Math.min(maxIgnoredMs, minIgnoredMs * 2 ** (count - 1));
    this.falseReports.set(player, { count, ignoredUntil: performance.now() + ignoredMs });
  }

  private forgetOld(): void {
    const oldest = performance.now() - forgottenMs;
    for (const [player, { ignoredUntil }] of this.falseReports) {
      if (ignoredUntil < oldest) this.falseReports.delete(player);
    }
  }
}
