/*
 * Checks the shape of the arc through its two inner control points, and then a whole flight along
 * it. The flight test compares the steps of `next` with the tiles of `findPath`, which must agree
 * in number and order.
 */
import { expect, test } from "vitest";
import { GameMap } from "../../board/GameMap";
import { PathStatus } from "../PathFinder";
import { ParabolaUniversalPathFinder } from "./ParabolaUniversalPathFinder";

const map = new GameMap(500, 400, new Uint8Array(500 * 400), 0);
const at = (x: number, y: number) => map.ref(x, y);

// All arcs start at x = 100. A length of 30 would give a height of 10, so the minimum of 50
// applies and 200 becomes 150. A length of 300 gives 100. At y = 20 that would end at -80, which
// is clamped to 0.
test.each([
  { name: "a short arc has the minimum height", to: 130, y: 200, options: {}, p1: 150, p2: 150 },
  {
    name: "the height of a long arc is a third of its length",
    to: 400,
    y: 200,
    options: {},
    p1: 100,
    p2: 100,
  },
  {
    name: "an arc can bend down",
    to: 400,
    y: 200,
    options: { directionUp: false },
    p1: 300,
    p2: 300,
  },
  { name: "an arc stays on the map", to: 400, y: 20, options: {}, p1: 0, p2: 0 },
  {
    name: "a path without height is straight",
    to: 400,
    y: 200,
    options: { distanceBasedHeight: false },
    p1: 200,
    p2: 200,
  },
])("$name", ({ to, y, options, p1, p2 }) => {
  const curve = new ParabolaUniversalPathFinder(map, options).createCurve(at(100, y), at(to, y));
  expect([curve.p1.y, curve.p2.y]).toEqual([p1, p2]);
  expect(curve.p1.x).toBe(100 + (to - 100) / 4);
});

test("follows the arc at the given speed and reports the arrival", () => {
  const [from, to] = [at(100, 200), at(400, 250)];
  const flight = new ParabolaUniversalPathFinder(map, { increment: 4 });
  const arc = flight.findPath(from, to);
  expect([arc[0], arc.at(-1)]).toEqual([from, to]);

  const points = flight.createCurve(from, to).getAllPoints();
  // After `slice(1)`, index `i` refers to the point before the current one, so the sum runs over
  // all neighboring pairs.
  const length = points
    .slice(1)
    .reduce((sum, { x, y }, i) => sum + Math.hypot(x - points[i].x, y - points[i].y), 0);
  let calls = 0;
  for (let step = flight.next(from, to, 4); step.status === PathStatus.NEXT; calls++) {
    expect(step.node).toBe(arc[flight.currentIndex()]);
    step = flight.next(from, to, 4);
  }
  // The call that reports the arrival isn't counted. The arc therefore has one point for each
  // counted call, plus the start and the goal.
  expect(calls).toBe(Math.floor(length / 4));
  // SAM launchers aim with the arc, and expect the nuke to pass one point per tick.
  expect(arc).toHaveLength(calls + 2);
  expect(flight.next(from, to, 4)).toEqual({ status: PathStatus.COMPLETE, node: to });

  // Another goal makes the finder create a new curve, so the finished flight starts again.
  expect(flight.next(from, at(300, 300), 4).status).toBe(PathStatus.NEXT);
  expect(() => flight.findPath([from], to)).toThrow(
    "ParabolaUniversalPathFinder does not support multiple start points",
  );
});
