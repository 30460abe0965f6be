import { Random } from "../../Random";
import type { Tile } from "./Tile";

/** Random points with a minimum distance from each other, also across the edges of the tile. */
export function scattered(tile: Tile, distance: number, seed: number): [number, number][] {
  const random = new Random(seed);
  const points: [number, number][] = [];
  for (let attempt = 0; attempt < 4000; attempt++) {
    const x = random.below(tile.width);
    const y = random.below(tile.height);
    if (points.every((point) => tile.distance(x, y, point) >= distance)) points.push([x, y]);
  }
  return points;
}

/** Smooth noise between 0 and 1 that repeats with the tile. */
export function hills(tile: Tile, columns: number, rows: number, seed: number) {
  const random = new Random(seed);
  const heights = Array.from({ length: columns * rows }, () => random.next());
  const ease = (t: number) => t * t * (3 - 2 * t);
  return (x: number, y: number): number => {
    const u = (x / tile.width) * columns;
    const v = (y / tile.height) * rows;
    const [i, j] = [Math.floor(u), Math.floor(v)];
    const at = (di: number, dj: number) =>
      heights[((j + dj + rows) % rows) * columns + ((i + di + columns) % columns)];
    const [a, b] = [ease(u - i), ease(v - j)];
    return (at(0, 0) * (1 - a) + at(1, 0) * a) * (1 - b) + (at(0, 1) * (1 - a) + at(1, 1) * a) * b;
  };
}

/** For each place, how much nearer the nearest point is than the second. 0 on a border of both. */
export function borderDistance(tile: Tile, points: readonly [number, number][]) {
  return (x: number, y: number): number => {
    let first = Number.POSITIVE_INFINITY;
    let second = Number.POSITIVE_INFINITY;
    for (const point of points) {
      const distance = tile.distance(x, y, point);
      if (distance < first) [first, second] = [distance, first];
      else if (distance < second) second = distance;
    }
    return second - first;
  };
}
