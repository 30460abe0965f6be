/** A point or a cell of a tile. Points beyond an edge continue at the opposite edge. */
type Point = readonly [x: number, y: number];

const wrap = (value: number, length: number) => ((value % length) + length) % length;

/**
 * One repetition of a pattern. Each cell is on (in the second colour) or off. All drawings
 * continue at the opposite edge, so that no border is visible between two tiles.
 */
export class Tile {
  private readonly cells: Uint8Array;

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.cells = new Uint8Array(width * height);
  }

  /** Creates a tile from lines of text, in which "#" is on. */
  static fromText(text: string): Tile {
    const lines = text.trim().split(/\s+/);
    return new Tile(lines[0].length, lines.length).fill((x, y) => lines[y][x] === "#");
  }

  isOn(x: number, y: number): boolean {
    return this.cells[this.index(x, y)] === 1;
  }

  set(x: number, y: number, on = true): void {
    this.cells[this.index(x, y)] = on ? 1 : 0;
  }

  private index(x: number, y: number): number {
    return wrap(Math.round(y), this.height) * this.width + wrap(Math.round(x), this.width);
  }

  /** Turns every cell on or off. */
  fill(isOn: (x: number, y: number) => boolean): this {
    for (let y = 0; y < this.height; y++) {
      for (let x = 0; x < this.width; x++) this.set(x, y, isOn(x, y));
    }
    return this;
  }

  /** Turns on the cells for which `isOn` returns true, and does not change the others. */
  add(isOn: (x: number, y: number) => boolean): this {
    return this.fill((x, y) => this.isOn(x, y) || isOn(x, y));
  }

  cut(isOff: (x: number, y: number) => boolean): this {
    return this.fill((x, y) => this.isOn(x, y) && !isOff(x, y));
  }

  /** Draws text around a point: "#" turns a cell on, "o" turns it off, "." does not change it. */
  stamp(rows: readonly string[], x: number, y: number): this {
    const left = x - (rows[0].length >> 1);
    const top = y - (rows.length >> 1);
    rows.forEach((row, dy) => {
      [...row].forEach((mark, dx) => {
        if (mark !== ".") this.set(left + dx, top + dy, mark === "#");
      });
    });
    return this;
  }

  /** Draws the same rows twice: at the corner and in the middle of the tile. */
  halfDrop(rows: readonly string[]): this {
    return this.stamp(rows, 0, 0).stamp(rows, this.width / 2, this.height / 2);
  }

  line([x0, y0]: Point, [x1, y1]: Point, on = true): this {
    const steps = Math.max(Math.abs(x1 - x0), Math.abs(y1 - y0));
    for (let i = 0; i <= steps; i++) {
      const part = steps === 0 ? 0 : i / steps;
      this.set(x0 + (x1 - x0) * part, y0 + (y1 - y0) * part, on);
    }
    return this;
  }

  path(points: readonly Point[]): this {
    points.slice(1).forEach((point, i) => {
      this.line(points[i], point);
    });
    return this;
  }

  /** The shortest way from a point to a cell, also across the edges. */
  offset(x: number, y: number, [cx, cy]: Point): Point {
    const half = (value: number, length: number) => wrap(value + length / 2, length) - length / 2;
    return [half(x - cx, this.width), half(y - cy, this.height)];
  }

  distance(x: number, y: number, centre: Point): number {
    return Math.hypot(...this.offset(x, y, centre));
  }
}

/** Completes a symmetric drawing. `half` contains its left half and its middle column. */
export const mirrored = (half: string): string[] =>
  half
    .trim()
    .split(/\s+/)
    .map((row) => row + [...row.slice(0, -1)].reverse().join(""));
