/*
 * Measures how deep each tile lies inside a shape or how far outside of it. It finds squared
 * distances twice, to the nearest tile outside and to the nearest inside, and joins the two into
 * one signed field. Each search sweeps all columns and then all rows of one shared grid.
 */
import { Field } from "./Field";

/**
 * Stands for "no target yet". It must be finite, since subtracting two infinities would give NaN
 * in the sweep.
 */
const far = 1e12;

/**
 * The distance from every tile to the border of a shape, positive inside and negative outside.
 * The method of Felzenszwalb and Huttenlocher: lower envelopes of parabolas, by columns, then rows.
 */
export function signedDistance(width: number, height: number, inside: Uint8Array): Field {
  const toOutside = squaredDistance(width, height, (tile) => !inside[tile]);
  const toInside = squaredDistance(width, height, (tile) => inside[tile] !== 0);
  const result = new Field(width, height);
  for (let tile = 0; tile < result.values.length; tile++) {
    // The half tile puts the border between tiles: neighbours on its two sides get 0.5 and -0.5.
    result.values[tile] = inside[tile]
      ? Math.sqrt(toOutside[tile]) - 0.5
      : 0.5 - Math.sqrt(toInside[tile]);
  }
  return result;
}

function squaredDistance(
  width: number,
  height: number,
  isTarget: (tile: number) => boolean,
): Float64Array {
  const grid = new Float64Array(width * height);
  for (let tile = 0; tile < grid.length; tile++) {
    grid[tile] = isTarget(tile) ? 0 : far;
  }
  const maxLength = Math.max(width, height);
  const values = new Float64Array(maxLength);
  const apex = new Int32Array(maxLength);
  const crossing = new Float64Array(maxLength + 1);

  const sweep = (start: number, step: number, length: number) => {
    for (let i = 0; i < length; i++) {
      values[i] = grid[start + i * step];
    }
    let last = 0;
    apex[0] = 0;
    crossing[0] = -Infinity;
    crossing[1] = Infinity;
    for (let i = 1; i < length; i++) {
      let intersection = 0;
      // Drops parabolas that the new one hides. The search ends at the latest at the first, whose
      // crossing is -Infinity.
      for (;;) {
        const j = apex[last];
        // From here on, the parabola of i is the lower one. With equal values at 0 and 4, this is
        // 16 / 8 = 2, halfway.
        intersection = (values[i] + i * i - values[j] - j * j) / (2 * (i - j));
        if (intersection > crossing[last]) {
          break;
        }
        last--;
      }
      last++;
      apex[last] = i;
      crossing[last] = intersection;
      crossing[last + 1] = Infinity;
    }
    for (let i = 0, k = 0; i < length; i++) {
      while (crossing[k + 1] < i) {
        k++;
      }
      const j = apex[k];
      grid[start + i * step] = (i - j) * (i - j) + values[j];
    }
  };

  for (let x = 0; x < width; x++) {
    sweep(x, width, height);
  }
  // Rows must start from the finished column distances, to which they add the horizontal part.
  for (let y = 0; y < height; y++) {
    sweep(y * width, 1, width);
  }
  return grid;
}
