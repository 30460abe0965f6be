import { expect, test } from "vitest";
import { BucketQueue } from "./BucketQueue";

// A maximum of 10 gives buckets 0 to 10. Priority 4.9 is cut to 4, so node 2 lies on top of node
// 1, and 99 shares bucket 10 with node 3.
test("returns the lowest priority first, and of equal priorities the last one pushed", () => {
  const queue = new BucketQueue(10);
  queue.push(1, 4);
  queue.push(2, 4.9);
  queue.push(3, 10);
  queue.push(4, 99);
  expect([queue.pop(), queue.pop()]).toEqual([2, 1]);
  queue.push(5, 0);
  expect([queue.pop(), queue.pop(), queue.pop(), queue.pop()]).toEqual([5, 4, 3, -1]);
});

test("is empty after `clear`, and holds any number of nodes", () => {
  const queue = new BucketQueue(3);
  queue.push(7, 1);
  queue.clear();
  expect(queue.isEmpty()).toBe(true);
  // The 5000 entries outgrow the first arrays of 1024.
  for (let node = 0; node < 5000; node++) queue.push(node, node % 2);
  expect([queue.pop(), queue.size]).toEqual([4998, 4999]);
});
