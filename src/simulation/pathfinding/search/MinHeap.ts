/**
 * A binary heap of node ids. Priorities are kept, and compared, as 32-bit
 * floats. Which of two equal priorities comes out first is part of every path,
 * so the order of the comparisons must stay as it is.
 */
export class MinHeap {
  size = 0;
  private heap: Int32Array;
  private priorities: Float32Array;

  constructor(private capacity: number) {
    this.heap = new Int32Array(capacity);
    this.priorities = new Float32Array(capacity);
  }

  isEmpty(): boolean {
    return this.size === 0;
  }

  clear(): void {
    this.size = 0;
  }

  push(node: number, priority: number): void {
    if (this.size >= this.capacity) this.grow();
    const { heap, priorities } = this;
    const stored = Math.fround(priority);
    let hole = this.size++;
    while (hole > 0) {
      const parent = (hole - 1) >> 1;
      const above = priorities[parent];
      if (above <= stored) break;
      heap[hole] = heap[parent];
      priorities[hole] = above;
      hole = parent;
    }
    heap[hole] = node;
    priorities[hole] = stored;
  }

  /** Only for a heap that is not empty. */
  pop(): number {
    const { heap, priorities } = this;
    const top = heap[0];
    const size = --this.size;
    const node = heap[size];
    const priority = priorities[size];
    let hole = 0;
    for (let child = 1; child < size; child = 2 * hole + 1) {
      if (child + 1 < size && priorities[child + 1] < priorities[child]) child++;
      if (priorities[child] >= priority) break;
      heap[hole] = heap[child];
      priorities[hole] = priorities[child];
      hole = child;
    }
    heap[hole] = node;
    priorities[hole] = priority;
    return top;
  }

  private grow(): void {
    console.error(
      `MinHeap capacity exceeded (${this.capacity}). Resizing, but this indicates a bug. Please investigate.`,
    );
    this.capacity = Math.max(1, this.capacity * 2);
    const { heap, priorities } = this;
    this.heap = new Int32Array(this.capacity);
    this.heap.set(heap);
    this.priorities = new Float32Array(this.capacity);
    this.priorities.set(priorities);
  }
}
