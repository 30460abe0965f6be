/*
 * Checks that `divideCoins` splits the net prize evenly among the winners who paid an entry fee.
 */
import { expect, test } from "vitest";
import { testGameConfig } from "../../simulation/testing/testConfig";
import { divideCoins } from "./divideCoins";

test("the players of the winning team share one prize", () => {
  const stakes = ["fox", "owl", "elk"].map((playerId) => ({
    playerId,
    purpose: "entry fee" as const,
    coins: 10,
  }));
  const verdict = { winners: ["fox", "owl"], tookOver: [] };
  // Both shares are `Math.floor(prize / 2)`, and elk, who paid but lost, gets no entry.
  expect(divideCoins(testGameConfig({ entryFee: 10 }), stakes, verdict)).toEqual([
    { playerId: "fox", purpose: "prize", amount: 15 },
    { playerId: "owl", purpose: "prize", amount: 15 },
  ]);
});
