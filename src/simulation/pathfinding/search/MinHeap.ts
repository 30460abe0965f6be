/**
 * A binary heap of node ids. Priorities are whole numbers, rounded to 32-bit floats.
 * Don't change the comparisons: they decide which of two equal priorities is returned first, and so
 * which path a ship takes.
 */
export class MinHeap {
  size = 0;
  /** Two values for each entry: its priority and its node. */
  private entries: Int32Array;

  constructor(private capacity: number) {
    this.entries = new Int32Array(2 * capacity);
  }

  isEmpty(): boolean {
    return this.size === 0;
  }

  clear(): void {
    this.size = 0;
  }

  push(node: number, priority: number): void {
    if (this.size >= this.capacity) this.grow();
    const { entries } = this;
    const stored = Math.fround(priority) | 0;
    let hole = this.size++;
    while (hole > 0) {
      const parent = (hole - 1) >> 1;
      const above = entries[2 * parent];
      if (above <= stored) break;
      entries[2 * hole] = above;
      entries[2 * hole + 1] = entries[2 * parent + 1];
      hole = parent;
    }
    entries[2 * hole] = stored;
    entries[2 * hole + 1] = node;
  }

  /** The heap must not be empty. */
  pop(): number {
    const { entries } = this;
    const top = entries[1];
    const size = --this.size;
    const priority = entries[2 * size];
    const node = entries[2 * size + 1];
    let hole = 0;
    for (let child = 1; child < size; child = 2 * hole + 1) {
      // Adds 1 if the second child is lower. An unpredictable branch would be slower. If there
      // is no second child, this reads the last entry, which is still in the array.
      child += (entries[2 * child + 2] - entries[2 * child]) >>> 31;
      const below = entries[2 * child];
      if (below >= priority) break;
      entries[2 * hole] = below;
      entries[2 * hole + 1] = entries[2 * child + 1];
      hole = child;
    }
    entries[2 * hole] = priority;
    entries[2 * hole + 1] = node;
    return top;
  }

  private grow(): void {
    console.error(
      `MinHeap capacity exceeded (${this.capacity}). Resizing, but this indicates a bug. Please investigate.`,
    );
    this.capacity = Math.max(1, this.capacity * 2);
    const { entries } = this;
    this.entries = new Int32Array(2 * this.capacity);
    this.entries.set(entries);
  }
}
