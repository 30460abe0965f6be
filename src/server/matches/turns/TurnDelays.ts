const keptMs = 60_000;

/** How late the turns of the last minute were. */
export class TurnDelays {
  /** Each is greater than all that came after it, so the first is the greatest. */
  private readonly greatest: { at: number; ms: number }[] = [];

  add(at: number, ms: number): void {
    while (this.greatest.length > 0 && this.greatest[this.greatest.length - 1].ms <= ms) {
      this.greatest.pop();
    }
    this.greatest.push({ at, ms });
    this.forgetOld(at);
  }

  /** 0 when there were no turns, or all came in time. */
  max(now = performance.now()): number {
    this.forgetOld(now);
    return Math.max(0, this.greatest[0]?.ms ?? 0);
  }

  private forgetOld(now: number): void {
    while (this.greatest.length > 0 && this.greatest[0].at < now - keptMs) this.greatest.shift();
  }
}
