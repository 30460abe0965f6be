import { lakeTile, seaTile } from "../../maps/terrainColors";
import { Field, type Surface } from "./Field";
import { Noise } from "./Noise";
import { erode, type Relief } from "./relief";
import { clamp, curve, type Point, path } from "./shapes";
import { makeExact, type Symmetry } from "./symmetry";
import { type Levels, World } from "./World";

export interface NaturalPlan {
  width: number;
  height: number;
  seed: string;
  /** There is land where this is above 0. */
  coast: Surface;
  /** There are lakes where this is above 0. */
  lakes?: Surface;
  /** How fast the ground rises during erosion, from 0 to about 1. High values give mountains. */
  uplift: Surface;
  /** The number of rivers that are wide enough for ships. */
  rivers?: number;
  /** The share of the land that sinks below the sea after erosion. Its valleys become fjords. */
  sunkenShare?: number;
  /** Changes the heights after erosion. They range from 0 to about 1. */
  sculpt?: (ground: Field) => void;
  levels?: Levels;
  /** Makes all parts of the map equal. */
  symmetry?: Symmetry;
  minIslandSize?: number;
}

/** Erosion works on cells of this many tiles in width and height. */
const cellSize = 3;
/** The number of cells that are eroded beyond each edge, so that rivers can leave the map. */
const margin = 48;

/** Draws a map with natural coasts, lakes, mountains, valleys and rivers. */
export function growWorld(plan: NaturalPlan): World {
  const { width, height, seed, symmetry, rivers = 0, minIslandSize = 220 } = plan;
  const everywhere = (surface: Surface) => symmetry?.repeated(surface) ?? surface;
  const coast = everywhere(plan.coast);
  const world = World.raise(width, height, coast);
  if (plan.lakes) {
    world.flood(everywhere(plan.lakes), lakeTile);
  }
  world.smoothed().withoutSpecks(minIslandSize, 160);

  const relief = erodeAround(world, coast, everywhere(plan.uplift), seed);
  let ground = groundOf(relief, width, height, seed);
  if (plan.sunkenShare) {
    drown(world, ground, plan.sunkenShare);
    world.smoothed(3).withoutSpecks(minIslandSize, 300);
  }
  if (rivers > 0) {
    const bed = riverBeds(relief, world, rivers);
    const isBed: Surface = (x, y) => bed[Math.round(y) * width + Math.round(x)] - 0.5;
    world.flood(everywhere(isBed), lakeTile).withoutSpecks(minIslandSize, 60);
  }
  plan.sculpt?.(ground);
  if (symmetry) {
    const part = ground;
    ground = Field.draw(
      width,
      height,
      symmetry.repeated((x, y) => part.at(x, y)),
    );
  }
  world.setMagnitudes(ground, plan.levels);
  return symmetry?.exact ? makeExact(world, symmetry) : world;
}

function erodeAround(world: World, coast: Surface, uplift: Surface, seed: string): Relief {
  const { width, height } = world;
  const columns = Math.ceil(width / cellSize) + 2 * margin;
  const rows = Math.ceil(height / cellSize) + 2 * margin;
  const isWater: Surface = (column, row) => {
    const x = Math.floor((column - margin) * cellSize);
    const y = Math.floor((row - margin) * cellSize);
    if (x >= 0 && y >= 0 && x < width && y < height) {
      return world.isLand(x, y) ? 0 : 1;
    }
    const isRim = Math.min(column, row, columns - column, rows - row) < 4;
    return isRim || coast(x, y) <= 0 ? 1 : 0;
  };
  const rising: Surface = (column, row) =>
    uplift((column - margin) * cellSize, (row - margin) * cellSize);
  return erode(columns, rows, isWater, rising, seed);
}

/** The eroded height of each tile, with small folds where the ground is high. */
function groundOf(relief: Relief, width: number, height: number, seed: string): Field {
  const noise = new Noise(`${seed} folds`);
  const heights = relief.heights.blurred(1);
  const peak = heights.values.reduce((a, b) => Math.max(a, b), 0);
  return Field.draw(width, height, (x, y) => {
    const column = (x + 0.5) / cellSize + margin - 0.5;
    const row = (y + 0.5) / cellSize + margin - 0.5;
    const ground = heights.at(column, row) / peak;
    return ground + noise.layers(x / 22, y / 22, 2) * (0.012 + 0.1 * ground);
  });
}

function drown(world: World, ground: Field, share: number): void {
  const land = ground.values.filter((_, tile) => world.tiles[tile] < seaTile).sort();
  const level = land[Math.floor(share * land.length)];
  world.flood((x, y) => level - ground.values[y * world.width + x], seaTile);
}

/** Marks the tiles of the largest rivers, except for the narrow parts near their sources. */
function riverBeds(relief: Relief, world: World, count: number): Uint8Array {
  const { flow, drain } = relief;
  const columns = flow.width;
  const tileX = (cell: number) => ((cell % columns) - margin + 0.5) * cellSize;
  const tileY = (cell: number) => (Math.floor(cell / columns) - margin + 0.5) * cellSize;
  const onMap = (cell: number) => {
    const [x, y] = [tileX(cell), tileY(cell)];
    return x >= 0 && y >= 0 && x < world.width && y < world.height;
  };
  const donors = new Map<number, number[]>();
  const mouths: number[] = [];
  drain.forEach((below, cell) => {
    if (below === cell) {
      return;
    }
    if (onMap(cell) && (drain[below] === below || !onMap(below))) {
      mouths.push(cell);
    }
    const list = donors.get(below);
    if (list) {
      list.push(cell);
    } else {
      donors.set(below, [cell]);
    }
  });
  mouths.sort((a, b) => flow.values[b] - flow.values[a]);
  const bed = new Uint8Array(world.tiles.length);
  for (const mouth of mouths.slice(0, count)) {
    const source = flow.values[mouth] * 0.12;
    const course: number[] = [drain[mouth], mouth];
    for (;;) {
      const above = donors.get(course.at(-1)!) ?? [];
      const next = above.reduce(
        (best, cell) => (flow.values[cell] > (flow.values[best] ?? 0) ? cell : best),
        -1,
      );
      if (next < 0 || flow.values[next] < source) {
        break;
      }
      course.push(next);
    }
    carve(bed, world, smoothCourse(course.map((cell): Point => [tileX(cell), tileY(cell)])));
  }
  return bed;
}

/** Removes the steps of the grid from a river's course, and adds meanders. */
function smoothCourse(course: readonly Point[]): Point[] {
  const meanders = new Noise("meanders");
  const knots: Point[] = [];
  for (let i = 0; i < course.length; i += 4) {
    const reach = Math.min(i, 7);
    const part = course.slice(i - reach, i + reach + 1);
    const x = part.reduce((sum, point) => sum + point[0], 0) / part.length;
    const y = part.reduce((sum, point) => sum + point[1], 0) / part.length;
    const swing = Math.min(i, 12);
    knots.push([
      x + swing * meanders.layers(x / 38, y / 38, 2),
      y + swing * meanders.layers(x / 38 + 50, y / 38, 2),
    ]);
  }
  return curve(knots, 6);
}

function carve(bed: Uint8Array, { width, height }: World, course: readonly Point[]): void {
  const mouthWidth = clamp(course.length / 90, 2.2, 4.2);
  course.forEach((point, i) => {
    const next = course[i + 1] ?? point;
    const half = mouthWidth + ((1.7 - mouthWidth) * i) / course.length;
    const reach = Math.ceil(half + 3);
    const [cx, cy] = [Math.round(point[0]), Math.round(point[1])];
    for (let y = Math.max(0, cy - reach); y <= Math.min(height - 1, cy + reach); y++) {
      for (let x = Math.max(0, cx - reach); x <= Math.min(width - 1, cx + reach); x++) {
        if (path(x, y, [point, next], half) > 0) {
          bed[y * width + x] = 1;
        }
      }
    }
  });
}
