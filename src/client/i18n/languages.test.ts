import { describe, expect, it } from "vitest";
import { getClosestSupportedLang, languageMetadata, orderLanguages } from "./languages";

it.each([
  [null, "fa"],
  ["", "fa"],
  ["debug", "debug"],
  ["pt", "pt-BR"],
  ["en-US", "en"],
  ["sv", "sv-SE"],
  ["EN", "fa"],
  ["e", "el"],
])("offers for %j the language %s", (code, language) => {
  expect(getClosestSupportedLang(code)).toBe(language);
});

describe("the languages to choose from", () => {
  const count = languageMetadata.length;

  it.each([
    ["fa", "de", ["fa", "en", "de", "ar"], count],
    ["en", "en", ["en", "ar", "bn"], count],
    ["en", "fa", ["en", "fa", "ar"], count],
    ["fa", "tlh", ["fa", "en", "ar"], count],
    ["debug", "en", ["en", "ar"], count + 1],
  ])(
    "begin with what is likely: %s, in a browser that speaks %s",
    (current, detected, first, n) => {
      const codes = orderLanguages(current, detected, current === "debug").map(({ code }) => code);
      expect(codes.slice(0, first.length)).toEqual(first);
      expect(new Set(codes).size).toBe(n);
      expect(codes).toHaveLength(n);
    },
  );
});
