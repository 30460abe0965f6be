import { expect, test, vi } from "vitest";
import { MinHeap } from "./MinHeap";

function drain(heap: MinHeap): number[] {
  const nodes: number[] = [];
  while (!heap.isEmpty()) nodes.push(heap.pop());
  return nodes;
}

test("gives the least priority first and settles ties by place in the heap", () => {
  const heap = new MinHeap(8);
  for (const [node, priority] of [5, 3, 9, 1, 7].entries()) heap.push(node, priority);
  expect(drain(heap)).toEqual([3, 1, 0, 4, 2]);

  for (const node of [1, 2, 3]) heap.push(node, 5);
  expect(drain(heap)).toEqual([1, 3, 2]);
});

test("priorities that are equal as 32-bit floats are ties", () => {
  const heap = new MinHeap(2);
  heap.push(1, 2 ** 24 + 1);
  heap.push(2, 2 ** 24);
  expect(drain(heap)).toEqual([1, 2]);
});

test("goes on beyond its capacity, with a complaint", () => {
  const complain = vi.spyOn(console, "error").mockImplementation(() => {});
  const heap = new MinHeap(2);
  for (const node of [3, 1, 2]) heap.push(node, node);
  expect(drain(heap)).toEqual([1, 2, 3]);
  expect(complain).toHaveBeenCalledExactlyOnceWith(
    "MinHeap capacity exceeded (2). Resizing, but this indicates a bug. Please investigate.",
  );
  complain.mockRestore();
});
