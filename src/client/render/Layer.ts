/**
 * A layer of the map or a panel of the page, which shows a part of the match. Panels stay on
 * the page from match to match, so their `init` has to reset them.
 */
export interface Layer {
  /** Called once for every match, in the order of the layers. */
  init?(): void;
  /** Called after one or several updates of the match. */
  tick?(): void;
  /** The minimum time between two ticks. 0 by default. */
  getTickIntervalMs?(): number;
  /** Called for every drawn frame. */
  renderLayer?(context: CanvasRenderingContext2D): void;
  /**
   * Whether the layer draws in map coordinates, in which the middle of the map is (0, 0) and a
   * tile measures 1. By default the layer draws in pixels of the screen.
   */
  shouldTransform?(): boolean;
  /** Draws everything again, for example after the canvas context was lost. */
  redraw?(): void;
  /** Called at the end of the match, to release what the layer holds. */
  destroy?(): void;
}

/** A layer with its name for timings and error messages. */
export interface NamedLayer {
  readonly name: string;
  readonly layer: Layer;
}
