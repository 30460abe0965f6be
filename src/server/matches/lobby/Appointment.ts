/** Starts a match for invited players: with all of them, or after a while without the missing. */
export class Appointment {
  readonly startsAt: number;
  private readonly openedAt = performance.now();

  constructor(
    private readonly maxWaitMs: number,
    private readonly invitedPlayers: number,
  ) {
    this.startsAt = Date.now() + maxWaitMs;
  }

  isOver(players: number): boolean {
    return players >= this.invitedPlayers || (players > 0 && this.isMissed(players));
  }

  /** Whether players have not joined in time. */
  isMissed(players: number): boolean {
    const waitedMs = performance.now() - this.openedAt;
    return players < this.invitedPlayers && waitedMs >= this.maxWaitMs;
  }
}
