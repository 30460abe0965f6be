import { clamp } from "../../../simulation/basics/numbers";
import type { ReadonlyGameMap } from "../../../simulation/board/ReadonlyGameMap";
import type { SeaDepth } from "../../session/colors/Theme";

type Ground = Pick<ReadonlyGameMap, "width" | "height" | "ref" | "isLand" | "magnitude">;

// In steps: a whole map takes longer than a picture may.

/**
 * Light to lay over the colours of the ground. It changes softly, so that a pixel covers a
 * square of several tiles. On the right it reaches a little beyond the map.
 */
export interface Shade {
  /** The side of a pixel, in tiles. */
  readonly cell: number;
  readonly width: number;
  readonly pixels: Uint8ClampedArray<ArrayBuffer>;
}

const LAND_CELL = 2;
/** What a slope catches of the light, or loses, for each step that it rises or falls. */
const SLOPE_LIGHT = 0.09;
const MAX_LIGHT = 0.45;
const MAX_SHADOW = 0.4;
const SHADOW_TONE = 25;

const SEA_CELL = 8;
/** In tiles from the land: here the sea begins to get deeper, and there it reaches its ground. */
const SHELF = 10;
const DEEP = 200;

/** Mountains, lit from the upper left. Level land stays as it is. */
export function* shadeLand(ground: Ground): Generator<void, Shade> {
  const { width, values } = yield* measure(ground, LAND_CELL, 0, (x, y) => {
    const tile = ground.ref(x, y);
    return ground.isLand(tile) ? ground.magnitude(tile) : 0;
  });
  // Heights come in whole steps, whose edges are no cliffs.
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

/** The sea gets deeper away from the land. Shallow water stays as it is. */
export function* shadeSea(ground: Ground, { color, opacity }: SeaDepth): Generator<void, Shade> {
  const { width, values } = yield* measure(ground, SEA_CELL, Infinity, (x, y) =>
    hasLand(ground, x, y) ? 0 : Infinity,
  );
  growFromLand(values, width);
  let depths: Float32Array = values.map((distance) => {
    const depth = clamp((distance * SEA_CELL - SHELF) / (DEEP - SHELF), 0, 1);
    // Steep at first.
    return depth * (2 - depth);
  });
  // Where two coasts are equally far, there would be a crease.
  for (let i = 0; i < 3; i++) depths = blur(depths, width);
  const pixels = new Uint8ClampedArray(4 * depths.length);
  depths.forEach((depth, cell) => {
    pixels.set([color.r, color.g, color.b, 255 * opacity * depth], 4 * cell);
  });
  return { cell: SEA_CELL, width, pixels };
}

/** Columns beside the map: no blur reaches from the end of a row to the start of the next. */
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

/** Turns cells of land and of sea, 0 and infinite, into distances from the land. */
function growFromLand(distances: Float32Array, width: number): void {
  const from = (cell: number, step: number) => (distances[cell] ?? Infinity) + step;
  const comeCloser = (cell: number, back: number) => {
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
  for (let cell = 0; cell < distances.length; cell++) comeCloser(cell, 1);
  for (let cell = distances.length - 1; cell >= 0; cell--) comeCloser(cell, -1);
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
