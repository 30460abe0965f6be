/** The last actions of a player, oldest first. Actions older than `maxAge` ticks are removed. */
export class RecentActions<T> {
  private actions: { tick: number; action: T }[] = [];

  constructor(
    private readonly now: () => number,
    private readonly maxAge: number,
  ) {}

  add(action: T): void {
    this.actions = this.actions.filter(({ tick }) => this.now() - tick < this.maxAge);
    this.actions.push({ tick: this.now(), action });
  }

  /** The actions of the last `duration` ticks. */
  within(duration: number): T[] {
    const recent: T[] = [];
    for (const { tick, action } of this.actions) {
      if (this.now() - tick < duration) recent.push(action);
    }
    return recent;
  }
}
