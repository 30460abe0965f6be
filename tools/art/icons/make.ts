/*
 * Renders each entry of iconFiles to its own SVG in public/images, one after another.
 */
import { save } from "../kit/files";
import { toSvg } from "./Glyph";
import { glyphs } from "./glyphs";
import { iconFiles } from "./iconFiles";

export async function make(): Promise<void> {
  for (const [name, [glyph, look]] of Object.entries(iconFiles)) {
    await save(`public/images/${name}.svg`, toSvg(glyphs[glyph], look));
  }
}
