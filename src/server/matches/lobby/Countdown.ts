/** An overdue start time is set again after this time, since pages hide it after 15 s. */
const renewedAfterMs = 5000;

/** Decides when a public lobby starts its match: not before there are enough players. */
export class Countdown {
  constructor(
    private readonly lobbyMs: number,
    private readonly minPlayers: number,
    private readonly maxPlayers = Number.POSITIVE_INFINITY,
    public startsAt = Date.now() + lobbyMs,
  ) {}

  /**
   * Call this regularly: it postpones the start while players are missing. `mayReturn` tells whether a
   * player has left only a moment ago.
   */
  isOver(players: number, mayReturn: boolean): boolean {
    // A full lobby has nothing to wait for.
    if (players >= this.maxPlayers) return true;
    const now = Date.now();
    // Pages need a time of day, but the machine's clock can be set back.
    this.startsAt = Math.min(this.startsAt, now + this.lobbyMs);
    const remainingMs = this.startsAt - now;
    if (players >= this.minPlayers) return remainingMs <= 0;
    if (players === 0) {
      // Leaves the first player enough time for others to join. A stranger who joins and leaves again and
      // again must not change that for long.
      const minMs = mayReturn ? -renewedAfterMs : this.lobbyMs / 2;
      if (remainingMs < minMs) this.startsAt = now + this.lobbyMs;
    } else if (remainingMs < -renewedAfterMs) {
      // An overdue match starts as soon as there are enough players.
      this.startsAt = now;
    }
    return false;
  }
}
