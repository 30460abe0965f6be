import { translateIfKnown } from "../../foundation/text/translate";

export function patternTitle(name: string): string {
  return titleOf(`territory_patterns.pattern.${name}`, name);
}

export function paletteTitle(name: string): string {
  return titleOf(`territory_patterns.color_palette.${name}`, name);
}

/** The newest looks have no text yet: "stripes_v" is "Stripes V". */
function titleOf(key: string, name: string): string {
  return translateIfKnown(key) ?? titleCase(name);
}

export function titleCase(name: string): string {
  const words = name.split("_").filter((word) => word !== "");
  return words.map((word) => word[0].toUpperCase() + word.slice(1)).join(" ");
}

/** A pattern and the palette that it comes in, such as "Hex Grid (Ocean)". */
export function skinName(patternName: string, paletteName: string | null): string {
  const pattern = patternTitle(patternName);
  return paletteName ? `${pattern} (${paletteTitle(paletteName)})` : pattern;
}
