/** Starts a match for invited players: with all of them, or after a while without the missing. */
export class Appointment {
  readonly startsAt: number;

  constructor(
    maxWaitMs: number,
    private readonly invitedPlayers: number,
  ) {
    this.startsAt = Date.now() + maxWaitMs;
  }

  isOver(players: number): boolean {
    return players >= this.invitedPlayers || (players > 0 && Date.now() >= this.startsAt);
  }
}
