/** When a match begins that was made for certain players: with all of them, or without the late. */
export class Appointment {
  readonly startsAt: number;

  constructor(
    patienceMs: number,
    private readonly expected: number,
  ) {
    this.startsAt = Date.now() + patienceMs;
  }

  isOver(players: number): boolean {
    return players >= this.expected || (players > 0 && Date.now() >= this.startsAt);
  }
}
