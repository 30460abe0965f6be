/** The lines of a table for a terminal. Texts are aligned left, numbers right. */
export function table(rows: readonly string[][], textColumns: readonly number[]): string[] {
  // Needs at least one row, and the first row sets the number of columns for all others.
  const widths = rows[0].map((_, column) => Math.max(...rows.map((row) => row[column].length)));
  return rows.map((row) =>
    row
      .map((cell, column) =>
        textColumns.includes(column) ? cell.padEnd(widths[column]) : cell.padStart(widths[column]),
      )
      .join("  "),
  );
}

export function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0);
}

/** Rounds to hundredths. */
export function round(value: number): number {
  return Math.round(value * 100) / 100;
}

/**
 * Expects at least one value, since an empty list gives NaN throughout.
 */
export function distribution(values: readonly number[]) {
  const sorted = [...values].sort((a, b) => a - b);
  // Picks an existing value without interpolating: of 10 values, the median is at index floor(0.5
  // * 9) = 4, the fifth smallest.
  const at = (share: number) => round(sorted[Math.floor(share * (sorted.length - 1))]);
  return {
    mean: round(sum(values) / values.length),
    median: at(0.5),
    p99: at(0.99),
    p999: at(0.999),
    max: at(1),
  };
}
