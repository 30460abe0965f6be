/**
 * Stores one number per tile, row by row at y * width + x, and can read it at fractional
 * positions. Resizing samples the old grid through that interpolation, while blurring chains
 * running averages along rows and columns. Both return a new field and leave the original values
 * as they are.
 */
export type Surface = (x: number, y: number) => number;

/** A number for every tile of a grid. */
export class Field {
  readonly values: Float32Array;

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.values = new Float32Array(width * height);
  }

  static draw(width: number, height: number, surface: Surface): Field {
    const field = new Field(width, height);
    for (let y = 0, at = 0; y < height; y++) {
      for (let x = 0; x < width; x++, at++) {
        field.values[at] = surface(x, y);
      }
    }
    return field;
  }

  /** Interpolates between tiles. Outside of the grid, it returns the value at the nearest edge. */
  at(x: number, y: number): number {
    const px = Math.min(Math.max(x, 0), this.width - 1);
    const py = Math.min(Math.max(y, 0), this.height - 1);
    // Stops one tile before the edge so that i + 1 stays in the same row. With width 10 and x = 9,
    // left is 8 and u is 1, which gives exactly the last tile. Both sides of the grid must
    // therefore be at least 2.
    const left = Math.min(Math.floor(px), this.width - 2);
    const top = Math.min(Math.floor(py), this.height - 2);
    const u = px - left;
    const v = py - top;
    const i = top * this.width + left;
    const upper = this.values[i] * (1 - u) + this.values[i + 1] * u;
    const lower = this.values[i + this.width] * (1 - u) + this.values[i + this.width + 1] * u;
    return upper * (1 - v) + lower * v;
  }

  /** The same values on a grid of another size. */
  resized(width: number, height: number): Field {
    const stepX = this.width / width;
    const stepY = this.height / height;
    // The halves align tile centres, not corners. From width 4 to 2, new tile 0 reads at 0.5,
    // midway between old tiles 0 and 1.
    return Field.draw(width, height, (x, y) =>
      this.at((x + 0.5) * stepX - 0.5, (y + 0.5) * stepY - 0.5),
    );
  }

  /** Applies three box filters, which are almost equal to a Gaussian blur. */
  blurred(radius: number): Field {
    let field: Field = this;
    for (let pass = 0; pass < 3; pass++) {
      field = field.averaged(radius, 1, this.width).averaged(radius, this.width, 1);
    }
    return field;
  }

  /**
   * Averages along rows if step is 1, otherwise along columns. Positions beyond an end repeat the
   * end value, so edges don't fade towards 0.
   */
  private averaged(radius: number, step: number, rowStep: number): Field {
    const result = new Field(this.width, this.height);
    const length = step === 1 ? this.width : this.height;
    const rows = step === 1 ? this.height : this.width;
    const share = 1 / (2 * radius + 1);
    for (let row = 0; row < rows; row++) {
      const start = row * rowStep;
      const value = (i: number) => this.values[start + Math.min(Math.max(i, 0), length - 1) * step];
      let sum = 0;
      for (let i = -radius; i <= radius; i++) {
        sum += value(i);
      }
      for (let i = 0; i < length; i++) {
        result.values[start + i * step] = sum * share;
        // Slides the window by one tile, so the cost per tile doesn't grow with the radius.
        sum += value(i + radius + 1) - value(i - radius);
      }
    }
    return result;
  }
}
