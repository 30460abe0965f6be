/*
 * Checks the functions that convert option values: nations to and from the configuration, counts
 * for compact maps, random maps, and the parsing and rounding of typed numbers. They are called
 * directly, without rendering any element.
 */
import { afterEach, expect, test, vi } from "vitest";
import { gameMaps, isSoloOnlyMap, multiplayerMaps } from "../../../protocol/maps";
import {
  botsForCompactMap,
  nationsForCompactMap,
  nationsFromConfigValue,
  nationsToConfigValue,
} from "./computerPlayers";
import {
  nearestStep,
  parseOptionalNumber,
  readDecimalInput,
  readIntegerInput,
} from "./numberFields";
import { pickRandomMap } from "./pickRandomMap";

// Puts the real `Math.random` back, so that the fixed values do not leak into later tests.
afterEach(() => void vi.restoreAllMocks());

// The first row matters for the order of the checks: 0 is "disabled" even when the default is 0
// too.
test.each([
  [0, 0, "disabled"],
  [5, 0, 5],
  [12, 12, "default"],
  [0, 12, "disabled"],
] as const)(
  "%i nations with a default of %i are sent as %s, and read back",
  (count, defaultCount, value) => {
    expect(nationsToConfigValue(count, defaultCount)).toBe(value);
    expect(nationsFromConfigValue(value, defaultCount)).toBe(count);
  },
);

test("a compact map changes only numbers that the player has not changed", () => {
  // 400 is the usual default and 100 the compact one. 399 counts as the player's own number and
  // stays.
  expect([400, 399, 100].map((bots) => botsForCompactMap(bots, true))).toEqual([100, 399, 100]);
  expect([100, 400, 250].map((bots) => botsForCompactMap(bots, false))).toEqual([400, 400, 250]);

  // A quarter of 41 is 10.25, rounded down to 10. The 17 differs from the default and survives
  // both directions.
  const compacted = [41, 17].map((nations) => nationsForCompactMap(nations, 41, true));
  expect(compacted).toEqual([10, 17]);
  expect(compacted.map((nations) => nationsForCompactMap(nations, 41, false))).toEqual([41, 17]);
  expect(nationsForCompactMap(3, 3, true)).toBe(0);
});

test("only solo matches pick a random map from all maps", () => {
  // Close enough to 1 to select the last map of a list, as 0 below selects the first.
  const random = vi.spyOn(Math, "random").mockReturnValue(0.9999);
  expect(isSoloOnlyMap(pickRandomMap())).toBe(false);
  expect(pickRandomMap({ includeSoloOnly: true })).toBe(gameMaps.at(-1));
  random.mockReturnValue(0);
  expect(pickRandomMap()).toBe(multiplayerMaps()[0]);
});

// `Number` alone would read an empty text as 0, "0x10" as 16 and "1e999" as Infinity, so these
// rows need the pattern and the finite check.
test.each([
  [" 15 ", 15],
  ["-.5e1", -5],
  ["0", 0],
  ["", undefined],
  ["15 min", undefined],
  ["1 2", undefined],
  ["0x10", undefined],
  ["1e999", undefined],
  [Number.NaN, undefined],
  [true, undefined],
])("reads the option %j as the number %s", (value, number) => {
  expect(parseOptionalNumber(value)).toBe(number);
});

// The minus is stripped and the cleaned text written back. The point in "12.7" stays in the field,
// though only 12 is read. 0 and 121 lie just outside the limits.
test.each([
  ["-5", 5, "5"],
  ["12.7", 12, "12.7"],
  ["0", undefined, "0"],
  ["121", undefined, "121"],
  ["", undefined, ""],
])("reads a field with %j minutes as %s", (text, minutes, cleaned) => {
  const field = { value: text };
  expect(readIntegerInput(field, 1, 120)).toBe(minutes);
  expect(field.value).toBe(cleaned);
});

// `parseFloat` ignores text after the number, so "2.5 times" passes here, while
// `parseOptionalNumber` refuses "15 min".
test.each([
  ["0.1", 0.1],
  ["0.05", undefined],
  ["1000.5", undefined],
  ["2.5 times", 2.5],
])("reads a field with the factor %j as %s", (text, factor) => {
  expect(readDecimalInput({ value: text }, 0.1, 1000)).toBe(factor);
});

test("rounds a typed number to the steps of its slider", () => {
  // NaN gives the minimum, and numbers beyond the range give the nearer limit.
  const round = (typed: number) => nearestStep(typed, { min: 0, max: 400, step: 1 });
  expect([12.6, 1000, -3, Number.NaN].map(round)).toEqual([13, 400, 0, 0]);
});
