/*
 * Checks when a ship changes over to a shorter route after the water has changed. The ship first
 * follows the long way around a wall, then the wall turns to water and the test counts the steps
 * that still match the old route. A second test passes goals that are no tiles of the map.
 */
import { expect, test } from "vitest";
import { drawRows } from "../testing/drawnMaps";
import { testGame } from "../testing/testGame";
import { PathStatus } from "./PathFinder";
import { WaterPathFinder } from "./WaterPathFinder";

const WALL = 40;

test.each([0, 3])("a ship with delay %i uses a new strait after that many calls", (delay) => {
  const { game, tick } = testGame({
    map: drawRows(80, 40, (x, y) => (x >= WALL && x < WALL + 2 && y < 30 ? "." : "~")),
    config: { waterNukes: true },
  });
  const from = game.ref(20, 2);
  const to = game.ref(60, 2);
  const finder = new WaterPathFinder(game, delay);
  const oldRoute = finder.findPath(from, to)!;
  expect(Math.max(...oldRoute.map((tile) => game.y(tile)))).toBeGreaterThanOrEqual(30);

  let tile = from;
  const step = () => {
    const result = finder.next(tile, to);
    if (result.status !== PathStatus.NEXT) throw new Error(`no step from ${tile}`);
    tile = result.node;
  };
  // After 20 steps, the ship is on the way around the wall.
  for (let i = 0; i < 20; i++) step();
  for (let y = 0; y < 30; y++) {
    for (const x of [WALL, WALL + 1]) game.queueWaterConversion(game.ref(x, y));
  }
  tick();

  // Starts at -1 because the loop also counts the step that leaves the old route. With delay 3,
  // three steps stay on it and the fourth departs, so four increments give 3.
  let callsOnOldRoute = -1;
  for (let i = oldRoute.indexOf(tile); tile === oldRoute[i]; i++) {
    step();
    callsOnOldRoute++;
  }
  expect(callsOnOldRoute).toBe(delay);
});

test("finds no path to tiles outside the map", () => {
  const { game } = testGame({ map: ["~~~~"] });
  const finder = new WaterPathFinder(game);
  expect(finder.next(0, 5.5)).toEqual({ status: PathStatus.NOT_FOUND });
  expect(finder.findPath([0, 1], -1)).toBeNull();
});
