import { Random } from "../../Random";
import type { Field } from "./Field";
import { rise } from "./shapes";

/** Height over the old ground at `reach` radii from the middle: floor, peak, rim and apron. */
function profile(reach: number, radius: number): number {
  if (reach < 1) {
    const peak = radius > 16 ? 0.75 * (1 - rise(reach, 0, 0.22)) : 0;
    return -1 + 1.75 * reach ** 5 + peak;
  }
  return 0.75 * (1 - rise(reach, 1, 1.9)) ** 2;
}

/** Strikes a crater into the ground. What stood there before is levelled first. */
export function strike(ground: Field, cx: number, cy: number, radius: number, depth: number): void {
  const { width, height, values } = ground;
  const level = ground.at(cx, cy);
  const reach = Math.ceil(1.9 * radius);
  for (let y = Math.max(0, Math.ceil(cy - reach)); y < Math.min(height, cy + reach); y++) {
    for (let x = Math.max(0, Math.ceil(cx - reach)); x < Math.min(width, cx + reach); x++) {
      const distance = Math.hypot(x - cx, y - cy) / radius;
      const fresh = 0.85 * (1 - rise(distance, 0.9, 1.4));
      const at = y * width + x;
      values[at] = values[at] * (1 - fresh) + level * fresh + depth * profile(distance, radius);
    }
  }
}

/** Many craters, old and large ones first, most of them small. */
export function bombard(
  ground: Field,
  seed: string,
  count: number,
  smallest: number,
  largest: number,
  depth: number,
): void {
  const random = new Random(seed);
  const radii = Array.from({ length: count }, () =>
    Math.min(largest, smallest / Math.sqrt(1 - random.next() * 0.999)),
  ).sort((a, b) => b - a);
  for (const radius of radii) {
    const strength = depth * Math.sqrt(radius / largest) * random.between(0.6, 1.1);
    strike(
      ground,
      random.between(0, ground.width),
      random.between(0, ground.height),
      radius,
      strength,
    );
  }
}
