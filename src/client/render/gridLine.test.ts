/*
 * Checks the cells and the size of lines in several directions. The lists leave out the end cell,
 * because `increment` answers true there; a line from a cell to itself thus walks no cells but has
 * size 1.
 */
import { expect, it } from "vitest";
import { BresenhamLine, type GridPoint } from "./gridLine";

it.each([
  ["from a cell to itself", [4, 4], [4, 4], []],
  [
    "along a row",
    [0, 0],
    [3, 0],
    [
      [0, 0],
      [1, 0],
      [2, 0],
    ],
  ],
  [
    "diagonally",
    [0, 0],
    [2, 2],
    [
      [0, 0],
      [1, 1],
    ],
  ],
  [
    "steeply",
    [0, 0],
    [1, 3],
    [
      [0, 0],
      [0, 1],
      [1, 2],
    ],
  ],
  [
    "to the upper left",
    [5, 2],
    [1, 0],
    [
      [5, 2],
      [4, 2],
      [3, 1],
      [2, 1],
    ],
  ],
])("walks %s", (_, start, end, cells) => {
  // `increment` moves the start object, so each line gets points of its own.
  const line = new BresenhamLine(pointOf(start), pointOf(end));
  const walked: GridPoint[] = [];
  for (let cell = line.increment(); cell !== true; cell = line.increment()) walked.push(cell);
  expect(walked).toEqual(cells.map(pointOf));
  expect(line.size()).toBe(cells.length + 1);
});

function pointOf([x, y]: number[]): GridPoint {
  return { x, y };
}
