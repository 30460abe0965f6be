/*
 * Stores a picture as one colour index per cell, and turns it into either an enlarged PNG or SVG
 * paths. Setting cells fills the index array and the list of colours, which both outputs read. For
 * SVG, the unit edges around a colour are collected first and then joined into closed loops.
 */
import sharp from "sharp";

/** A picture with few colours and large pixels, like the map. */
export class Mosaic {
  /**
   * An index into `colours` per cell, row by row. One byte can tell 256 colours apart, and a cell
   * that was not set counts as the first colour used.
   */
  readonly cells: Uint8Array;
  private readonly colours: string[] = [];

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.cells = new Uint8Array(width * height);
  }

  set(x: number, y: number, colour: string): void {
    let index = this.colours.indexOf(colour);
    if (index < 0) index = this.colours.push(colour) - 1;
    this.cells[y * this.width + x] = index;
  }

  raster(scale: number): Promise<Buffer> {
    const pixels = Buffer.alloc(this.cells.length * 3);
    this.cells.forEach((index, cell) => {
      pixels.write(this.colours[index].slice(1), cell * 3, "hex");
    });
    const { width, height } = this;
    return sharp(pixels, { raw: { width, height, channels: 3 } })
      .resize(width * scale, height * scale, { kernel: "nearest" })
      .png()
      .toBuffer();
  }

  /** One SVG path for each colour, around all cells of this colour. */
  paths(): string {
    return this.colours
      .map((colour, index) => `<path fill="${colour}" d="${this.outline(index)}"/>`)
      .join("");
  }

  /** Follows the borders of a colour, with the colour on the right. */
  private outline(index: number): string {
    const { width, height, cells } = this;
    const has = (x: number, y: number) =>
      x >= 0 && y >= 0 && x < width && y < height && cells[y * width + x] === index;
    const corner = (x: number, y: number) => y * (width + 1) + x;
    // Maps a corner to the corners its edges lead to. There are two where cells of this colour
    // touch only diagonally, so a single value would lose an edge.
    const next = new Map<number, number[]>();
    const add = (from: number, to: number) => next.set(from, [...(next.get(from) ?? []), to]);
    for (let y = 0; y < height; y++) {
      for (let x = 0; x < width; x++) {
        if (!has(x, y)) continue;
        if (!has(x, y - 1)) add(corner(x, y), corner(x + 1, y));
        if (!has(x + 1, y)) add(corner(x + 1, y), corner(x + 1, y + 1));
        if (!has(x, y + 1)) add(corner(x + 1, y + 1), corner(x, y + 1));
        if (!has(x - 1, y)) add(corner(x, y + 1), corner(x, y));
      }
    }
    let path = "";
    for (const start of next.keys()) {
      while (next.get(start)?.length) path += this.loop(start, next);
    }
    return path;
  }

  private loop(start: number, next: Map<number, number[]>): string {
    const row = this.width + 1;
    let path = `M${start % row} ${Math.floor(start / row)}`;
    let at = start;
    let step = 0;
    let run = 0;
    const write = () => {
      // Neighbouring corners in a row differ by 1 and those in a column by `width + 1`, so the
      // step gives the direction.
      if (run > 0) path += Math.abs(step) === 1 ? `h${step * run}` : `v${Math.sign(step) * run}`;
    };
    do {
      const to = next.get(at)!.pop()!;
      if (to - at !== step) {
        write();
        run = 0;
        step = to - at;
      }
      run++;
      at = to;
    } while (at !== start);
    // The last run is not written, because `z` draws that straight line back to the start. One
    // cell at the origin gives `M0 0h1v1h-1z`.
    return `${path}z`;
  }
}
