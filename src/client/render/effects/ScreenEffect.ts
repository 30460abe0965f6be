import type { TransformHandler } from "../../session/camera/TransformHandler";

/** A sign for the player that lies over a place of the map, in pixels of the screen. */
export interface ScreenEffect {
  /** Goes on by the time given in milliseconds and draws itself. False once it is over. */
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

/** Signs of a fixed size grow once the player is close to the map. */
export function zoomFactor({ scale }: TransformHandler): number {
  return Math.max(1, scale / 10);
}
