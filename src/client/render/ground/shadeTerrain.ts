import { clamp } from "../../../simulation/basics/numbers";
import type { ReadonlyGameMap } from "../../../simulation/board/ReadonlyGameMap";
import type { SeaDepth } from "../../session/colors/Theme";

type Ground = Pick<ReadonlyGameMap, "width" | "height" | "ref" | "isLand" | "magnitude">;

// The generators yield between steps, because a whole map takes longer than a frame.

/**
 * An image to draw over the terrain. Each pixel covers a square of several tiles, and the
 * image is a little wider than the map.
 */
export interface Shade {
  /** The side of a pixel, in tiles. */
  readonly cell: number;
  readonly width: number;
  readonly pixels: Uint8ClampedArray<ArrayBuffer>;
}

const LAND_CELL = 2;
/** The opacity of the light or the shadow on a slope, for each step of height. */
const SLOPE_LIGHT = 0.09;
const MAX_LIGHT = 0.45;
const MAX_SHADOW = 0.4;
const SHADOW_TONE = 25;

const SEA_CELL = 8;
/** Distances from the land, in tiles: the sea gets deeper from the first to the second. */
const SHELF = 10;
const DEEP = 200;

/** Lights mountains from the upper left. Flat land keeps its colour. */
export function* shadeLand(ground: Ground): Generator<void, Shade> {
  const { width, values } = yield* measure(ground, LAND_CELL, 0, (x, y) => {
    const tile = ground.ref(x, y);
    return ground.isLand(tile) ? ground.magnitude(tile) : 0;
  });
  // Heights are whole numbers. Without the blur, each step would look like a cliff.
  const heights = blur(values, width);
  yield;
  const pixels = new Uint8ClampedArray(4 * heights.length);
  for (let cell = width + 1; cell < heights.length - width - 1; cell++) {
    const rise = heights[cell + width + 1] - heights[cell - width - 1];
    const light = clamp(rise * SLOPE_LIGHT, -MAX_SHADOW, MAX_LIGHT);
    const tone = light > 0 ? 255 : SHADOW_TONE;
    const at = 4 * cell;
    pixels[at] = tone;
    pixels[at + 1] = tone;
    pixels[at + 2] = tone;
    pixels[at + 3] = 255 * Math.abs(light);
  }
  return { cell: LAND_CELL, width, pixels };
}

/** Colours the sea by its distance from the land. Shallow water keeps its colour. */
export function* shadeSea(ground: Ground, { color, opacity }: SeaDepth): Generator<void, Shade> {
  const { width, values } = yield* measure(ground, SEA_CELL, Infinity, (x, y) =>
    hasLand(ground, x, y) ? 0 : Infinity,
  );
  fillDistances(values, width);
  let depths: Float32Array = values.map((distance) => {
    const depth = clamp((distance * SEA_CELL - SHELF) / (DEEP - SHELF), 0, 1);
    // The depth grows fast at first, then slowly.
    return depth * (2 - depth);
  });
  // Without the blur, a crease would show where two coasts are equally far away.
  for (let i = 0; i < 3; i++) depths = blur(depths, width);
  const pixels = new Uint8ClampedArray(4 * depths.length);
  depths.forEach((depth, cell) => {
    pixels.set([color.r, color.g, color.b, 255 * opacity * depth], 4 * cell);
  });
  return { cell: SEA_CELL, width, pixels };
}

/** Extra columns, so that the blur never mixes the end of a row with the start of the next. */
const MARGIN = 6;
const ROWS_PER_STEP = 128;

function* measure(
  ground: Ground,
  cell: number,
  outside: number,
  valueAt: (x: number, y: number) => number,
): Generator<void, { width: number; values: Float32Array }> {
  const columns = Math.ceil(ground.width() / cell);
  const rows = Math.ceil(ground.height() / cell);
  const width = columns + MARGIN;
  const values = new Float32Array(width * rows).fill(outside);
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      values[row * width + column] = valueAt(column * cell, row * cell);
    }
    if (row % ROWS_PER_STEP === 0) yield;
  }
  return { width, values };
}

function hasLand(ground: Ground, left: number, top: number): boolean {
  const right = Math.min(left + SEA_CELL, ground.width());
  const bottom = Math.min(top + SEA_CELL, ground.height());
  for (let y = top; y < bottom; y += 2) {
    for (let x = left; x < right; x += 2) if (ground.isLand(ground.ref(x, y))) return true;
  }
  return false;
}

/** Replaces the infinite value of each sea cell by its distance from the land, in cells. */
function fillDistances(distances: Float32Array, width: number): void {
  const from = (cell: number, step: number) => (distances[cell] ?? Infinity) + step;
  const updateCell = (cell: number, back: number) => {
    if (cell % width >= width - MARGIN) return;
    const above = cell - back * width;
    distances[cell] = Math.min(
      distances[cell],
      from(cell - back, 1),
      from(above, 1),
      from(above - 1, Math.SQRT2),
      from(above + 1, Math.SQRT2),
    );
  };
  for (let cell = 0; cell < distances.length; cell++) updateCell(cell, 1);
  for (let cell = distances.length - 1; cell >= 0; cell--) updateCell(cell, -1);
}

function blur(values: Float32Array, width: number): Float32Array {
  return blurAlong(blurAlong(values, 1), width);
}

function blurAlong(values: Float32Array, step: number): Float32Array {
  const blurred = values.slice();
  for (let at = 2 * step; at < values.length - 2 * step; at++) {
    const near = values[at - step] + values[at] + values[at + step];
    blurred[at] = (2 * near + values[at - 2 * step] + values[at + 2 * step]) / 8;
  }
  return blurred;
}
