/** Each shape is a function that returns the distance to its border in tiles, positive inside. */

export type Point = readonly [x: number, y: number];

export function clamp(value: number, low: number, high: number): number {
  return Math.max(low, Math.min(high, value));
}

/** 0 below `from`, 1 above `to`, and a smooth curve between. `from` may be larger than `to`. */
export function smoothStep(value: number, from: number, to: number): number {
  const t = clamp((value - from) / (to - from), 0, 1);
  return t * t * (3 - 2 * t);
}

export function disc(x: number, y: number, cx: number, cy: number, radius: number): number {
  return radius - Math.hypot(x - cx, y - cy);
}

/** An ellipse that is rotated by `angle`, in degrees clockwise. */
export function ellipse(
  x: number,
  y: number,
  cx: number,
  cy: number,
  rx: number,
  ry: number,
  angle = 0,
): number {
  const a = (angle * Math.PI) / 180;
  const dx = (x - cx) * Math.cos(a) + (y - cy) * Math.sin(a);
  const dy = (y - cy) * Math.cos(a) - (x - cx) * Math.sin(a);
  const reach = Math.hypot(dx / rx, dy / ry);
  if (reach < 1e-6) {
    return Math.min(rx, ry);
  }
  return ((1 - reach) * reach) / Math.hypot(dx / (rx * rx), dy / (ry * ry));
}

export function box(
  x: number,
  y: number,
  cx: number,
  cy: number,
  halfWidth: number,
  halfHeight: number,
  rounding = 0,
): number {
  const dx = Math.abs(x - cx) - halfWidth + rounding;
  const dy = Math.abs(y - cy) - halfHeight + rounding;
  const outside = Math.hypot(Math.max(dx, 0), Math.max(dy, 0));
  return rounding - outside - Math.min(Math.max(dx, dy), 0);
}

/** A thick line from `a` to `b`. Half its width changes from `start` to `end`. */
export function stroke(
  x: number,
  y: number,
  a: Point,
  b: Point,
  start: number,
  end = start,
): number {
  const dx = b[0] - a[0];
  const dy = b[1] - a[1];
  const t = clamp(((x - a[0]) * dx + (y - a[1]) * dy) / (dx * dx + dy * dy || 1), 0, 1);
  return start + (end - start) * t - Math.hypot(x - a[0] - t * dx, y - a[1] - t * dy);
}

/** A thick line through all points. Half its width changes from `start` to `end`. */
export function path(
  x: number,
  y: number,
  points: readonly Point[],
  start: number,
  end = start,
): number {
  let nearest = -Infinity;
  const steps = points.length - 1;
  for (let i = 0; i < steps; i++) {
    const from = start + ((end - start) * i) / steps;
    const to = start + ((end - start) * (i + 1)) / steps;
    nearest = Math.max(nearest, stroke(x, y, points[i], points[i + 1], from, to));
  }
  return nearest;
}

/** Two shapes as one, with a rounded joint that is `softness` tiles wide. */
export function smoothUnion(a: number, b: number, softness: number): number {
  const overlap = Math.max(softness - Math.abs(a - b), 0) / softness;
  return Math.max(a, b) + (overlap * overlap * softness) / 4;
}

/** Shape `a` without the part that is inside of `b`. */
export function subtract(a: number, b: number): number {
  return Math.min(a, -b);
}

/** A smooth curve through all points. Between two of them, it has `steps` points. */
export function curve(points: readonly Point[], steps = 12, closed = false): Point[] {
  const count = points.length;
  const point = (i: number) =>
    closed ? points[(i + count) % count] : points[clamp(i, 0, count - 1)];
  const result: Point[] = [];
  const pieces = closed ? count : count - 1;
  for (let i = 0; i < pieces; i++) {
    const [a, b, c, d] = [point(i - 1), point(i), point(i + 1), point(i + 2)];
    for (let step = 0; step < steps; step++) {
      const t = step / steps;
      const mix = (axis: 0 | 1) =>
        0.5 *
        (2 * b[axis] +
          (c[axis] - a[axis]) * t +
          (2 * a[axis] - 5 * b[axis] + 4 * c[axis] - d[axis]) * t * t +
          (3 * b[axis] - a[axis] - 3 * c[axis] + d[axis]) * t * t * t);
      result.push([mix(0), mix(1)]);
    }
  }
  if (!closed) {
    result.push(points[count - 1]);
  }
  return result;
}

/** Marks the tiles inside of closed outlines. An outline inside of another one is a hole. */
export function filled(
  width: number,
  height: number,
  outlines: readonly (readonly Point[])[],
): Uint8Array {
  const inside = new Uint8Array(width * height);
  const crossings: number[][] = Array.from({ length: height }, () => []);
  for (const outline of outlines) {
    for (let i = 0; i < outline.length; i++) {
      const [ax, ay] = outline[i];
      const [bx, by] = outline[(i + 1) % outline.length];
      const first = Math.max(0, Math.ceil(Math.min(ay, by)));
      const last = Math.min(height, Math.ceil(Math.max(ay, by)));
      for (let y = first; y < last; y++) {
        crossings[y].push(ax + ((bx - ax) * (y - ay)) / (by - ay));
      }
    }
  }
  crossings.forEach((row, y) => {
    row.sort((a, b) => a - b);
    for (let i = 0; i + 1 < row.length; i += 2) {
      const from = clamp(Math.ceil(row[i]), 0, width);
      const to = clamp(Math.ceil(row[i + 1]), 0, width);
      inside.fill(1, y * width + from, y * width + to);
    }
  });
  return inside;
}
