import { limitsOf } from "./limitsOf";

/** Clients are told to try again later. */
export class QuotaUsedUp extends Error {}

/**
 * How many guests of an IP address can get their first coins in a minute, and how many can begin the
 * tutorial. A whole school may do so at once. Each guest adds rows that are never deleted, so without a
 * limit, one person who pretends to be thousands of guests could fill the database.
 */
export const maxNewPlayers = 120;

/** Limits how often each owner, such as an account or an IP address, can do something in a minute. */
export class Quota {
  private minute = 0;
  private readonly spent = new Map<string, number>();

  constructor(private readonly max: number) {}

  /** Throws `QuotaUsedUp`. */
  spend(owner: string): void {
    const minute = Math.floor(performance.now() / 60_000);
    if (minute !== this.minute) this.spent.clear();
    this.minute = minute;
    const counts = limitsOf(owner, this.max).map((limit) => ({
      ...limit,
      spent: this.spent.get(limit.owner) ?? 0,
    }));
    if (counts.some(({ spent, max }) => spent >= max)) {
      throw new QuotaUsedUp();
    }
    for (const { owner, spent } of counts) this.spent.set(owner, spent + 1);
  }
}
