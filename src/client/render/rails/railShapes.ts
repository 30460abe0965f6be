import { RailType } from "./railTypes";

/** Measured in half tiles from the upper left corner of the tile. */
export type Rect = readonly [x: number, y: number, width: number, height: number];

interface RailShape {
  readonly rail: readonly Rect[];
  /** What carries the rail over water. */
  readonly bridge: readonly Rect[];
}

// biome-ignore format: one rectangle beside the other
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

/** Fills the rectangles of a tile whose corner is at the given place. */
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
