export interface GridPoint {
  x: number;
  y: number;
}

/** Walks the cells of a straight line with Bresenham's algorithm. */
export class BresenhamLine {
  private readonly dx: number;
  private readonly dy: number;
  private readonly sx: number;
  private readonly sy: number;
  private error: number;

  /** `increment` changes the object that is passed as `current`. */
  constructor(
    private readonly current: GridPoint,
    private readonly end: Readonly<GridPoint>,
  ) {
    this.dx = Math.abs(end.x - current.x);
    this.dy = Math.abs(end.y - current.y);
    this.sx = current.x < end.x ? 1 : -1;
    this.sy = current.y < end.y ? 1 : -1;
    this.error = this.dx - this.dy;
  }

  /** The number of cells of the whole line, with both ends. */
  size(): number {
    return Math.max(this.dx, this.dy) + 1;
  }

  /** Returns the next cell, beginning with the first. Returns true instead of the last cell. */
  increment(): true | GridPoint {
    const { current, end, dx, dy } = this;
    if (current.x === end.x && current.y === end.y) return true;

    const cell = { ...current };
    const doubled = 2 * this.error;
    if (doubled > -dy) {
      this.error -= dy;
      current.x += this.sx;
    }
    if (doubled < dx) {
      this.error += dx;
      current.y += this.sy;
    }
    return cell;
  }
}
