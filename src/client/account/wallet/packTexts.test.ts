/*
 * Checks the rounding, the shortening and the Persian digits of wallet amounts.
 */
import { expect, test } from "vitest";
import { stubPageTexts } from "../../foundation/testing/stubPageTexts";
import { bazaarCompactCoins, bazaarTomanFromRial } from "./packTexts";

test.each([
  [999, "999"],
  [1000, "1k"],
  [1500, "1.5k"],
  [2_000_000, "2M"],
  [-1, "0"],
  [Number.NaN, "0"],
])("%d coins are written as %s", (coins, text) => {
  expect(bazaarCompactCoins(coins)).toBe(text);
});

test("prices are in toman, and in the digits of the language", () => {
  // 12,345 rial are 1234.5 toman, and the half is rounded up to 1,235.
  expect(bazaarTomanFromRial(12_345)).toBe("1,235");
  // The page's language decides the digits, while the comma, the point and the "k" stay.
  const page = stubPageTexts("fa", {});
  expect([bazaarTomanFromRial(12_345), bazaarCompactCoins(1500)]).toEqual(["۱,۲۳۵", "۱.۵k"]);
  page.remove();
});
