/** What one client can ask of the server in a second. */
export class Allowance {
  private second = 0;
  private spent = 0;

  constructor(private readonly perSecond: number) {}

  /** False when it is used up. */
  spend(work = 1): boolean {
    const second = Math.floor(performance.now() / 1000);
    if (second !== this.second) this.spent = 0;
    this.second = second;
    this.spent += work;
    return this.spent <= this.perSecond;
  }
}
