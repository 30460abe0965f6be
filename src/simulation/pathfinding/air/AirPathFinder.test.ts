/*
 * Checks the paths of `AirPathFinder` on a blank map: straight lines, minimal length, and the same
 * result for the same tick.
 */
import { expect, test } from "vitest";
import { GameMap } from "../../board/GameMap";
import { AirPathFinder } from "./AirPathFinder";

const width = 100;
const map = new GameMap(width, 80, new Uint8Array(width * 80), 0);
/**
 * The object inherits the methods of the shared map and adds its own `ticks`, so finders for
 * different ticks need no full game.
 */
const finderAt = (tick: number) =>
  new AirPathFinder(Object.assign(Object.create(map), { ticks: () => tick }));

test("flies straight if the goal is in the same row or column", () => {
  expect(finderAt(1).findPath(5, 5)).toEqual(Uint32Array.of(5));
  expect(finderAt(1).findPath(5, 8)).toEqual(Uint32Array.of(5, 6, 7, 8));
  expect(finderAt(1).findPath(3 * width, 0)).toEqual(Uint32Array.of(300, 200, 100, 0));
});

test("takes a random path of minimal length, which depends only on the tick", () => {
  const [from, to] = [map.ref(90, 5), map.ref(60, 70)];
  const path = finderAt(7).findPath(from, to);
  // The distance is 30 columns plus 65 rows, so the path has 96 tiles with the start.
  expect(path).toHaveLength(1 + map.manhattanDist(from, to));
  expect(path.at(-1)).toBe(to);
  expect(finderAt(7).findPath(from, to)).toEqual(path);
  expect(finderAt(8).findPath(from, to)).not.toEqual(path);
  expect(() => finderAt(7).findPath([from], to)).toThrow(
    "AirPathFinder does not support multiple start points",
  );
});
