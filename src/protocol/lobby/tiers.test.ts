import { expect, test } from "vitest";
import { clampHouseBonusCoins, computeNetPrize, countRealClients, publicTierFee } from "./tiers";

test("the tier names the fee", () => {
  const tiers = ["public_1", "public_3000", "public_2", "toString", ""];
  expect(tiers.map(publicTierFee)).toEqual([1, 3000, 0, 0, 0]);
});

test("a mistyped bonus costs the house nothing, or little", () => {
  const values = [-5, "50", Number.POSITIVE_INFINITY, 12.9, 25_000];
  expect(values.map(clampHouseBonusCoins)).toEqual([0, 0, 0, 12, 10_000]);
});

test("only people count", () => {
  const lobbies = [{ realNumClients: 0, numClients: 5 }, { numClients: 5.9 }, {}];
  expect(lobbies.map(countRealClients)).toEqual([0, 5, 0]);
});

test.each([
  [{ entryFee: 10, eligibleEntrants: 7, housePrizePoolBonus: 50 }, 120],
  [{ entryFee: 10, eligibleEntrants: -1, housePrizePoolBonus: -5 }, 0],
  [{ entryFee: 0, eligibleEntrants: 7, housePrizePoolBonus: 50 }, undefined],
  [{ entryFee: 0, eligibleEntrants: 7, fixedNetPrize: 100 }, 100],
])("the winners of %j share %s", (pool, prize) => {
  expect(computeNetPrize(pool)).toBe(prize);
});
