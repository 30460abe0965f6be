/*
 * Reads the heights of the whole globe from a grey picture in the `three-globe` package. A second
 * grid of the same size holds the local range of heights, and one sampler interpolates both, so
 * `at` and `roughness` take the same coordinates and return metres.
 */
import { createRequire } from "node:module";
import sharp from "sharp";

/**
 * The highest pixel value, 255, stands for 6375 m.
 */
const metresPerStep = 25;
const radian = Math.PI / 180;

/** The distance between two known heights, in kilometres. */
export const heightSpacing = 20;

export interface Heights {
  /** Metres above the sea. */
  at(longitude: number, latitude: number): number;
  /** The difference between the highest and the lowest point nearby, in metres. */
  roughness(longitude: number, latitude: number): number;
}

export async function loadHeights(): Promise<Heights> {
  const packages = createRequire(import.meta.url);
  // The resolved path leads to a file inside the package, so it is cut off after the package
  // folder.
  const folder = packages.resolve("three-globe").replace(/three-globe\/.*/, "three-globe/");
  const { data, info } = await sharp(`${folder}example/img/earth-topology.png`, {
    ignoreIcc: true,
  })
    .extractChannel(0)
    .raw()
    .toBuffer({ resolveWithObject: true });
  const { width, height } = info;
  // The first and last rows have no neighbour on one side and keep a range of 0.
  const range = new Uint8Array(data.length);
  for (let row = 1; row < height - 1; row++) {
    // Towards the poles, the columns are closer together.
    const reach = Math.round(1 / Math.cos((90 - ((row + 0.5) / height) * 180) * radian));
    for (let column = 0; column < width; column++) {
      let lowest = 255;
      let highest = 0;
      for (const y of [row - 1, row, row + 1]) {
        for (const x of [column - reach, column, column + reach]) {
          const value = data[y * width + ((x + width) % width)];
          lowest = Math.min(lowest, value);
          highest = Math.max(highest, value);
        }
      }
      range[row * width + column] = highest - lowest;
    }
  }

  const sample = (values: Uint8Array) => (longitude: number, latitude: number) => {
    // Values belong to the centres of pixels, hence the half pixel.
    const x = ((longitude + 180) / 360) * width - 0.5;
    const y = ((90 - latitude) / 180) * height - 0.5;
    const column = Math.floor(x);
    const row = Math.floor(y);
    // Rows stop at the poles, while columns wrap around the globe. The second `%` is needed
    // because the first keeps the sign of a negative column.
    const value = (dx: number, dy: number) =>
      values[
        Math.min(height - 1, Math.max(0, row + dy)) * width +
          ((((column + dx) % width) + width) % width)
      ];
    const across = (dy: number) =>
      curve(value(-1, dy), value(0, dy), value(1, dy), value(2, dy), x - column);
    const smooth = curve(across(-1), across(0), across(1), across(2), y - row);
    // The curve can dip below its values: halfway between the zeros of 100, 0, 0, 0 it gives
    // -6.25.
    return Math.max(0, smooth) * metresPerStep;
  };
  return { at: sample(data), roughness: sample(range) };
}

/** Interpolates from `b` to `c` on a smooth curve through all four values. */
function curve(a: number, b: number, c: number, d: number, part: number): number {
  return (
    b + 0.5 * part * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)))
  );
}
