/*
 * Holds a small picture in memory, to be drawn pixel by pixel and then encoded as PNG. The drawing
 * methods change the one shared pixel array in place, so later calls cover earlier ones. fill,
 * fromText and outline write through set, which does the bounds check, while draw copies bytes
 * directly and checks for itself.
 */
import sharp from "sharp";

/** The colour for each character of a drawing in text. */
export type Palette = Readonly<Record<string, string>>;

export class PixelCanvas {
  /**
   * Row by row from the top, with four bytes per pixel: red, green, blue, alpha. A new array is
   * all zeros, so a canvas starts transparent.
   */
  readonly pixels: Uint8Array;

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.pixels = new Uint8Array(width * height * 4);
  }

  /** Draws a text with one character per pixel. Dots are transparent, white space ends a row. */
  static fromText(text: string, palette: Palette): PixelCanvas {
    const rows = text.trim().split(/\s+/);
    const canvas = new PixelCanvas(rows[0].length, rows.length);
    rows.forEach((row, y) => {
      if (row.length !== canvas.width) throw new Error(`Row ${y} is uneven: ${row}`);
      [...row].forEach((character, x) => {
        if (character === ".") return;
        if (!palette[character]) throw new Error(`No colour for "${character}"`);
        canvas.set(x, y, palette[character]);
      });
    });
    return canvas;
  }

  /** `colour` is "#rrggbb" or "#rrggbbaa". Pixels outside of the canvas are ignored. */
  set(x: number, y: number, colour: string): void {
    if (x < 0 || y < 0 || x >= this.width || y >= this.height) return;
    // With a width of 16, the pixel at x 3, y 2 starts at byte (2 * 16 + 3) * 4 = 140.
    const at = (y * this.width + x) * 4;
    this.pixels[at] = Number.parseInt(colour.slice(1, 3), 16);
    this.pixels[at + 1] = Number.parseInt(colour.slice(3, 5), 16);
    this.pixels[at + 2] = Number.parseInt(colour.slice(5, 7), 16);
    this.pixels[at + 3] = colour.length > 7 ? Number.parseInt(colour.slice(7, 9), 16) : 255;
  }

  /**
   * The result has eight digits even for opaque pixels, such as "#ffffffff", so it does not equal
   * a colour in the short form. The position must be inside the canvas.
   */
  colourAt(x: number, y: number): string {
    const at = (y * this.width + x) * 4;
    return `#${Buffer.from(this.pixels.subarray(at, at + 4)).toString("hex")}`;
  }

  /**
   * Places outside count as clear, so outline can ask for neighbours beyond the edge.
   */
  isClear(x: number, y: number): boolean {
    const inside = x >= 0 && y >= 0 && x < this.width && y < this.height;
    return !inside || this.pixels[(y * this.width + x) * 4 + 3] === 0;
  }

  fill(x: number, y: number, width: number, height: number, colour: string): void {
    for (let row = y; row < y + height; row++) {
      for (let column = x; column < x + width; column++) this.set(column, row, colour);
    }
  }

  /** Draws another canvas over this one, except for its transparent pixels. */
  draw(other: PixelCanvas, left: number, top: number): void {
    for (let y = 0; y < other.height; y++) {
      for (let x = 0; x < other.width; x++) {
        if (other.isClear(x, y)) continue;
        // Without this check, a pixel beyond the right edge would land at the start of the next
        // row.
        const inside =
          left + x >= 0 && left + x < this.width && top + y >= 0 && top + y < this.height;
        if (!inside) continue;
        const from = (y * other.width + x) * 4;
        // Replaces all four bytes without blending, so a half-transparent pixel also replaces what
        // was there.
        this.pixels.set(
          other.pixels.subarray(from, from + 4),
          ((top + y) * this.width + left + x) * 4,
        );
      }
    }
  }

  /** Draws a line around the whole drawing, on pixels that are still transparent. */
  outline(colour: string): void {
    // Collects first and paints afterwards. Painted at once, a new pixel would count as part of
    // the drawing and the line would spread. Diagonal neighbours do not count.
    const edge: [number, number][] = [];
    for (let y = 0; y < this.height; y++) {
      for (let x = 0; x < this.width; x++) {
        if (!this.isClear(x, y)) continue;
        const touches =
          !this.isClear(x - 1, y) ||
          !this.isClear(x + 1, y) ||
          !this.isClear(x, y - 1) ||
          !this.isClear(x, y + 1);
        if (touches) edge.push([x, y]);
      }
    }
    for (const [x, y] of edge) this.set(x, y, colour);
  }

  png(): Promise<Buffer> {
    const { width, height } = this;
    return sharp(this.pixels, { raw: { width, height, channels: 4 } })
      .png({ compressionLevel: 9 })
      .toBuffer();
  }
}
