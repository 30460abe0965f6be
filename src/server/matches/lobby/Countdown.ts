/** A start that has passed is shown to players for 15 s. */
const renewedAfterMs = 5000;

/** When a public lobby starts its match: not before it has enough players. */
export class Countdown {
  constructor(
    private readonly lobbyMs: number,
    private readonly minPlayers: number,
    private readonly maxPlayers = Number.POSITIVE_INFINITY,
    public startsAt = Date.now() + lobbyMs,
  ) {}

  /** To be asked again and again: it waits with those who are there. */
  isOver(players: number): boolean {
    // Who would come now has to find another lobby.
    if (players >= this.maxPlayers) return true;
    const now = Date.now();
    const left = this.startsAt - now;
    if (players >= this.minPlayers) return left <= 0;
    // Whoever comes first is to have some time for others to follow.
    if (players === 0 && left < this.lobbyMs / 2) this.startsAt = now + this.lobbyMs;
    // Whoever has waited long enough starts with the next who comes.
    if (players > 0 && left < -renewedAfterMs) this.startsAt = now;
    return false;
  }
}
