import { expect, test, vi } from "vitest";
import { MinHeap } from "./MinHeap";

function drain(heap: MinHeap): number[] {
  const nodes: number[] = [];
  while (!heap.isEmpty()) nodes.push(heap.pop());
  return nodes;
}

// Nodes are the indexes of the list, so node 3 has the lowest priority, 1.
test("returns the lowest priority first, and equal ones in a fixed order", () => {
  const heap = new MinHeap(8);
  for (const [node, priority] of [5, 3, 9, 1, 7].entries()) heap.push(node, priority);
  expect(drain(heap)).toEqual([3, 1, 0, 4, 2]);

  for (const node of [1, 2, 3]) heap.push(node, 5);
  // When node 1 leaves, the last entry, node 3, fills the root. It stays there because node 2 is
  // not lower.
  expect(drain(heap)).toEqual([1, 3, 2]);
});

test("treats priorities as equal if they are equal as 32-bit floats", () => {
  const heap = new MinHeap(2);
  // A 32-bit float can't hold 2 ** 24 + 1 and rounds it to 2 ** 24, so node 1 stays in front.
  heap.push(1, 2 ** 24 + 1);
  heap.push(2, 2 ** 24);
  expect(drain(heap)).toEqual([1, 2]);
});

test("grows beyond its capacity, and logs an error", () => {
  const logError = vi.spyOn(console, "error").mockImplementation(() => {});
  const heap = new MinHeap(2);
  // The third push doubles the capacity to 4, hence a single error.
  for (const node of [3, 1, 2]) heap.push(node, node);
  expect(drain(heap)).toEqual([1, 2, 3]);
  expect(logError).toHaveBeenCalledExactlyOnceWith(
    "MinHeap capacity exceeded (2). Resizing, but this indicates a bug. Please investigate.",
  );
  logError.mockRestore();
});
