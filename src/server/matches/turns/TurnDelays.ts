const keptMs = 60_000;

/** How late the turns of the last minute were. */
export class TurnDelays {
  /** Each delay is longer than all later ones, so the first is the longest. */
  private readonly longest: { at: number; ms: number }[] = [];

  add(at: number, ms: number): void {
    while (this.longest.length > 0 && this.longest[this.longest.length - 1].ms <= ms) {
      this.longest.pop();
    }
    this.longest.push({ at, ms });
    this.forgetOld(at);
  }

  /** 0 when no turn was late. */
  max(now = performance.now()): number {
    this.forgetOld(now);
    return Math.max(0, this.longest[0]?.ms ?? 0);
  }

  private forgetOld(now: number): void {
    while (this.longest.length > 0 && this.longest[0].at < now - keptMs) this.longest.shift();
  }
}
