/** The same for all payment providers. The phone shops use these ids, too. */
export const coinPacks = [
  { id: "coins_500", amountRial: 250_000, coins: 500 },
  { id: "coins_1500", amountRial: 690_000, coins: 1_500 },
  { id: "coins_5000", amountRial: 1_990_000, coins: 5_000 },
  { id: "coins_15000", amountRial: 4_990_000, coins: 15_000 },
  { id: "coins_100000", amountRial: 24_900_000, coins: 100_000 },
  { id: "coins_1000000", amountRial: 149_000_000, coins: 1_000_000 },
] as const;

export type CoinPack = (typeof coinPacks)[number];

export function findCoinPack(id: string): CoinPack | undefined {
  return coinPacks.find((pack) => pack.id === id);
}
