/*
 * Checks which arcs of a circle with radius 10 stay outside its neighbours, from no overlap to
 * full cover. An arc that crosses angle 0 is expected as two pieces.
 */
import { expect, it } from "vitest";
import { type Circle, uncoveredArcs } from "./uncoveredArcs";

const TURN = 2 * Math.PI;
const circle: Circle = { x: 0, y: 0, r: 10 };

it.each<[name: string, others: Circle[], arcs: [number, number][]]>([
  ["alone", [], [[0, TURN]]],
  ["that touches another circle", [{ x: 20, y: 0, r: 10 }], [[0, TURN]]],
  ["around a smaller circle", [{ x: 0, y: 0, r: 5 }], [[0, TURN]]],
  ["inside a larger circle", [{ x: 3, y: 0, r: 13 }], []],
  ["behind a circle on the right", [{ x: 10, y: 0, r: 10 }], [[TURN / 6, (TURN * 5) / 6]]],
  [
    "behind two circles that overlap",
    [
      { x: 10, y: 0, r: 10 },
      { x: 0, y: 10, r: 10 },
    ],
    [[(TURN * 5) / 12, (TURN * 5) / 6]],
  ],
  [
    "behind a circle on the left",
    [{ x: -10, y: 0, r: 10 }],
    [
      [0, TURN / 3],
      [(TURN * 2) / 3, TURN],
    ],
  ],
])("finds the uncovered arcs of a circle %s", (_, others, arcs) => {
  // The circle is in the list too, which shows that it doesn't cover itself. Angles are compared
  // approximately because they come from trigonometric functions.
  expect(uncoveredArcs(circle, [circle, ...others])).toEqual(
    arcs.map((arc) => arc.map((angle) => expect.closeTo(angle))),
  );
});
