import { Random } from "../../Random";
import type { Field } from "./Field";
import { smoothStep } from "./shapes";

/** The height of a crater above the old ground, `distance` radii from its centre. */
function profile(distance: number, radius: number): number {
  if (distance < 1) {
    const peak = radius > 16 ? 0.75 * (1 - smoothStep(distance, 0, 0.22)) : 0;
    return -1 + 1.75 * distance ** 5 + peak;
  }
  return 0.75 * (1 - smoothStep(distance, 1, 1.9)) ** 2;
}

/** Adds a crater. The ground below it is levelled first. */
export function addCrater(
  ground: Field,
  cx: number,
  cy: number,
  radius: number,
  depth: number,
): void {
  const { width, height, values } = ground;
  const level = ground.at(cx, cy);
  const reach = Math.ceil(1.9 * radius);
  for (let y = Math.max(0, Math.ceil(cy - reach)); y < Math.min(height, cy + reach); y++) {
    for (let x = Math.max(0, Math.ceil(cx - reach)); x < Math.min(width, cx + reach); x++) {
      const distance = Math.hypot(x - cx, y - cy) / radius;
      const fresh = 0.85 * (1 - smoothStep(distance, 0.9, 1.4));
      const at = y * width + x;
      values[at] = values[at] * (1 - fresh) + level * fresh + depth * profile(distance, radius);
    }
  }
}

/** Adds many craters, most of them small. Large ones come first, so that no small one is hidden. */
export function addCraters(
  ground: Field,
  seed: string,
  count: number,
  minRadius: number,
  maxRadius: number,
  depth: number,
): void {
  const random = new Random(seed);
  const radii = Array.from({ length: count }, () =>
    Math.min(maxRadius, minRadius / Math.sqrt(1 - random.next() * 0.999)),
  ).sort((a, b) => b - a);
  for (const radius of radii) {
    const strength = depth * Math.sqrt(radius / maxRadius) * random.between(0.6, 1.1);
    addCrater(
      ground,
      random.between(0, ground.width),
      random.between(0, ground.height),
      radius,
      strength,
    );
  }
}
