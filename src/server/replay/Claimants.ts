const minRestMs = 60_000;
const maxRestMs = 10 * 60_000;
const forgivenMs = 60 * 60_000;

interface Fault {
  count: number;
  restsUntil: number;
}

/**
 * Players who say that a match is won. Each of them can have it played again from its first turn
 * on, while others wait for their prizes: not so often whoever has been wrong, in any match.
 */
export class Claimants {
  private readonly waiting = new Set<string>();
  private readonly faults = new Map<string, Fault>();

  /** Where a match is played again on the word of these players. Undefined when it is not yet. */
  queueFor(players: readonly string[]): "verdicts" | "spare" | undefined {
    const now = Date.now();
    const heard = players.filter(
      (player) => !this.waiting.has(player) && now >= (this.faults.get(player)?.restsUntil ?? 0),
    );
    if (heard.length === 0) return undefined;
    return heard.every((player) => this.faults.has(player)) ? "spare" : "verdicts";
  }

  /** Meanwhile their word begins no other replay. */
  async judge(players: readonly string[], areRight: () => Promise<boolean>): Promise<void> {
    this.forgive();
    // Some may wait for the verdict on another match.
    const begun = players.filter((player) => !this.waiting.has(player));
    for (const player of begun) this.waiting.add(player);
    try {
      if (!(await areRight())) for (const player of players) this.blame(player);
    } finally {
      for (const player of begun) this.waiting.delete(player);
    }
  }

  private blame(player: string): void {
    const count = (this.faults.get(player)?.count ?? 0) + 1;
    const restMs = Math.min(maxRestMs, minRestMs * 2 ** (count - 1));
    this.faults.set(player, { count, restsUntil: Date.now() + restMs });
  }

  private forgive(): void {
    const restedUntil = Date.now() - forgivenMs;
    for (const [player, { restsUntil }] of this.faults) {
      if (restsUntil < restedUntil) this.faults.delete(player);
    }
  }
}
