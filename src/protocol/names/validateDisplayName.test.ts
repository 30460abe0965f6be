/*
 * Checks length limits and the search for blocked words, including disguised spellings.
 */
import { expect, test } from "vitest";
import { BLOCKED_DISPLAY_NAME_WORDS } from "./blockedWords";
import { containsBlockedWord, validateDisplayName } from "./validateDisplayName";

// Forty foxes pass although they take 80 UTF-16 units, so the limit counts whole characters.
test.each([
  ["  ab  ", "too_short"],
  ["   ", ""],
  ["🦊".repeat(41), "too_long"],
  ["🦊".repeat(40), undefined],
  ["my g3n0.c1d3 name", "profane"],
  ["GENO-CIDE", "profane"],
  ["Final_Solution", "profane"],
  ["دی_و.ث", "profane"],
  ["دی\u200cوث", "profane"],
  ["!!!***", undefined],
  ["نازیلا", undefined],
  ["A bit chilly", undefined],
])("the name %j: %s", (name, error) => {
  expect(validateDisplayName(name)).toEqual(
    error === undefined ? { isValid: true } : { isValid: false, error },
  );
});

// Entries such as "final solution" contain a space themselves, so they match only if the search
// treats entry and name alike.
test("every blocked word is found", () => {
  expect(BLOCKED_DISPLAY_NAME_WORDS.filter((word) => !containsBlockedWord(word))).toEqual([]);
});
