import { translateIfKnown } from "../../foundation/text/translate";

export function patternTitle(name: string): string {
  return titleOf(`territory_patterns.pattern.${name}`, name);
}

export function paletteTitle(name: string): string {
  return titleOf(`territory_patterns.color_palette.${name}`, name);
}

/** A new skin may have no translation yet. Then "stripes_v" becomes "Stripes V". */
function titleOf(key: string, name: string): string {
  return translateIfKnown(key) ?? titleCase(name);
}

export function titleCase(name: string): string {
  const words = name.split("_").filter((word) => word !== "");
  return words.map((word) => word[0].toUpperCase() + word.slice(1)).join(" ");
}

/** The names of a pattern and its palette, such as "Hex Grid (Ocean)". */
export function skinName(patternName: string, paletteName: string | null): string {
  const pattern = patternTitle(patternName);
  return paletteName ? `${pattern} (${paletteTitle(paletteName)})` : pattern;
}
