/*
 * Feeds raw catalogues through the parser and compares the cleaned result, the refusals and the
 * hash. The console is mocked where an error is expected, and restored after each test.
 */
import { afterEach, expect, test, vi } from "vitest";
import { cosmeticsCatalogHash, parseCosmeticsCatalog } from "./catalog";

afterEach(() => {
  vi.restoreAllMocks();
});

const waves = "ABMIVVU";

test("patterns are listed by name, without invalid fields and entries", () => {
  // The first entry has no `pattern`, so its key is taken as the data. "second" repeats a name
  // that is in use and is dropped. 12.7 is rounded down to 12, and -5 is raised to 0.
  const catalog = parseCosmeticsCatalog({
    patterns: {
      [waves]: { name: "waves", coinPrice: 12.7, coinPriceGroup: "", requiresPalette: "yes" },
      second: { name: "waves", pattern: waves, coinPrice: 5 },
      old: { name: "rings", pattern: waves, coinPrice: -5, colorPalettes: "all", secret: 1 },
      nameless: { pattern: waves },
      none: null,
    },
  });
  const plain = { pattern: waves, affiliateCode: null, product: null };
  expect(catalog?.patterns).toEqual({
    waves: { ...plain, name: "waves", coinPrice: 12 },
    rings: { ...plain, name: "rings", coinPrice: 0 },
  });
});

test("a pattern with an invalid name makes the whole catalogue invalid", () => {
  const error = vi.spyOn(console, "error").mockImplementation(() => {});
  const patterns = { good: { name: "good", pattern: waves }, bad: { name: "Bad", pattern: waves } };
  // One bad name spoils the good pattern beside it, since the schema accepts or refuses the
  // catalogue as a whole.
  expect([{ patterns }, [], null, { patterns: [] }].map(parseCosmeticsCatalog)).toEqual(
    Array(4).fill(null),
  );
  expect(error.mock.calls[0][0]).toMatch(/^Invalid cosmetics: /);
});

test.each([
  [{}, "0"],
  [{ stripes_v: 1000, checkerboard: 1000 }, "kggswi"],
])("the offers %j have the hash %s", (prices, hash) => {
  // The names are given out of order on purpose: the hashed text is
  // "checkerboard:sale:1000,stripes_v:sale:1000", whatever the order of the keys.
  const patterns = Object.entries(prices).map(([name, coinPrice]) => ({ name, coinPrice }));
  const catalog = parseCosmeticsCatalog({
    patterns: Object.fromEntries(
      patterns.map((entry) => [entry.name, { ...entry, pattern: waves }]),
    ),
  });
  expect(catalog && cosmeticsCatalogHash(catalog)).toBe(hash);
});
