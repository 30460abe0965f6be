/*
 * Checks how a stored or detected code leads to a supported language, and in which order the
 * languages are offered.
 */
import { describe, expect, it } from "vitest";
import { getClosestSupportedLang, languageMetadata, orderLanguages } from "./languages";

// Case matters, so "EN" falls back to Persian. "e" fits several codes: the longest wins, and among
// equally long ones the first in the metadata.
it.each([
  [null, "fa"],
  ["", "fa"],
  ["debug", "debug"],
  ["pt", "pt-BR"],
  ["en-US", "en"],
  ["sv", "sv-SE"],
  ["EN", "fa"],
  ["e", "el"],
])("picks for %j the language %s", (code, language) => {
  expect(getClosestSupportedLang(code)).toBe(language);
});

describe("the languages to choose from", () => {
  const count = languageMetadata.length;

  // Repeated codes appear once, and an unsupported one such as "tlh" adds nothing. Only the debug
  // language makes the list longer than the metadata.
  it.each([
    ["fa", "de", ["fa", "en", "de", "ar"], count],
    ["en", "en", ["en", "ar", "bn"], count],
    ["en", "fa", ["en", "fa", "ar"], count],
    ["fa", "tlh", ["fa", "en", "ar"], count],
    ["debug", "en", ["en", "ar"], count + 1],
  ])(
    "begin with the current language (%s), English and the browser's language (%s)",
    (current, detected, first, length) => {
      const codes = orderLanguages(current, detected, current === "debug").map(({ code }) => code);
      expect(codes.slice(0, first.length)).toEqual(first);
      expect(new Set(codes).size).toBe(length);
      expect(codes).toHaveLength(length);
    },
  );
});
