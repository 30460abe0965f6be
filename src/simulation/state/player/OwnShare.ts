/**
 * The items of a game-wide list that concern one player. The game replaces its list
 * with every change, so the share is picked anew only when it meets another list.
 */
export class OwnShare<T> {
  private source: readonly T[] = [];
  private share: readonly T[] = [];

  constructor(
    private readonly list: () => readonly T[],
    private readonly concerns: (item: T) => boolean,
  ) {}

  items(): readonly T[] {
    const source = this.list();
    if (source !== this.source) {
      this.source = source;
      this.share = source.filter(this.concerns);
    }
    return this.share;
  }
}
