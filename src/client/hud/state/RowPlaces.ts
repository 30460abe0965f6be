const SETTLED_MS = 1000;

/** The place of each row with an attack. Other rows can move it. */
export class RowPlaces {
  private places = new Map<string, string>();
  /** The rows that have just moved, with the timers that enable their buttons again. */
  private readonly justMoved = new Map<string, ReturnType<typeof setTimeout>>();

  constructor(private readonly onSettled: () => void) {}

  /** The keys of all rows from top to bottom. Two rows share a line. */
  update(keys: readonly string[]): void {
    const lines = Math.ceil(keys.length / 2);
    const places = keys.map((key, index) => {
      const linesBelow = lines - Math.floor(index / 2);
      // A single row can be as wide as the whole line.
      return [key, keys.length === 1 ? "alone" : `${linesBelow} ${index % 2}`] as const;
    });
    for (const [key, place] of places) if (this.places.get(key) !== place) this.move(key);
    this.places = new Map(places);
  }

  private move(key: string): void {
    clearTimeout(this.justMoved.get(key));
    const settle = () => {
      this.justMoved.delete(key);
      this.onSettled();
    };
    this.justMoved.set(key, setTimeout(settle, SETTLED_MS));
  }

  /** False for a second after a move, because the player may still aim at the row before. */
  isSettled(key: string): boolean {
    return !this.justMoved.has(key);
  }
}
