/**
 * Shortens an amount, such as 12345 to "12.3K". Rounds down, so that a player never sees more than
 * the real amount. `decimals` changes the number of decimal places, but adds none to "123K" or "5".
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

/** The page shows a tenth of the simulation's number of troops. */
export function formatTroops(troops: number | bigint): string {
  return formatNumber(Number(troops) / 10);
}
