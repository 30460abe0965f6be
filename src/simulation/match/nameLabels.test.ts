/*
 * Checks where names are placed and how large they are, on small drawn maps, and tests the search
 * for rectangles on its own.
 */
import { expect, it } from "vitest";
import { drawRows } from "../testing/drawnMaps";
import { testGame } from "../testing/testGame";
import { largestHistogramRectangle, largestLabelRectangle, placeNameLabel } from "./nameLabels";

function labelIn(map: readonly string[]) {
  const { game, players } = testGame({ map, players: { red: {} } });
  return placeNameLabel(game, players.red);
}

it("places a name in the middle of the land, as large as possible", () => {
  const country = drawRows(30, 30, (x, y) => (x < 11 && y < 11 ? "r" : "."));
  // The land is 11 tiles wide and high, so its centre is (5, 5) and the size is 11 / 3. The name
  // moves up by a third of its size: 5 - 1.22, rounded up, is 4.
  expect(labelIn(country)).toEqual({ x: 5, y: 4, size: 11 / 3 });
});

it("uses fewer sample points for large land, starting at its corner", () => {
  const country = drawRows(60, 60, (x, y) => (x >= 5 && x < 45 && y >= 7 && y < 33 ? "r" : "."));
  // The sample points have x from 4 to 44 and y from 6 to 32. The first ones are outside the land.
  expect(labelIn(country)).toEqual({ x: 27, y: 20, size: 26 / 3 });
});

it("may cover lakes and coasts, but no foreign land", () => {
  const { game, players } = testGame({
    map: drawRows(12, 9, (x, y) => (y < 3 && x > 5 ? "b" : x === 6 && y > 3 ? "=" : "r")),
    players: { red: {}, blue: {} },
  });
  // The box around red's border starts at x 5. Below blue's land, 7 columns and 6 rows are free,
  // lake included, so x is 5 + 3.5, rounded down.
  expect(placeNameLabel(game, players.red)).toEqual({ x: 8, y: 6, size: 2 });
});

it("gives a name size 0 if the land is too long", () => {
  const strip = drawRows(4100, 3, (_, y) => (y === 1 ? "r" : "."));
  // 4100 columns exceed the limit of 4096, so the grid is empty and the name stays at the corner
  // of the box.
  expect(labelIn(strip)).toEqual({ x: 0, y: 1, size: 0 });
});

it("finds the largest rectangle, the first of several", () => {
  expect(largestHistogramRectangle([2, 1, 5, 6, 2, 3])).toEqual({
    x: 2,
    y: 0,
    width: 2,
    height: 5,
  });
  const rows = ["##.##", "##.##", "....."];
  const free = Uint8Array.from(rows.join(""), (cell) => Number(cell === "#"));
  const found = largestLabelRectangle({ columns: 5, rows: 3, free });
  expect(found).toEqual({ x: 0, y: 0, width: 2, height: 2 });
});
