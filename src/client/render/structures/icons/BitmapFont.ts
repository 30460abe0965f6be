/*
 * Draws text letter by letter from an image of the glyphs, whose places and widths are read from
 * an XML table. `load` fills the table first and sets `sheet` last, so `draw` uses the glyphs only
 * when both are there.
 */
import { staticAssetUrl } from "../../../foundation/staticAssets";
import type { Sprite } from "../../sprites/colorizeSprite";
import { loadSprite } from "../../sprites/loadSprites";

const FONT = "/fonts/round_6x6_modified";
/** The font size at which a pixel of the glyph sheet is one pixel on the canvas. */
const NATURAL_SIZE = 14;
const LINE_HEIGHT = 15;

interface Glyph {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  readonly advance: number;
}

/** A pixel font, whose letters stay sharp on the map. */
export class BitmapFont {
  private readonly glyphs = new Map<string, Glyph>();
  private sheet: Sprite | null = null;

  /** Until the font is loaded, and if loading fails, `draw` uses a monospace font. */
  async load(): Promise<void> {
    try {
      // Not awaited yet, so that the image and the table load at the same time.
      const sheet = loadSprite(staticAssetUrl(`${FONT}.png`));
      const reply = await fetch(staticAssetUrl(`${FONT}.xml`));
      // `fetch` doesn't reject on an error status, so it is turned into an error here.
      if (!reply.ok) throw new Error(`status ${reply.status}`);
      const table = new DOMParser().parseFromString(await reply.text(), "text/xml");
      for (const entry of table.querySelectorAll("char")) {
        const [id, x, y, width, height, advance] = [
          "id",
          "x",
          "y",
          "width",
          "height",
          "xadvance",
        ].map((name) => Number(entry.getAttribute(name)));
        this.glyphs.set(String.fromCodePoint(id), { x, y, width, height, advance });
      }
      this.sheet = await sheet;
    } catch (error) {
      console.error("Failed to load bitmap font:", error);
    }
  }

  width(text: string, size: number): number {
    let width = 0;
    // Until the table is loaded, a letter counts as wide as the font size: four letters at size 28
    // give 4 * 14 * 28 / 14 = 112.
    for (const letter of text) width += this.glyphs.get(letter)?.advance ?? NATURAL_SIZE;
    return (width * size) / NATURAL_SIZE;
  }

  /** Draws the text centred on a point. */
  draw(
    context: CanvasRenderingContext2D,
    text: string,
    centerX: number,
    centerY: number,
    size: number,
  ): void {
    const { sheet } = this;
    if (!sheet) {
      context.font = `bold ${size}px monospace`;
      context.textAlign = "center";
      context.textBaseline = "middle";
      context.fillStyle = "white";
      context.fillText(text, centerX, centerY);
      return;
    }
    const scale = size / NATURAL_SIZE;
    const top = Math.round(centerY - (LINE_HEIGHT * scale) / 2);
    let left = Math.round(centerX - this.width(text, size) / 2);
    // Smoothing helps when glyphs shrink, but would blur them when they grow.
    context.imageSmoothingEnabled = scale < 1;
    for (const letter of text) {
      const glyph = this.glyphs.get(letter);
      if (!glyph) continue;
      const { x, y, width, height } = glyph;
      context.drawImage(sheet, x, y, width, height, left, top, width * scale, height * scale);
      left += glyph.advance * scale;
    }
    context.imageSmoothingEnabled = true;
  }
}
