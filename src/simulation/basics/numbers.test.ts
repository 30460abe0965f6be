/*
 * Checks the number helpers at their limits: infinities, a negative fraction, and amounts just
 * below and at the points where the unit or the decimals change.
 */
import { expect, test } from "vitest";
import { formatNumber, formatTroops } from "./formatNumber";
import { sigmoid, toBigIntSafe } from "./numbers";

test.each([
  [2.7, 2n],
  [-2.5, -3n],
  [Number.POSITIVE_INFINITY, 9007199254740991n],
  [Number.NEGATIVE_INFINITY, -9007199254740991n],
])("toBigIntSafe(%d) is %d", (value, expected) => {
  expect(toBigIntSafe(value)).toBe(expected);
});

test("no rounding error changes the odds of a trade ship", () => {
  // The exact values are 106.25, 200 and 500. At 300 ships the curve gives 1 / (1 + 1/4) = 0.8,
  // and a result just under 500 would be floored to 499.
  const shipOdds = (ships: number) => Math.floor(100 / (1 - sigmoid(ships, Math.LN2 / 50, 200)));
  expect([0, 200, 300].map(shipOdds)).toEqual([106, 200, 500]);
});

test.each<[number | bigint, string]>([
  [-5, "0"],
  [999.9, "999"],
  [1000, "1.00K"],
  [9999, "9.99K"],
  [10_000, "10.0K"],
  [99_999, "99.9K"],
  [999_999, "999K"],
  [1_000_000n, "1.00M"],
  [9_999_999, "9.99M"],
  [12_345_678n, "12.3M"],
  [1_000_000_000, "1000.0M"],
])("%d is shown as %s", (amount, text) => {
  expect(formatNumber(amount)).toBe(text);
});

test("shows a tenth of the troops", () => {
  expect(formatTroops(12_345)).toBe("1.23K");
});
