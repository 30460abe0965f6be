import { clamp } from "../../../simulation/basics/numbers";
import type { ReadonlyGameMap } from "../../../simulation/board/ReadonlyGameMap";
import type { SeaDepth } from "../theme/Theme";

type Ground = Pick<ReadonlyGameMap, "width" | "height" | "isLand" | "magnitude">;

/**
 * Light and shadow to lay over the colours of the ground. They change softly, so that a
 * pixel covers a square of several tiles.
 */
export interface Shade {
  /** The side of a pixel, in tiles. */
  readonly cell: number;
  readonly width: number;
  readonly height: number;
  readonly pixels: Uint8ClampedArray<ArrayBuffer>;
}

const LAND_CELL = 2;
/** What a slope catches of the light, or loses, for every step of height between its ends. */
const SLOPE_LIGHT = 0.09;
const MAX_LIGHT = 0.45;
const MAX_SHADOW = 0.4;
const SHADOW_TONE = 25;

const SEA_CELL = 8;
/** In tiles from the land: here the sea begins to get deeper, and there it reaches its ground. */
const SHELF = 10;
const DEEP = 200;

/** Mountains, lit from the upper left. Level land stays as it is. */
export function shadeLand(ground: Ground): Shade {
  const grid = new Grid(ground, LAND_CELL, (tile) =>
    ground.isLand(tile) ? ground.magnitude(tile) : 0,
  );
  // Heights come in whole steps, whose edges are no cliffs.
  const heights = grid.blur(grid.values);
  return grid.paint((cell) => {
    if (grid.values[cell] === 0 && heights[cell] === 0) return [0, 0, 0, 0];
    const rise = (heights[cell + grid.stride + 1] ?? 0) - (heights[cell - grid.stride - 1] ?? 0);
    const light = clamp(rise * SLOPE_LIGHT, -MAX_SHADOW, MAX_LIGHT);
    const tone = light > 0 ? 255 : SHADOW_TONE;
    return [tone, tone, tone, Math.abs(light)];
  });
}
