import type { TransformHandler } from "../../session/camera/TransformHandler";

/** A marker or a text at a place of the map, drawn in pixels of the screen. */
export interface ScreenEffect {
  /** Draws the effect `elapsed` milliseconds after the last call. Returns false after its end. */
  render(context: CanvasRenderingContext2D, elapsed: number): boolean;
}

/** In tiles. */
export interface MapPoint {
  readonly x: number;
  readonly y: number;
}

export function middleOf({ x, y }: MapPoint): MapPoint {
  return { x: x + 0.5, y: y + 0.5 };
}

/** Enlarges markers of a fixed size when the camera is close to the map. */
export function zoomFactor({ scale }: TransformHandler): number {
  return Math.max(1, scale / 10);
}
