import { CubicBezier, type Point } from "./CubicBezier";

const SAMPLE_STEP = 0.002;

/** A curve for movement at constant speed. Its points are `spacing` apart. */
export class DistanceBasedBezierCurve extends CubicBezier {
  private readonly points: Point[] = [];
  /** The distance of each point from the start, measured from point to point. */
  private readonly distances: number[] = [];
  private totalDistance = 0;
  private currentIndex = 0;

  constructor(p0: Point, p1: Point, p2: Point, p3: Point, spacing: number) {
    super(p0, p1, p2, p3);
    this.samplePoints(spacing);
  }

  getAllPoints(): readonly Point[] {
    return this.points;
  }

  getCurrentIndex(): number {
    return this.currentIndex;
  }

  /** Moves forward by `distance` and returns the point reached. Null at the end of the curve. */
  increment(distance: number): Point | null {
    this.totalDistance += distance;
    const last = this.points.length - 1;
    while (this.currentIndex < last && this.distances[this.currentIndex + 1] < this.totalDistance) {
      this.currentIndex++;
    }
    return this.currentIndex === last ? null : this.points[this.currentIndex];
  }

  private samplePoints(spacing: number): void {
    let previous = this.getPointAt(0);
    this.addPoint(previous);
    let untilNext = spacing;
    for (let t = 0; t < 1; ) {
      t = Math.min(t + SAMPLE_STEP, 1);
      const sample = this.getPointAt(t);
      const length = distanceBetween(previous, sample);
      // On a long curve, two samples can be so far apart that several points lie between them.
      for (; untilNext <= length; untilNext += spacing) {
        this.addPoint(pointBetween(previous, sample, untilNext / length));
      }
      untilNext -= length;
      previous = sample;
    }
    const last = this.points[this.points.length - 1];
    if (last.x !== previous.x || last.y !== previous.y) this.addPoint(previous);
  }

  private addPoint(point: Point): void {
    const count = this.points.length;
    this.distances.push(
      count === 0 ? 0 : this.distances[count - 1] + distanceBetween(this.points[count - 1], point),
    );
    this.points.push(point);
  }
}

function distanceBetween(a: Point, b: Point): number {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  return Math.sqrt(dx * dx + dy * dy);
}

function pointBetween(a: Point, b: Point, fraction: number): Point {
  return { x: a.x + (b.x - a.x) * fraction, y: a.y + (b.y - a.y) * fraction };
}
