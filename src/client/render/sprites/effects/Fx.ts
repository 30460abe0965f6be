/**
 * Something that happens on the map for a moment. Positions are in tiles, which are
 * the pixels of the picture it is drawn on.
 */
export interface Fx {
  /** Goes on by the time given in milliseconds and draws itself. False once it is over. */
  renderTick(elapsed: number, context: CanvasRenderingContext2D): boolean;
}
