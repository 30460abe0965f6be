/*
 * Checks that a percentage gives the right limited amount, and that this amount converts back to
 * the percentage really sent.
 */
import { expect, it } from "vitest";
import { percentOf, shareOf } from "./donation";

// In the first case 250.25 is rounded down to 250; in the second the capacity turns 50% into 30%.
it.each([
  { percent: 25, available: 1001, capacity: null, amount: 250, shown: 25 },
  { percent: 50, available: 1000, capacity: 300, amount: 300, shown: 30 },
  { percent: 100, available: 1000, capacity: 0, amount: 0, shown: 0 },
  { percent: 100, available: 0, capacity: null, amount: 0, shown: 0 },
])("gives $amount for $percent% of $available if the receiver can take $capacity", (donation) => {
  const { percent, available, capacity, amount, shown } = donation;
  const limits = { available, capacity };
  expect(shareOf(percent, limits)).toBe(amount);
  expect(percentOf(amount, limits)).toBe(shown);
});
