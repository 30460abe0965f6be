/**
 * Computes points on a cubic Bézier curve, which starts at `p0`, ends at `p3` and is pulled toward
 * the two points between.
 */
export interface Point {
  x: number;
  y: number;
}

export class CubicBezier {
  constructor(
    readonly p0: Point,
    readonly p1: Point,
    readonly p2: Point,
    readonly p3: Point,
  ) {}

  /** `t` runs from 0 at the start to 1 at the end. */
  getPointAt(t: number): Point {
    const { p0, p1, p2, p3 } = this;
    const u = 1 - t;
    const u2 = u * u;
    const u3 = u2 * u;
    const t2 = t * t;
    const t3 = t2 * t;
    // The four weights add up to 1: halfway they are 1/8, 3/8, 3/8 and 1/8.
    return {
      x: u3 * p0.x + 3 * u2 * t * p1.x + 3 * u * t2 * p2.x + t3 * p3.x,
      y: u3 * p0.y + 3 * u2 * t * p1.y + 3 * u * t2 * p2.y + t3 * p3.y,
    };
  }
}
