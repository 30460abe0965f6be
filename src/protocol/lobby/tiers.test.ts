/*
 * Runs the tier helpers over small tables of good and bad input and compares each table's results
 * in one assertion.
 */
import { expect, test } from "vitest";
import { clampHouseBonusCoins, computeNetPrize, countRealClients, publicTierFee } from "./tiers";

test("the fee is part of the tier's name", () => {
  // `toString` is a key that plain objects inherit, so it would expose a lookup that accepts more
  // than the listed tiers.
  const tiers = ["public_1", "public_3000", "public_2", "toString", ""];
  expect(tiers.map(publicTierFee)).toEqual([1, 3000, 0, 0, 0]);
});

test("an invalid house bonus becomes 0, and a large one is limited", () => {
  const values = [-5, "50", Number.POSITIVE_INFINITY, 12.9, 25_000];
  expect(values.map(clampHouseBonusCoins)).toEqual([0, 0, 0, 12, 10_000]);
});

test("countRealClients prefers the number of real clients", () => {
  // A real count of 0 is finite, so it wins over 5.
  const lobbies = [{ realNumClients: 0, numClients: 5 }, { numClients: 5.9 }, {}];
  expect(lobbies.map(countRealClients)).toEqual([0, 5, 0]);
});

// 10 × 7 + 50 gives 120, while negative entrants and a negative bonus both count as 0.
test.each([
  [{ entryFee: 10, eligibleEntrants: 7, housePrizePoolBonus: 50 }, 120],
  [{ entryFee: 10, eligibleEntrants: -1, housePrizePoolBonus: -5 }, 0],
  [{ entryFee: 0, eligibleEntrants: 7, housePrizePoolBonus: 50 }, undefined],
  [{ entryFee: 0, eligibleEntrants: 7, fixedNetPrize: 100 }, 100],
])("the winners of the pool %j share %s coins", (pool, prize) => {
  expect(computeNetPrize(pool)).toBe(prize);
});
