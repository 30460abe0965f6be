/**
 * A short visual effect on the map. Positions are in tiles: effects are drawn to a canvas
 * with one pixel per tile.
 */
export interface Fx {
  /** Draws the effect `elapsed` milliseconds after the last call. Returns false after its end. */
  renderTick(elapsed: number, context: CanvasRenderingContext2D): boolean;
}
