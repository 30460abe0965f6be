/*
 * Checks the tile queue, the map grid, the row labels and the terrain shading through plain calls,
 * without a canvas. The shading functions are generators, so `finish` runs them to their end
 * before single pixels are examined. The queue's order is random but seeded, so a run gives the
 * same result each time.
 */
import { expect, it } from "vitest";
import { drawnMap } from "../../../simulation/testing/drawnMaps";
import { Color } from "../../session/colors/Color";
import { computeGridDimensions, rowLabel } from "./gridDimensions";
import { type Shade, shadeLand, shadeSea } from "./shadeTerrain";
import { TileQueue } from "./TileQueue";

it("queues each tile once, by tick, and in random order within a tick", () => {
  const queue = new TileQueue(10_000);
  const popped: number[] = [];
  const tick = (number: number) => {
    for (let i = 0; i < 3000; i++) queue.push((number - 1) * 2000 + i, number);
  };
  tick(1);
  // 500 tiles of the first tick leave the queue before the second tick.
  for (let i = 0; i < 500; i++) popped.push(queue.pop());
  // Pushes tiles 2000 to 4999. The queue's array has grown to 4096 places by now and fills up
  // again here, so the 500 places freed at its front are dropped and the start of the tick has to
  // shift with them.
  tick(2);
  while (queue.size > 0) popped.push(queue.pop());

  const first = popped.slice(0, 3000);
  expect(first).not.toEqual([...first].sort((a, b) => a - b));
  expect(new Set(first)).toEqual(new Set(Array.from({ length: 3000 }, (_, tile) => tile)));
  // The second tick repeats 1000 tiles. Only those that had left the queue are added again.
  const again = first.slice(0, 500).filter((tile) => tile >= 2000).length;
  expect(popped).toHaveLength(5000 + again);
});

// In the second case, cells of 50 / 10 = 5 tiles would need 200 columns. The limit of 50 makes
// them 1000 / 50 = 20 tiles wide, which leaves two full rows and a third of 10.
it.each([
  { size: [2000, 1000], cellSize: 100, rows: 10, cols: 20, lastRowHeight: 100 },
  { size: [1000, 50], cellSize: 20, rows: 3, cols: 50, lastRowHeight: 10 },
  { size: [1050, 1000], cellSize: 95.4545, rows: 11, cols: 11, lastRowHeight: 45.4545 },
])("divides a map of $size into squares", ({ size: [width, height], ...expected }) => {
  const { cellSize, rows, cols, lastRowHeight } = computeGridDimensions(width, height);
  expect({ rows, cols }).toEqual({ rows: expected.rows, cols: expected.cols });
  expect(cellSize).toBeCloseTo(expected.cellSize, 3);
  expect(lastRowHeight).toBeCloseTo(expected.lastRowHeight, 3);
});

it("labels the rows after Z with several letters", () => {
  // For 702, the remainders give A each time, as n goes from 702 to 26 to 0.
  expect([0, 25, 26, 27, 701, 702].map(rowLabel)).toEqual(["A", "Z", "AA", "AB", "ZZ", "AAA"]);
});

/**
 * A `for...of` loop would drop the generator's return value, which is the image.
 */
function finish<Result>(steps: Generator<void, Result>): Result {
  for (;;) {
    const { done, value } = steps.next();
    if (done) return value;
  }
}

it("lights the slopes that face the upper left, and deepens the sea away from the land", () => {
  const land = "....^^^^^^^^....................";
  const ground = drawnMap(...Array(64).fill("~".repeat(360) + land));
  const opacityAt = ({ cell, width, pixels }: Shade, x: number) =>
    pixels[4 * (Math.floor(32 / cell) * width + Math.floor(x / cell)) + 3];
  const toneAt = ({ cell, width, pixels }: Shade, x: number) =>
    pixels[4 * (Math.floor(32 / cell) * width + Math.floor(x / cell))];

  const relief = finish(shadeLand(ground));
  expect(opacityAt(relief, 384)).toBe(0);
  expect(toneAt(relief, 362)).toBe(255);
  expect(toneAt(relief, 374)).toBeLessThan(50);

  const sea = finish(shadeSea(ground, { color: new Color(0, 0, 80), opacity: 0.5 }));
  // The left edge is far from the land, although in memory it follows the end of the row above.
  expect(opacityAt(sea, 0)).toBe(128);
  // Eight cells of 8 tiles from the land: (64 - 10) / 190 = 0.28, which the curve raises to 0.49,
  // so the opacity is about 62.
  expect(opacityAt(sea, 300)).toBeLessThan(100);
  expect(opacityAt(sea, 355)).toBeLessThan(20);
});
