/**
 * Something that shows a part of the match: a layer of the map, or a panel of the page.
 * Page elements live longer than a match, so `init` forgets the last one.
 */
export interface Layer {
  /** Once for every match, in the order of the layers. */
  init?(): void;
  /** After the match has moved on. */
  tick?(): void;
  /** The least time between two ticks. 0, or none, takes part in each. */
  getTickIntervalMs?(): number;
  /** Once for every picture. */
  renderLayer?(context: CanvasRenderingContext2D): void;
  /**
   * Whether the layer draws in the space of the map, whose middle is (0, 0) and whose
   * tiles measure 1. Otherwise it draws in pixels of the screen.
   */
  shouldTransform?(): boolean;
  /** Draws everything anew, after the graphics were lost. */
  redraw?(): void;
  /** At the end of the match: gives back all that it took. */
  destroy?(): void;
}

/** A layer under the name that tells it apart. */
export interface NamedLayer {
  readonly name: string;
  readonly layer: Layer;
}
