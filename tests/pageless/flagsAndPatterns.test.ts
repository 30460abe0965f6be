/*
 * Checks the flag pictures and the cosmetics catalogue in the public folder against the rules that
 * the code elsewhere takes for granted. The catalogue is parsed with its schema while the file
 * loads, so an invalid one fails all tests here at once. Most checks collect the offending names
 * and compare them with an empty list, so that a failure shows which entries to repair.
 */
import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { join } from "node:path";
import { describe, expect, it } from "vitest";
import { CosmeticsCatalogSchema } from "../../src/protocol/cosmetics/cosmetics";
import builtInTiers from "../../src/protocol/cosmetics/flag-pricing-classification.json";
import { flagCatalog } from "../../src/protocol/cosmetics/flagCatalog";
import { PatternDecoder } from "../../src/protocol/cosmetics/PatternDecoder";

const publicFolder = join(import.meta.dirname, "../../public");
const flags = join(publicFolder, "flags");
const readJson = (name: string) =>
  JSON.parse(readFileSync(join(publicFolder, "cosmetics", name), "utf8"));
const catalogue = CosmeticsCatalogSchema.parse(readJson("cosmetics.json"));

describe("flags", () => {
  const languages = ["catalonia", "eo", "estonia", "sh_yugo", "toki_pona", "uk_us_flag"];

  it("have a picture of 4 : 3 for each flag of the catalogue and of the languages", () => {
    const codes = [...flagCatalog.map((flag) => flag.code), ...languages];
    // The svg tag must be the very first thing in the file: a picture that starts with an XML
    // declaration or a comment counts as faulty, even with the right viewBox.
    const faulty = codes.filter((code) => {
      const file = join(flags, `${code}.svg`);
      return (
        !existsSync(file) || !/^<svg [^>]*viewBox="0 0 640 480"/.test(readFileSync(file, "utf8"))
      );
    });
    expect(faulty).toEqual([]);
  });

  it("are smaller than 3 MB together", () => {
    // The listing is not recursive, so the masks in the custom folder are not added to the sum.
    const sizes = readdirSync(flags).map((name) => statSync(join(flags, name)).size);
    expect(sizes.reduce((sum, size) => sum + size, 0)).toBeLessThan(3_000_000);
  });

  it("have a mask for each layer of players' own flags, and keys that fit into a flag code", () => {
    const { layers = {}, color = {} } = catalogue.flag ?? {};
    // Without this, a catalogue with no layers would pass, since the loop below would check
    // nothing.
    expect(Object.keys(layers).length).toBeGreaterThan(0);
    for (const { name } of Object.values(layers)) {
      expect(readFileSync(join(flags, "custom", `${name}.svg`), "utf8")).toContain(
        'viewBox="0 0 300 400"',
      );
    }
    const unusable = [...Object.keys(layers), ...Object.keys(color)].filter((key) =>
      /[-_]/.test(key),
    );
    expect(unusable).toEqual([]);
  });
});

describe("territory patterns", () => {
  const patterns = Object.values(catalogue.patterns);

  it("are all for sale, in existing palettes and at the price of their group", () => {
    expect(patterns).not.toEqual([]);
    for (const { name, colorPalettes = [], coinPrice, coinPriceGroup = "" } of patterns) {
      // A pattern without palettes gets the empty list as default and fails here, not in the loop.
      expect(colorPalettes.length, name).toBeGreaterThan(0);
      for (const palette of colorPalettes)
        expect(catalogue.colorPalettes, name).toHaveProperty(palette.name);
      expect(coinPrice, name).toBe(catalogue.skinPricingGroups?.[coinPriceGroup]);
    }
  });

  it("all show both of their colours", () => {
    // Counts the pixels in the secondary colour at the decoder's scaled size. In a pattern of 10 ×
    // 10 pixels, 5 to 60 of them must be secondary; with 4 or 61 it is reported as plain.
    const plain = patterns.filter(({ pattern }) => {
      const decoder = new PatternDecoder({ patternData: pattern });
      const [width, height] = [decoder.scaledWidth(), decoder.scaledHeight()];
      let secondary = 0;
      for (let y = 0; y < height; y++) {
        for (let x = 0; x < width; x++) if (!decoder.isPrimary(x, y)) secondary++;
      }
      const share = secondary / (width * height);
      return share < 0.05 || share > 0.6;
    });
    expect(plain.map(({ name }) => name)).toEqual([]);
  });
});

// The two copies of this list have to be changed together.
it("the server's price list of flags is the same as the client's", () => {
  expect(readJson("flag-pricing-classification.json")).toEqual(builtInTiers);
});
