import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { CosmeticsCatalog, PatternInfo } from "../../../src/protocol/cosmetics/cosmetics";
import { flagColors, flagLayers } from "../flags/ownFlag";
import { projectRoot, save } from "../kit/files";
import { emblems } from "./designs/emblems";
import { nature } from "./designs/nature";
import { signals } from "./designs/signals";
import { vorhelm } from "./designs/vorhelm";
import { weaves } from "./designs/weaves";
import { encodePattern } from "./encodePattern";
import { offers, priceGroups } from "./offers";
import { palettes } from "./palettes";

const designs = { ...vorhelm, ...emblems, ...nature, ...signals, ...weaves };

/** Each cell covers two by two tiles, so that patterns are recognisable on a small map, too. */
const scale = 1;

function patternInfo(name: string): PatternInfo {
  const [group, names] = offers[name];
  return {
    name,
    pattern: encodePattern(designs[name], scale),
    colorPalettes: names.split(" ").map((palette) => ({ name: palette, isArchived: false })),
    affiliateCode: null,
    product: null,
    coinPrice: priceGroups[group],
    coinPriceGroup: group,
    // These patterns are only sold with one of their palettes.
    ...(name in vorhelm && { requiresPalette: true }),
  };
}

/** JSON with one line for each palette and each pattern, so that changes are easy to read. */
function inLines(record: object, depth = 2, indent = ""): string {
  const entries = Object.entries(record).map(([key, value]) => {
    const text = depth > 1 ? inLines(value, depth - 1, `${indent}  `) : JSON.stringify(value);
    return `${indent}  ${JSON.stringify(key)}: ${text}`;
  });
  return `{\n${entries.join(",\n")}\n${indent}}`;
}

/** Writes the catalogue of the store: patterns, palettes, and the parts of players' own flags. */
export async function make(): Promise<void> {
  const catalogue: CosmeticsCatalog = {
    skinPricingGroups: priceGroups,
    colorPalettes: palettes,
    patterns: Object.fromEntries(Object.keys(offers).map((name) => [name, patternInfo(name)])),
    flag: {
      layers: Object.fromEntries(Object.keys(flagLayers).map((name) => [name, { name }])),
      color: flagColors,
    },
  };
  await save("public/cosmetics/cosmetics.json", `${inLines(catalogue)}\n`);
  const priceList = "flag-pricing-classification.json";
  await save(
    `public/cosmetics/${priceList}`,
    await readFile(join(projectRoot, "src/protocol/cosmetics", priceList)),
  );
}
