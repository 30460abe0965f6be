const SETTLED_MS = 1000;

/** The place of each row with an attack, and since when it is there. Other rows can move it. */
export class RowPlaces {
  private rows = new Map<string, { place: string; since: number }>();

  /** The keys of all rows from top to bottom. Two rows share a line. */
  update(keys: readonly string[]): void {
    const now = performance.now();
    const lines = Math.ceil(keys.length / 2);
    const rows = keys.map((key, index) => {
      const linesBelow = lines - Math.floor(index / 2);
      // A single row can be as wide as the whole line.
      const place = keys.length === 1 ? "alone" : `${linesBelow} ${index % 2}`;
      const known = this.rows.get(key);
      return [key, known?.place === place ? known : { place, since: now }] as const;
    });
    this.rows = new Map(rows);
  }

  /** False for a second after a move, because the player may still aim at the row before. */
  isSettled(key: string): boolean {
    const row = this.rows.get(key);
    return row !== undefined && performance.now() - row.since >= SETTLED_MS;
  }
}
