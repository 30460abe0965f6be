import type { MapFrame } from "./MapFrame";

/** The highest cost of a tile is 10, and a diagonal step costs three times as much. */
const maxStepCost = 30;
/** How far a river may leave the direct way between two places, as a share of their distance. */
const maxDetour = 0.6;

/** Finds the cheapest way for a river from one place to the next, as a list of tiles. */
export function findCourse(
  costs: Uint8Array,
  { width, height }: MapFrame,
  from: readonly [number, number],
  to: readonly [number, number],
): number[] {
  const reach = 12 + maxDetour * Math.hypot(to[0] - from[0], to[1] - from[1]);
  const clamp = (value: number, max: number) => Math.max(0, Math.min(max, Math.floor(value)));
  const left = clamp(Math.min(from[0], to[0]) - reach, width - 1);
  const right = clamp(Math.max(from[0], to[0]) + reach, width - 1);
  const top = clamp(Math.min(from[1], to[1]) - reach, height - 1);
  const bottom = clamp(Math.max(from[1], to[1]) + reach, height - 1);
  const start = clamp(from[1], height - 1) * width + clamp(from[0], width - 1);
  const goal = clamp(to[1], height - 1) * width + clamp(to[0], width - 1);

  const previousTiles = new Map<number, number>([[start, start]]);
  // Costs are small whole numbers, so one list for each cost is enough, in place of a heap.
  const queues: [tile: number, previous: number][][] = Array.from(
    { length: maxStepCost + 1 },
    () => [],
  );
  queues[0].push([start, start]);
  const reached = new Set<number>();
  for (let cost = 0, idle = 0; idle < queues.length; cost++) {
    const queue = queues[cost % queues.length];
    idle = queue.length === 0 ? idle + 1 : 0;
    for (let entry = queue.pop(); entry; entry = queue.pop()) {
      const [tile, previous] = entry;
      if (reached.has(tile)) {
        continue;
      }
      reached.add(tile);
      previousTiles.set(tile, previous);
      if (tile === goal) {
        return trace(previousTiles, start, goal);
      }
      const x = tile % width;
      const y = Math.floor(tile / width);
      for (let dy = -1; dy <= 1; dy++) {
        for (let dx = -1; dx <= 1; dx++) {
          const next = tile + dy * width + dx;
          const isInside = x + dx >= left && x + dx <= right && y + dy >= top && y + dy <= bottom;
          if (isInside && !reached.has(next)) {
            const step = dx !== 0 && dy !== 0 ? 3 : 2;
            queues[(cost + step * costs[next]) % queues.length].push([next, tile]);
          }
        }
      }
    }
  }
  return [];
}

function trace(previousTiles: Map<number, number>, start: number, goal: number): number[] {
  const course = [goal];
  for (let tile = goal; tile !== start; ) {
    tile = previousTiles.get(tile)!;
    course.push(tile);
  }
  return course;
}
