/** What a player did lately, oldest first. What is too old for every rule is forgotten. */
export class RecentDeeds<T> {
  private deeds: { tick: number; deed: T }[] = [];

  constructor(
    private readonly now: () => number,
    private readonly memory: number,
  ) {}

  add(deed: T): void {
    this.deeds = this.deeds.filter(({ tick }) => this.now() - tick < this.memory);
    this.deeds.push({ tick: this.now(), deed });
  }

  /** The deeds of fewer than so many ticks ago. */
  within(duration: number): T[] {
    const recent: T[] = [];
    for (const { tick, deed } of this.deeds) {
      if (this.now() - tick < duration) recent.push(deed);
    }
    return recent;
  }
}
