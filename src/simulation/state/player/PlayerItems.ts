/**
 * The items of a list that belong to one player. Only filtered again if the list is another array,
 * so every change must create a new one.
 */
export class PlayerItems<T> {
  private allItems: readonly T[] = [];
  private ownItems: readonly T[] = [];

  constructor(
    private readonly getAllItems: () => readonly T[],
    private readonly belongsToPlayer: (item: T) => boolean,
  ) {}

  items(): readonly T[] {
    const allItems = this.getAllItems();
    if (allItems !== this.allItems) {
      this.allItems = allItems;
      this.ownItems = allItems.filter(this.belongsToPlayer);
    }
    return this.ownItems;
  }
}
