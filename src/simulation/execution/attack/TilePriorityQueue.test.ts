/*
 * Checks the order in which the queue returns tiles, both across priorities and among equal ones.
 */
import { expect, it } from "vitest";
import { SeededRandom } from "../../basics/SeededRandom";
import { TilePriorityQueue } from "./TilePriorityQueue";

it("returns the lowest priority first, also after it has grown", () => {
  const queue = new TilePriorityQueue();
  const random = new SeededRandom(1);
  // 3000 entries exceed the capacities of 1024 and 2048, so the queue grows twice.
  const priorities = Array.from({ length: 3000 }, () => random.nextInt(0, 500));
  priorities.forEach((priority, tile) => {
    queue.enqueue(tile, priority);
  });
  const order = priorities.map(() => priorities[queue.dequeue()]);
  expect(order).toEqual([...priorities].sort((a, b) => a - b));
  expect(() => queue.dequeue()).toThrow("heap empty");
});

it("returns equal priorities in the order that all recorded matches depend on", () => {
  const queue = new TilePriorityQueue();
  const priorities = [3, 1, 2, 1, 3, 2, 1, 1];
  priorities.forEach((priority, tile) => {
    queue.enqueue(tile, priority);
  });
  // Tiles 1, 3, 6 and 7 share priority 1, yet 7 comes before 6, so ties don't follow the order of
  // insertion.
  expect(priorities.map(() => queue.dequeue())).toEqual([1, 3, 7, 6, 2, 5, 0, 4]);
});
