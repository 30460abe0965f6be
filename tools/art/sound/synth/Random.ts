/** Seeded, so that every run of the makers gives the same files. */
export class Random {
  constructor(private state: number) {}

  /** 0 up to 1 */
  next(): number {
    this.state = (this.state + 0x6d2b79f5) | 0;
    let bits = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state);
    bits = (bits + Math.imul(bits ^ (bits >>> 7), 61 | bits)) ^ bits;
    return ((bits ^ (bits >>> 14)) >>> 0) / 4294967296;
  }

  /** -1 up to 1 */
  spread(): number {
    return this.next() * 2 - 1;
  }

  between(low: number, high: number): number {
    return low + this.next() * (high - low);
  }
}
