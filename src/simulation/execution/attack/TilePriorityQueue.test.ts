import { expect, it } from "vitest";
import { SeededRandom } from "../../basics/SeededRandom";
import { TilePriorityQueue } from "./TilePriorityQueue";

it("gives the lowest priority first, also after it has grown", () => {
  const queue = new TilePriorityQueue();
  const random = new SeededRandom(1);
  const priorities = Array.from({ length: 3000 }, () => random.nextInt(0, 500));
  priorities.forEach((priority, tile) => {
    queue.enqueue(tile, priority);
  });
  const order = priorities.map(() => priorities[queue.dequeue()]);
  expect(order).toEqual([...priorities].sort((a, b) => a - b));
  expect(() => queue.dequeue()).toThrow("heap empty");
});

it("compares a new priority before it rounds it", () => {
  const queue = new TilePriorityQueue();
  // As a 32-bit float, 0.1 is a little more than as a 64-bit one.
  queue.enqueue(1, 0.1);
  queue.enqueue(2, 0.1);
  expect([queue.dequeue(), queue.dequeue()]).toEqual([2, 1]);
});
