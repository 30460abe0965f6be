const TWO_TO_32 = 0x100000000;
/** 36 to the power of 8: the number of different ids. */
const POW36_8 = 2821109907456;

/**
 * The simulation's only source of random numbers. Equal seeds, which are whole numbers, give
 * equal values on every machine. Callers must never change the number or the order of draws.
 */
export class SeededRandom {
  private a = 0;
  private b: number;
  private c: number;
  private counter = 1;

  constructor(seed: number) {
    this.b = seed | 0;
    this.c = Math.floor(seed / TWO_TO_32) | 0;
    // Consecutive seeds, such as two ticks, give similar values in the first rounds.
    for (let i = 0; i < 12; i++) this.next32();
  }

  /** A number from 0 up to, but not including, 1. */
  next(): number {
    const high = this.next32() >>> 5;
    const low = this.next32() >>> 6;
    return (high * 0x4000000 + low) / 0x20000000000000;
  }

  /** A whole number from min up to, but not including, max. */
  nextInt(min: number, max: number): number {
    return Math.floor(this.next() * (max - min)) + min;
  }

  nextFloat(min: number, max: number): number {
    return this.next() * (max - min) + min;
  }

  /** An id of eight characters: digits and lower-case letters. */
  nextID(): string {
    return Math.floor(this.next() * POW36_8)
      .toString(36)
      .padStart(8, "0");
  }

  randElement<T>(list: ArrayLike<T>): T {
    if (list.length === 0) throw new Error("array must not be empty");
    return list[this.nextInt(0, list.length)];
  }

  randFromSet<T>(set: Iterable<T> & { readonly size: number }): T {
    let left = set.size === 0 ? -1 : this.nextInt(0, set.size);
    for (const element of set) if (left-- === 0) return element;
    throw new Error("set must not be empty");
  }

  /** True with a probability of 1 in n. */
  chance(n: number): boolean {
    return this.nextInt(0, n) === 0;
  }

  shuffleArray<T>(list: readonly T[]): T[] {
    const shuffled = [...list];
    for (let i = shuffled.length - 1; i > 0; i--) {
      const j = this.nextInt(0, i + 1);
      [shuffled[i], shuffled[j]] = [shuffled[j], shuffled[i]];
    }
    return shuffled;
  }

  /** Two generators with equal states will draw equal values. */
  state(): readonly number[] {
    return [this.a, this.b, this.c, this.counter];
  }

  // The sfc32 generator: statistically sound, and fast with 32-bit operations only.
  private next32(): number {
    const result = (this.a + this.b + this.counter) | 0;
    this.counter = (this.counter + 1) | 0;
    this.a = this.b ^ (this.b >>> 9);
    this.b = (this.c + (this.c << 3)) | 0;
    this.c = (((this.c << 21) | (this.c >>> 11)) + result) | 0;
    return result;
  }
}
