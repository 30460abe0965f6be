import { RailType } from "./railTypes";

/** In half tiles, relative to the upper left corner of the tile. */
export type Rect = readonly [x: number, y: number, width: number, height: number];

interface RailShape {
  readonly rail: readonly Rect[];
  /** Drawn under the rail on water. */
  readonly bridge: readonly Rect[];
}

// biome-ignore format: several rectangles on one line are easier to compare
const shapes: Readonly<Record<RailType, RailShape>> = {
  [RailType.HORIZONTAL]: {
    rail: [[-1, -1, 2, 1], [-1, 1, 2, 1], [-1, 0, 1, 1]],
    bridge: [[-1, -2, 3, 1], [-1, 2, 3, 1], [-1, 3, 1, 1], [1, 3, 1, 1]],
  },
  [RailType.VERTICAL]: {
    rail: [[-1, -1, 1, 2], [1, -1, 1, 2], [0, 0, 1, 1]],
    bridge: [[-2, -1, 1, 3], [2, -1, 1, 3]],
  },
  [RailType.TOP_RIGHT]: {
    rail: [[-1, -1, 1, 1], [0, -1, 1, 2], [1, -1, 1, 3]],
    bridge: [[-2, -2, 1, 2], [-1, 0, 1, 1], [0, 1, 1, 1], [1, 2, 2, 1], [2, -2, 1, 1]],
  },
  [RailType.TOP_LEFT]: {
    rail: [[-1, -1, 1, 3], [0, -1, 1, 2], [1, -1, 1, 1]],
    bridge: [[-2, -2, 1, 1], [-2, 2, 2, 1], [0, 1, 1, 1], [1, 0, 1, 1], [2, -2, 1, 2]],
  },
  [RailType.BOTTOM_RIGHT]: {
    rail: [[-1, 1, 1, 1], [0, 0, 1, 2], [1, -1, 1, 3]],
    bridge: [[-2, 1, 1, 2], [-1, 0, 1, 1], [0, -1, 1, 1], [1, -2, 2, 1], [2, 2, 1, 1]],
  },
  [RailType.BOTTOM_LEFT]: {
    rail: [[-1, -1, 1, 3], [0, 0, 1, 2], [1, 1, 1, 1]],
    bridge: [[-2, -2, 2, 1], [0, -1, 1, 1], [1, 0, 1, 1], [2, 1, 1, 2], [-2, 2, 1, 1]],
  },
};

export function railRects(type: RailType): readonly Rect[] {
  return shapeOf(type).rail;
}

export function bridgeRects(type: RailType): readonly Rect[] {
  return shapeOf(type).bridge;
}

function shapeOf(type: RailType): RailShape {
  const shape = shapes[type];
  if (!shape) throw new Error(`Unsupported RailType: ${type}`);
  return shape;
}

/** Fills the rectangles of a tile. `left` and `top` are its corner, `halfTile` is half its size. */
export function fillRects(
  context: CanvasRenderingContext2D,
  rects: readonly Rect[],
  left: number,
  top: number,
  halfTile: number,
): void {
  for (const [x, y, width, height] of rects) {
    context.fillRect(left + x * halfTile, top + y * halfTile, width * halfTile, height * halfTile);
  }
}
