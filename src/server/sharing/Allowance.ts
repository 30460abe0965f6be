/**
 * Limits how often something can be done in a second, or in another period. `Quota` has a separate limit
 * for each owner.
 */
export class Allowance {
  private period = 0;
  private spent = 0;

  constructor(
    private readonly max: number,
    private readonly periodMs = 1000,
  ) {}

  /** False when the allowance is used up. */
  spend(): boolean {
    const period = Math.floor(performance.now() / this.periodMs);
    if (period !== this.period) this.spent = 0;
    this.period = period;
    return ++this.spent <= this.max;
  }
}
