import type { PixelCanvas } from "../kit/PixelCanvas";

export interface Walls {
  top: string;
  left: string;
  right: string;
}

export interface Block {
  /** The bottom of the front corner. The right wall starts in this column. */
  x: number;
  y: number;
  /** The widths of the walls, in columns. After every two columns, a wall is one row higher. */
  left: number;
  right: number;
  height: number;
}

/** Draws a block from above, with one corner in front. */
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

/** Draws a pixel on a wall: `along` columns from the front corner, `up` rows from the bottom. */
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
