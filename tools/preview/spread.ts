/**
 * Sums up measurements by nearest rank, rounded to two decimals: `spread` sorts a copy, and no
 * values give zeros.
 */
export interface Spread {
  median: number;
  p95: number;
  max: number;
}

export function spread(values: readonly number[]): Spread {
  const sorted = [...values].sort((a, b) => a - b);
  const at = (share: number) =>
    Number((sorted[Math.ceil(share * sorted.length) - 1] ?? 0).toFixed(2));
  return { median: at(0.5), p95: at(0.95), max: at(1) };
}
