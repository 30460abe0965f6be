/**
 * An amount in a few characters. Rounds down, so that nobody sees more than there is.
 * `decimals` replaces the usual number of them where there are any.
 */
export function formatNumber(amount: number | bigint, decimals?: number): string {
  const value = Math.max(0, Number(amount));
  if (value >= 10_000_000) return `${(Math.floor(value / 100_000) / 10).toFixed(decimals ?? 1)}M`;
  if (value >= 1_000_000) return `${(Math.floor(value / 10_000) / 100).toFixed(decimals ?? 2)}M`;
  if (value >= 100_000) return `${Math.floor(value / 1000)}K`;
  if (value >= 10_000) return `${(Math.floor(value / 100) / 10).toFixed(decimals ?? 1)}K`;
  if (value >= 1000) return `${(Math.floor(value / 10) / 100).toFixed(decimals ?? 2)}K`;
  return Math.floor(value).toString();
}

/** Players see a tenth of the troops that the simulation counts. */
export function formatTroops(troops: number | bigint): string {
  return formatNumber(Number(troops) / 10);
}
