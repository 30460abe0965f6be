import { translate } from "../../foundation/text/translate";

export const patternNames = "territory_patterns.pattern";
export const paletteNames = "territory_patterns.color_palette";

/** The name in the player's language. What no table has yet goes by its key: "stripes_v" is "Stripes V". */
export function cosmeticName(prefix: string, name: string): string {
  const text = translate(`${prefix}.${name}`);
  return text.startsWith(prefix) ? titleCase(name) : text;
}

export function titleCase(name: string): string {
  const words = name.split("_").filter((word) => word !== "");
  return words.map((word) => word[0].toUpperCase() + word.slice(1)).join(" ");
}

/** A pattern and the palette that it comes in, such as "Hex Grid (Ocean)". */
export function skinName(patternName: string, paletteName: string | null | undefined): string {
  const pattern = cosmeticName(patternNames, patternName);
  return paletteName ? `${pattern} (${cosmeticName(paletteNames, paletteName)})` : pattern;
}
