/*
 * Turns untrusted catalogue JSON into a validated catalogue, and sums up its offers in a short
 * hash. Normalising comes first: it rekeys the patterns and repairs or drops optional fields, so
 * that the strict schema after it refuses less.
 */
import { z } from "zod";
import { isRecord } from "../fieldSchemas";
import { hashString36 } from "../textHash";
import { type CosmeticsCatalog, CosmeticsCatalogSchema } from "./cosmetics";

/** Returns the valid catalogue, or logs the errors and returns null. */
export function parseCosmeticsCatalog(raw: unknown): CosmeticsCatalog | null {
  const parsed = CosmeticsCatalogSchema.safeParse(normalizeCosmeticsCatalog(raw));
  if (parsed.success) return parsed.data;
  console.error(`Invalid cosmetics: ${z.prettifyError(parsed.error)}`);
  return null;
}

/** Uses the patterns' names as keys. Services use other keys, often the pattern data. */
export function normalizeCosmeticsCatalog(raw: unknown): unknown {
  // A value of the wrong shape is passed on unchanged, so that the schema reports the error.
  if (!isRecord(raw) || !isRecord(raw.patterns)) return raw;
  const patterns = new Map<string, object>();
  for (const [key, entry] of Object.entries(raw.patterns)) {
    // The first entry with a name wins. A Map is used because a plain object would seem to contain
    // inherited names such as "constructor".
    if (!isRecord(entry) || typeof entry.name !== "string" || patterns.has(entry.name)) continue;
    patterns.set(entry.name, normalizePattern(entry, key));
  }
  return { ...raw, patterns: Object.fromEntries(patterns) };
}

function normalizePattern(entry: Record<string, unknown>, key: string): object {
  // Only the fields built below survive. The key replaces a missing `pattern`, but not one that is
  // present and null, which then fails the schema.
  const { name, colorPalettes, coinPrice, coinPriceGroup } = entry;
  return {
    name,
    pattern: Object.hasOwn(entry, "pattern") ? entry.pattern : key,
    affiliateCode: entry.affiliateCode ?? null,
    product: entry.product ?? null,
    ...(Array.isArray(colorPalettes) && { colorPalettes }),
    ...(typeof coinPrice === "number" &&
      Number.isFinite(coinPrice) && { coinPrice: Math.max(0, Math.floor(coinPrice)) }),
    ...(typeof coinPriceGroup === "string" && coinPriceGroup && { coinPriceGroup }),
    ...(entry.requiresPalette === true && { requiresPalette: true }),
  };
}

/** Changes when a pattern is added or removed, or its price changes. */
export function cosmeticsCatalogHash(catalog: CosmeticsCatalog): string {
  // Sorting makes the hash independent of the order in which the catalogue lists its patterns.
  const offers = Object.keys(catalog.patterns)
    .sort()
    .map((name) => {
      const { coinPrice, product } = catalog.patterns[name];
      const isOnSale = (coinPrice ?? 0) > 0 || product !== null;
      // A price of 12 gives "waves:sale:12", a product without a coin price "waves:sale:", and a
      // price of 0 without a product "waves::0".
      return `${name}:${isOnSale ? "sale" : ""}:${coinPrice ?? ""}`;
    });
  return hashString36(offers.join(","));
}
