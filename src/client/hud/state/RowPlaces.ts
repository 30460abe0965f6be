const SETTLED_MS = 1000;

/** Where the rows of fights stand, and since when. Those below and beside them come and go. */
export class RowPlaces {
  private rows = new Map<string, { place: string; since: number }>();

  /** The keys of the rows, two to a line, from the first to the one above the control panel. */
  update(keys: readonly string[]): void {
    const now = performance.now();
    const lines = Math.ceil(keys.length / 2);
    const rows = keys.map((key, index) => {
      const linesBelow = lines - Math.floor(index / 2);
      // One alone may take the whole line.
      const place = keys.length === 1 ? "alone" : `${linesBelow} ${index % 2}`;
      const known = this.rows.get(key);
      return [key, known?.place === place ? known : { place, since: now }] as const;
    });
    this.rows = new Map(rows);
  }

  /** A finger may still mean what was there before. */
  isSettled(key: string): boolean {
    const row = this.rows.get(key);
    return row !== undefined && performance.now() - row.since >= SETTLED_MS;
  }
}
