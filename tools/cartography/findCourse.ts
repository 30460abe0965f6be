import type { MapFrame } from "./MapFrame";

/** Three times the highest cost of a tile. */
const dearestStep = 30;
/** How far a river may swing out beyond the straight way between two places on it. */
const swing = 0.6;

/** The cheapest way for a river between two of its places. */
export function findCourse(
  costs: Uint8Array,
  { width, height }: MapFrame,
  from: readonly [number, number],
  to: readonly [number, number],
): number[] {
  const reach = 12 + swing * Math.hypot(to[0] - from[0], to[1] - from[1]);
  const clamp = (value: number, most: number) => Math.max(0, Math.min(most, Math.floor(value)));
  const left = clamp(Math.min(from[0], to[0]) - reach, width - 1);
  const right = clamp(Math.max(from[0], to[0]) + reach, width - 1);
  const top = clamp(Math.min(from[1], to[1]) - reach, height - 1);
  const bottom = clamp(Math.max(from[1], to[1]) + reach, height - 1);
  const start = clamp(from[1], height - 1) * width + clamp(from[0], width - 1);
  const goal = clamp(to[1], height - 1) * width + clamp(to[0], width - 1);

  const before = new Map<number, number>([[start, start]]);
  // Costs are small whole numbers, so a few lists take the place of a heap.
  const waiting: [tile: number, before: number][][] = Array.from(
    { length: dearestStep + 1 },
    () => [],
  );
  waiting[0].push([start, start]);
  const reached = new Set<number>();
  for (let cost = 0, idle = 0; idle < waiting.length; cost++) {
    const bucket = waiting[cost % waiting.length];
    idle = bucket.length === 0 ? idle + 1 : 0;
    for (let entry = bucket.pop(); entry; entry = bucket.pop()) {
      const [tile, origin] = entry;
      if (reached.has(tile)) {
        continue;
      }
      reached.add(tile);
      before.set(tile, origin);
      if (tile === goal) {
        return trace(before, start, goal);
      }
      const x = tile % width;
      const y = Math.floor(tile / width);
      for (let dy = -1; dy <= 1; dy++) {
        for (let dx = -1; dx <= 1; dx++) {
          const next = tile + dy * width + dx;
          const isInside = x + dx >= left && x + dx <= right && y + dy >= top && y + dy <= bottom;
          if (isInside && !reached.has(next)) {
            const step = dx !== 0 && dy !== 0 ? 3 : 2;
            waiting[(cost + step * costs[next]) % waiting.length].push([next, tile]);
          }
        }
      }
    }
  }
  return [];
}

function trace(before: Map<number, number>, start: number, goal: number): number[] {
  const course = [goal];
  for (let tile = goal; tile !== start; ) {
    tile = before.get(tile)!;
    course.push(tile);
  }
  return course;
}
