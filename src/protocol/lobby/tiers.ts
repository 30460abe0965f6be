/** In the order in which the page shows them. Each tier has an entry fee. */
export const publicLobbyTiers = [
  "public_1",
  "public_10",
  "public_100",
  "public_500",
  "public_1000",
  "public_3000",
] as const;
export type PublicGameType = (typeof publicLobbyTiers)[number];

const tierNames: readonly string[] = publicLobbyTiers;

/** The entry fee in coins. The tier's name ends with it. */
export function publicTierFee(tier: string): number {
  return tierNames.includes(tier) ? Number(tier.slice("public_".length)) : 0;
}

export const MAX_HOUSE_BONUS_COINS = 10_000;

/** The coins that the house adds to a prize pool. Operators may have mistyped the value. */
export function clampHouseBonusCoins(value: unknown): number {
  if (typeof value !== "number" || !Number.isFinite(value) || value <= 0) return 0;
  return Math.min(MAX_HOUSE_BONUS_COINS, Math.floor(value));
}

/** The number of people in a lobby, without the players that the server has added. */
export function countRealClients(lobby: { realNumClients?: number; numClients?: number }): number {
  const count = Number.isFinite(lobby.realNumClients) ? lobby.realNumClients : lobby.numClients;
  return Math.max(0, Math.floor(count ?? 0));
}

export interface PrizePool {
  /** If set, the prize does not depend on the entry fees. */
  fixedNetPrize?: number;
  entryFee: number;
  eligibleEntrants: number;
  housePrizePoolBonus?: number;
}

/** The coins that the winners share. Undefined if the entry is free. */
export function computeNetPrize(pool: PrizePool): number | undefined {
  if (pool.fixedNetPrize !== undefined) return pool.fixedNetPrize;
  if (pool.entryFee <= 0) return undefined;
  const entryFees = pool.entryFee * Math.max(0, pool.eligibleEntrants);
  return entryFees + Math.max(0, pool.housePrizePoolBonus ?? 0);
}
