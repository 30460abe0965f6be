import type { PixelCanvas } from "../kit/PixelCanvas";

export interface Walls {
  top: string;
  left: string;
  right: string;
}

export interface Block {
  /** The foot of the corner that faces the viewer; the right wall starts in this column. */
  x: number;
  y: number;
  /** How many columns each wall is wide: two of them climb one row. */
  left: number;
  right: number;
  height: number;
}

/** A block as one sees it from above one corner, two across for one up. */
export function drawBlock(canvas: PixelCanvas, block: Block, walls: Walls): void {
  const { x, y, left, right, height } = block;
  const backX = x + right - left;
  const backY = y - height - (left + right) / 2 + 1;
  for (let column = x - left; column < x + right; column++) {
    const fromCorner = column < x ? x - 1 - column : column - x;
    const fromBack = column < backX ? backX - 1 - column : column - backX;
    const foot = y - Math.floor(fromCorner / 2);
    const roofTop = Math.ceil(backY + Math.floor(fromBack / 2));
    for (let row = roofTop; row <= foot - height; row++) canvas.set(column, row, walls.top);
    const wall = column < x ? walls.left : walls.right;
    for (let row = foot - height + 1; row <= foot; row++) canvas.set(column, row, wall);
  }
}

/** A spot on a wall: `along` columns from the near corner, `up` rows from the foot. */
export function wallSpot(
  canvas: PixelCanvas,
  block: Block,
  side: "left" | "right",
  along: number,
  up: number,
  colour: string,
): void {
  const column = side === "left" ? block.x - 1 - along : block.x + along;
  canvas.set(column, block.y - Math.floor(along / 2) - up, colour);
}
