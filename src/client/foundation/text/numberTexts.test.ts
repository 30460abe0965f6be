/*
 * Checks digits, percentages and amounts with the language passed in where it matters, so no page
 * has to be stubbed.
 */
import { expect, it } from "vitest";
import { formatNumber } from "../../../simulation/basics/formatNumber";
import { formatCoins, formatMillions, formatPercent, localizeDigits } from "./numberTexts";

it("writes Persian numbers with Persian digits", () => {
  expect(localizeDigits("12 von 90", "fa")).toBe("۱۲ von ۹۰");
  expect(localizeDigits("12 von 90", "de")).toBe("12 von 90");
  expect(formatMillions(2.5, "fa")).toBe("۲.۵ میلیون");
  expect(formatMillions(2.5, "en")).toBe("2.5M");
});

it("shows zero for invalid amounts", () => {
  expect([formatPercent(0.256), formatPercent(Number.NaN)]).toEqual(["25.6%", "0%"]);
  // NaN and Infinity fail the check for a finite number, and -1 the one for a minimum of 0.
  expect([-1, Number.NaN, Infinity].map(formatCoins)).toEqual(["0", "0", "0"]);
  // Grouping depends on the device, so no fixed text is expected here.
  expect(formatCoins(1_000_000)).toBe((1_000_000).toLocaleString());
});

it("shortens numbers to at most the given number of decimals", () => {
  expect(formatNumber(12_345, 0)).toBe("12K");
  expect(formatNumber(1_234_567, 1)).toBe("1.2M");
  expect(formatNumber(123_456, 2)).toBe("123K");
});
