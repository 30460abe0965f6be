/** No hand gives more orders for long. Programs could, and slow clients would not keep up. */
const ordersPerSecond = 5;
/** A player who has given few orders can give so many at once. */
const maxSaved = 300;
/** The record of a match must stay short enough for the archive. */
const maxInMatch = 20_000;

/** How many orders a player can give. */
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
