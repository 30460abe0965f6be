/** One colour for each quarter of the progress. */
const fillColors = [
  "rgb(232, 25, 25)",
  "rgb(240, 122, 25)",
  "rgb(202, 231, 15)",
  "rgb(44, 239, 18)",
];

/** A bar in a black frame. Lengths are in tiles, and (0, 0) is the tile of the unit. */
export class ProgressBar {
  constructor(
    private readonly x: number,
    private readonly y: number,
    private readonly w: number,
    private readonly h: number,
    /** From 0 to 1. */
    private readonly progress: number,
  ) {}

  draw(context: CanvasRenderingContext2D): void {
    const { x, y, w, h, progress } = this;
    context.fillStyle = "black";
    context.fillRect(x - 1, y - 1, w, h);
    const quarter = Math.floor(progress * fillColors.length);
    context.fillStyle = fillColors[Math.min(quarter, fillColors.length - 1)];
    // At least one tile is filled, so that the bar never looks empty.
    context.fillRect(x, y, Math.max(1, Math.floor(progress * (w - 2))), h - 2);
  }
}
