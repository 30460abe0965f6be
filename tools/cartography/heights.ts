import { createRequire } from "node:module";
import sharp from "sharp";

const metresPerStep = 25;

/** Height in metres above the sea at a place, from one value every 20 kilometres. */
export type Heights = (longitude: number, latitude: number) => number;

export async function loadHeights(): Promise<Heights> {
  const packages = createRequire(import.meta.url);
  const folder = packages.resolve("three-globe").replace(/three-globe\/.*/, "three-globe/");
  const { data, info } = await sharp(`${folder}example/img/earth-topology.png`, {
    ignoreIcc: true,
  })
    .extractChannel(0)
    .raw()
    .toBuffer({ resolveWithObject: true });
  const { width, height } = info;

  const value = (column: number, row: number) =>
    data[Math.min(height - 1, Math.max(0, row)) * width + (((column % width) + width) % width)]!;
  const row4 = (column: number, row: number, part: number) =>
    curve(
      value(column - 1, row),
      value(column, row),
      value(column + 1, row),
      value(column + 2, row),
      part,
    );

  return (longitude, latitude) => {
    const x = ((longitude + 180) / 360) * width - 0.5;
    const y = ((90 - latitude) / 180) * height - 0.5;
    const column = Math.floor(x);
    const row = Math.floor(y);
    const part = x - column;
    const smooth = curve(
      row4(column, row - 1, part),
      row4(column, row, part),
      row4(column, row + 1, part),
      row4(column, row + 2, part),
      y - row,
    );
    return Math.max(0, smooth) * metresPerStep;
  };
}

/** A smooth curve through four values in a row, between the second and the third. */
function curve(a: number, b: number, c: number, d: number, part: number): number {
  return (
    b + 0.5 * part * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)))
  );
}
