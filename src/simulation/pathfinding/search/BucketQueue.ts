const NONE = -1;
const INITIAL_ENTRIES = 1024;

/**
 * A priority queue for whole numbers. Each priority has a bucket: a stack of nodes, so that of
 * equal priorities the last one pushed is returned first. All priorities above the maximum share
 * the last bucket.
 */
export class BucketQueue {
  size = 0;
  private readonly maxBucket: number;
  /** The top entry of each bucket. */
  private readonly tops: Int32Array;
  private minBucket: number;
  private nodes = new Int32Array(INITIAL_ENTRIES);
  /** For each entry, the next lower one in its bucket. */
  private below = new Int32Array(INITIAL_ENTRIES);
  private used = 0;

  constructor(maxPriority: number) {
    this.maxBucket = maxPriority + 1;
    this.minBucket = this.maxBucket;
    this.tops = new Int32Array(this.maxBucket).fill(NONE);
  }

  isEmpty(): boolean {
    return this.size === 0;
  }

  clear(): void {
    this.tops.fill(NONE);
    this.minBucket = this.maxBucket;
    this.size = 0;
    this.used = 0;
  }

  push(node: number, priority: number): void {
    const bucket = Math.min(Math.trunc(priority), this.maxBucket - 1);
    if (this.used === this.nodes.length) this.grow();
    const entry = this.used++;
    this.nodes[entry] = node;
    this.below[entry] = this.tops[bucket];
    this.tops[bucket] = entry;
    this.size++;
    if (bucket < this.minBucket) this.minBucket = bucket;
  }

  /** Returns -1 if the queue is empty. */
  pop(): number {
    const { tops, maxBucket } = this;
    for (; this.minBucket < maxBucket; this.minBucket++) {
      const entry = tops[this.minBucket];
      if (entry !== NONE) {
        tops[this.minBucket] = this.below[entry];
        this.size--;
        return this.nodes[entry];
      }
    }
    return NONE;
  }

  private grow(): void {
    const { nodes, below } = this;
    this.nodes = new Int32Array(nodes.length * 2);
    this.nodes.set(nodes);
    this.below = new Int32Array(below.length * 2);
    this.below.set(below);
  }
}
