import type { Surface } from "./Field";
import { type Point, smoothStep } from "./shapes";
import type { World } from "./World";

/** Defines how the equal parts of a map correspond to each other. */
export interface Symmetry {
  /** The corresponding places in all parts, including this place. */
  images(x: number, y: number): Point[];
  /** Repeats one part of a surface in all other parts, without steps between them. */
  repeated(surface: Surface): Surface;
  /** Whether each tile corresponds to exactly one tile in every other part. */
  exact: boolean;
}

/**
 * Equal parts around a centre. The part that is repeated lies in the direction `towards`, in
 * degrees clockwise from the right.
 */
export function rotationalSymmetry([cx, cy]: Point, parts: number, towards: number): Symmetry {
  const turns = Array.from({ length: parts }, (_, i) => {
    const angle = (i * 2 * Math.PI) / parts;
    const isQuarter = (4 * i) % parts === 0;
    const tidy = (value: number) => (isQuarter ? Math.round(value) : value);
    return [tidy(Math.cos(angle)), tidy(Math.sin(angle))] as const;
  });
  const ahead = (towards * Math.PI) / 180;
  const inside = Math.cos(Math.PI / parts - 0.16);
  const outside = Math.cos(Math.PI / parts + 0.16);

  const images = (x: number, y: number): Point[] =>
    turns.map(
      ([c, s]): Point => [cx + c * (x - cx) - s * (y - cy), cy + s * (x - cx) + c * (y - cy)],
    );
  return {
    images,
    repeated: (surface) => (x, y) => {
      let sum = 0;
      let total = 0;
      for (const [px, py] of images(x, y)) {
        const [dx, dy] = [px - cx, py - cy];
        const reach = Math.hypot(dx, dy) || 1;
        const along = (dx * Math.cos(ahead) + dy * Math.sin(ahead)) / reach;
        const weight = smoothStep(along, outside, inside);
        if (weight > 0) {
          sum += weight * surface(px, py);
          total += weight;
        }
      }
      return total > 0 ? sum / total : surface(x, y);
    },
    exact: 4 % parts === 0,
  };
}

/** Eight equal parts of a square, each the mirror image of its neighbours. */
export function mirrorSymmetry(size: number): Symmetry {
  const middle = (size - 1) / 2;
  const folded = (x: number, y: number): Point => {
    const a = Math.abs(x - middle);
    const b = Math.abs(y - middle);
    return [middle + Math.max(a, b), middle + Math.min(a, b)];
  };
  return {
    images: (x, y) => {
      const [dx, dy] = [x - middle, y - middle];
      return [
        [dx, dy],
        [dy, dx],
        [-dy, dx],
        [-dx, dy],
        [-dx, -dy],
        [-dy, -dx],
        [dy, -dx],
        [dx, -dy],
      ].map(([a, b]): Point => [middle + a!, middle + b!]);
    },
    repeated: (surface) => (x, y) => surface(...folded(x, y)),
    exact: true,
  };
}

/** Removes rounding errors from a symmetric map: each tile becomes equal to its first image. */
export function makeExact(world: World, symmetry: Symmetry): World {
  const { width, tiles } = world;
  for (let tile = 0; tile < tiles.length; tile++) {
    const x = tile % width;
    const first = symmetry
      .images(x, (tile - x) / width)
      .reduce((least, [px, py]) => Math.min(least, py * width + px), tile);
    tiles[tile] = tiles[first];
  }
  return world;
}
