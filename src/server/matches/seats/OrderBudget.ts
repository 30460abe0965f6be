/** More than people give in the long run, and not too many for slow clients. */
const ordersPerSecond = 5;
/** A player who has given few orders for a while can give this many at once. */
const maxSaved = 300;
/** Keeps the record short enough for the archive. */
const maxInMatch = 20_000;

export class OrderBudget {
  private saved = maxSaved;
  private given = 0;
  private countedAt = performance.now();

  /** False when the player has to wait. */
  spend(): boolean {
    const now = performance.now();
    const earned = ((now - this.countedAt) / 1000) * ordersPerSecond;
    this.saved = Math.min(maxSaved, this.saved + earned);
    this.countedAt = now;
    if (this.saved < 1 || this.given >= maxInMatch) return false;
    this.saved--;
    this.given++;
    return true;
  }
}
