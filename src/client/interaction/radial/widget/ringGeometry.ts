import { clamp } from "../../../../simulation/basics/numbers";

// In pixels from the middle of the menu. Angles are in radians, clockwise from the top.

export interface Point {
  readonly x: number;
  readonly y: number;
}

export const CENTER_RADIUS = 30;

/** From a slice to the next: as wide as an outline, so that the two outlines meet. */
const GAP = 2;
const SCREEN_MARGIN = 10;

/** The first ring leaves room for the button, the others for the ring that they came from. */
export function ringRadii(level: number): { inner: number; outer: number } {
  return level === 0 ? { inner: 40, outer: 95 } : { inner: 75, outer: 140 };
}

export interface SliceShape {
  readonly outline: string;
  /** Without the gaps, in which nobody means to click. */
  readonly touchArea: string;
  readonly middle: Point;
}

/** Equal slices, the first of them centred straight up. */
export function sliceShape(level: number, index: number, count: number): SliceShape {
  const { inner, outer } = ringRadii(level);
  const middle = (index / count) * 2 * Math.PI;
  const half = Math.PI / count;
  const innerEdge = level === 0 ? CENTER_RADIUS : inner;
  return {
    outline: arc(inner, outer, middle, half, GAP),
    // A full circle without any would begin where it ends, and vanish.
    touchArea: arc(innerEdge, outer, middle, half, 0.01),
    middle: pointAt((inner + outer) / 2, middle),
  };
}

function arc(inner: number, outer: number, middle: number, half: number, gap: number): string {
  const isLarge = half > Math.PI / 2 ? 1 : 0;
  const corner = (radius: number, side: -1 | 1) => {
    const { x, y } = pointAt(radius, middle + side * (half - gap / 2 / radius));
    return `${x.toFixed(3)} ${y.toFixed(3)}`;
  };
  return [
    `M${corner(outer, -1)}`,
    `A${outer} ${outer} 0 ${isLarge} 1 ${corner(outer, 1)}`,
    `L${corner(inner, 1)}`,
    `A${inner} ${inner} 0 ${isLarge} 0 ${corner(inner, -1)}Z`,
  ].join("");
}

function pointAt(radius: number, angle: number): Point {
  return { x: radius * Math.sin(angle), y: -radius * Math.cos(angle) };
}

/** As near to the finger as a whole ring fits on the screen. */
export function placeRing(
  level: number,
  anchor: Point,
  screen: { width: number; height: number },
): Point {
  const margin = Math.max(ringRadii(level).outer, CENTER_RADIUS) + SCREEN_MARGIN;
  const place = (at: number, size: number) =>
    2 * margin > size ? size / 2 : clamp(at, margin, size - margin);
  return { x: place(anchor.x, screen.width), y: place(anchor.y, screen.height) };
}
