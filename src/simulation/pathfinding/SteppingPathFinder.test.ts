/*
 * Drives the stepper with a fake finder over a row of numbers and counts the calls that reach it.
 * The counts matter as much as the steps: they show when a path is reused and when it is searched
 * again. Single tests replace one result of the fake to get paths that it wouldn't return itself.
 */
import { expect, test, vi } from "vitest";
import { PathStatus, type TilePathFinder } from "./PathFinder";
import { SteppingPathFinder } from "./SteppingPathFinder";

const { NEXT, COMPLETE, NOT_FOUND } = PathStatus;

/** Nodes are numbers in a row. No path leads to 99. */
function rowStepper() {
  // Returns all numbers from the start to the goal, so 1 to 4 gives 1, 2, 3, 4. Of several starts
  // it takes the first.
  const findPath = vi.fn((from: number | readonly number[], to: number): Uint32Array | null => {
    const start = typeof from === "number" ? from : from[0];
    return to === 99 ? null : Uint32Array.from({ length: to - start + 1 }, (_, i) => start + i);
  });
  const stepper = new SteppingPathFinder({ findPath } satisfies TilePathFinder, {
    isValidRef: (node) => node >= 0,
    manhattanDist: (a, b) => Math.abs(a - b),
  });
  return { stepper, findPath };
}

test("searches once and leads to the goal", () => {
  const { stepper, findPath } = rowStepper();
  expect(stepper.next(1, 3)).toEqual({ status: NEXT, node: 2 });
  expect(stepper.next(2, 3)).toEqual({ status: NEXT, node: 3 });
  expect(stepper.next(3, 3)).toEqual({ status: COMPLETE, node: 3 });
  expect(findPath).toHaveBeenCalledTimes(1);
});

test("searches again if the goal changes or the unit leaves the path", () => {
  const { stepper, findPath } = rowStepper();
  stepper.next(1, 5);
  expect(stepper.next(2, 6)).toEqual({ status: NEXT, node: 3 });
  // After the step to 3 the stepper expects the unit there. A second call from 2 means that it has
  // left the path, hence the third search.
  expect(stepper.next(2, 6)).toEqual({ status: NEXT, node: 3 });
  expect(findPath.mock.calls).toEqual([
    [1, 5],
    [2, 6],
    [2, 6],
  ]);
});

test("returns the remaining path without another search", () => {
  const { stepper, findPath } = rowStepper();
  expect(stepper.remainingPath(1, 4)).toEqual(Uint32Array.of(1, 2, 3, 4));
  // Follows the path that `remainingPath` has just searched, so the count stays at one.
  stepper.next(1, 4);
  expect(stepper.remainingPath(2, 4)).toEqual(Uint32Array.of(2, 3, 4));
  expect(stepper.next(2, 4)).toEqual({ status: NEXT, node: 3 });
  expect(findPath).toHaveBeenCalledTimes(1);
  // This path doesn't begin at the unit's tile 1, so `remainingPath` puts that tile in front.
  findPath.mockReturnValueOnce(Uint32Array.of(7, 8));
  expect(stepper.remainingPath(1, 8)).toEqual(Uint32Array.of(1, 7, 8));
  expect([stepper.remainingPath(1, 99), stepper.remainingPath(-1, 3)]).toEqual([null, null]);
});

test("returns the first node of a path that doesn't begin at the unit", () => {
  const { stepper, findPath } = rowStepper();
  findPath.mockReturnValueOnce(Uint32Array.of(7, 8));
  expect(stepper.next(1, 8)).toEqual({ status: NEXT, node: 7 });
});

test("returns every node of a long path with many turns", () => {
  const { stepper, findPath } = rowStepper();
  // The first 40 steps use only the strides 50 and 1, but are more than the 30 that can be stored
  // at once. The 7 is a third stride and ends a stored run early. The last three steps go
  // backwards, so strides must keep their sign.
  const strides = [...Array.from({ length: 40 }, (_, i) => (i % 3 === 0 ? 50 : 1)), 7, -1, -50, -1];
  const path = [1];
  for (const stride of strides) path.push(path[path.length - 1] + stride);
  findPath.mockReturnValueOnce(Uint32Array.from(path));
  const goal = path[path.length - 1];
  const walked = [path[0]];
  // The push runs after the body, so it adds the node just reached.
  for (let node = path[0]; node !== goal; walked.push(node)) {
    const step = stepper.next(node, goal);
    if (step.status !== NEXT) throw new Error(`no step from ${node}`);
    node = step.node;
  }
  expect(walked).toEqual(path);
  expect(findPath).toHaveBeenCalledTimes(1);
});

test("has arrived at its own tile once the goal is near enough", () => {
  const { stepper, findPath } = rowStepper();
  // The distance is exactly 3, which already counts as arrived, and no search is made. From 1 to 5
  // it is 4, which causes the only search.
  expect(stepper.next(1, 4, 3)).toEqual({ status: COMPLETE, node: 1 });
  expect(stepper.next(1, 5, 3)).toEqual({ status: NEXT, node: 2 });
  expect(findPath).toHaveBeenCalledTimes(1);
});

test("searches again after a search that failed or threw an error", () => {
  const complain = vi.spyOn(console, "error").mockImplementation(() => {});
  const { stepper, findPath } = rowStepper();
  const failure = new Error("no map");
  findPath.mockImplementationOnce(() => {
    throw failure;
  });
  // The first search throws and the second finds nothing, yet both give the same status. No path
  // is kept after either, so the same request searches again.
  expect(stepper.next(1, 99)).toEqual({ status: NOT_FOUND });
  expect(complain).toHaveBeenCalledWith("PathFinder threw an error during findPath", failure);
  expect(stepper.next(1, 99)).toEqual({ status: NOT_FOUND });
  expect(findPath).toHaveBeenCalledTimes(2);
  complain.mockRestore();
});

test("searches only if one of the starts is valid", () => {
  const { stepper, findPath } = rowStepper();
  expect(stepper.next(-1, 3)).toEqual({ status: NOT_FOUND });
  expect(stepper.findPath([-1, -2], 3)).toBeNull();
  expect(findPath).not.toHaveBeenCalled();
  // One valid start is enough, and the finder gets the whole list, including -2.
  expect(stepper.findPath([2, -2], 3)).toEqual(Uint32Array.of(2, 3));
});
