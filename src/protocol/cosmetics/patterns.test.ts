/*
 * Runs the entitlement rules on a small catalogue with two patterns, of which only "rings"
 * requires a palette. Each row gives the wish and the account's entitlements, and expects a
 * palette name, undefined for a pattern without palette, or a refusal.
 */
import { expect, it } from "vitest";
import type { CosmeticsCatalog, PatternInfo } from "./cosmetics";
import { resolvePatternEntitlement } from "./patterns";

/**
 * The archived palette comes first, so a default that simply took the first one would be noticed.
 */
const palettes = [
  { name: "dusk", isArchived: true },
  { name: "dawn", isArchived: false },
];
/**
 * The data is merely copied by the resolver and not decoded, so it needn't be a complete pattern.
 */
const pattern = (name: string, requiresPalette = false): PatternInfo => ({
  name,
  pattern: "AAAA",
  affiliateCode: null,
  product: null,
  colorPalettes: palettes,
  requiresPalette,
});
const catalog: CosmeticsCatalog = {
  patterns: { waves: pattern("waves"), rings: pattern("rings", true) },
  colorPalettes: Object.fromEntries(
    palettes.map(({ name }) => [name, { name, primaryColor: "#fff", secondaryColor: "#000" }]),
  ),
};

const nothing = "not ok";

// "constructor" exists on every plain object, so these rows fail if a lookup accepts inherited
// keys.
it.each([
  ["waves", "dusk", ["pattern:*"], "dusk"],
  ["rings", undefined, ["pattern:*"], "dawn"],
  ["waves", " dusk ", ["pattern:waves:dusk", "pattern:waves:dawn"], "dusk"],
  ["waves", "dusk", ["pattern:waves:dawn"], "dawn"],
  ["waves", undefined, ["pattern:waves:dusk", "pattern:waves:dawn", "pattern:waves"], nothing],
  ["waves", "dusk", ["pattern:waves"], undefined],
  ["rings", "dusk", ["pattern:rings"], nothing],
  ["waves", undefined, ["pattern:rings"], nothing],
  ["unheard_of", undefined, ["pattern:*"], nothing],
  ["constructor", undefined, ["pattern:*"], nothing],
  ["rings", "constructor", ["pattern:*"], nothing],
])("pattern %s with palette %s, for an account with %j: %s", (name, palette, flares, worn) => {
  const entitlement = resolvePatternEntitlement(name, palette, flares, catalog);
  expect(entitlement.ok ? entitlement.pattern.colorPalette?.name : nothing).toBe(worn);
});
