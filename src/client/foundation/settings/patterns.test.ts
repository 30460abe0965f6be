/*
 * Checks how a stored selection leads to a pattern of the catalogue, and which palette
 * `resolvePatternEntitlement` grants for a list of flares. Both parts use one catalogue with two
 * patterns that list the same palettes, the archived "dusk" before "dawn". Only "rings" requires a
 * palette.
 */
import { afterEach, describe, expect, it } from "vitest";
import type { CosmeticsCatalog, PatternInfo } from "../../../protocol/cosmetics/cosmetics";
import { localStore } from "../storage";
import { resolvePatternEntitlement, SELECTED_PATTERN_KEY } from "./patterns";
import { UserSettings } from "./UserSettings";

const palettes = [
  { name: "dusk", isArchived: true },
  { name: "dawn", isArchived: false },
];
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

afterEach(() => localStore.remove(SELECTED_PATTERN_KEY));

describe("the chosen pattern", () => {
  // An unknown palette is dropped while its pattern is kept. "constructor" finds nothing, although
  // plain objects inherit a property of that name.
  it.each([
    ["pattern:waves:dawn", "waves", "dawn"],
    ["waves:dawn", "waves", "dawn"],
    ["waves", "waves", undefined],
    ["waves:gone", "waves", undefined],
    ["constructor", undefined, undefined],
  ])("is found from %j", (selection, name, palette) => {
    const settings = new UserSettings();
    settings.setSelectedPatternName(selection);
    const chosen = settings.getSelectedPatternName(catalog);
    expect([chosen?.name, chosen?.colorPalette?.name]).toEqual([name, palette]);
    expect(settings.getSelectedPatternName(null)).toBeUndefined();
  });
});

describe("what an account may wear", () => {
  // Tells a refusal apart from undefined, which means that the pattern is granted without a
  // palette.
  const nothing = "not ok";
  // With `pattern:*` the archived "dusk" is granted when it is asked for, but "rings" without a
  // palette gets "dawn". A palette that isn't owned gives way to an owned one: asking for "dusk"
  // with only `pattern:waves:dawn` gives "dawn". A name outside the catalogue is refused even with
  // `pattern:*`.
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
  ])("%s in %s, owning %j", (name, palette, flares, worn) => {
    const entitlement = resolvePatternEntitlement(name, palette, flares, catalog);
    expect(entitlement.ok ? entitlement.pattern.colorPalette?.name : nothing).toBe(worn);
  });
});
