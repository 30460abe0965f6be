import { clamp } from "../../../../simulation/basics/numbers";

// Points are in pixels from the middle of the menu, angles in radians clockwise from the top.

export interface Point {
  readonly x: number;
  readonly y: number;
}

export const CENTER_RADIUS = 30;

/** In pixels. As wide as a slice's outline, so that the outlines of two slices meet. */
const GAP = 2;
const SCREEN_MARGIN = 10;

/** The first ring leaves room for the center button, later rings for the ring that opened them. */
export function ringRadii(level: number): { inner: number; outer: number } {
  return level === 0 ? { inner: 40, outer: 95 } : { inner: 75, outer: 140 };
}

export interface SliceShape {
  readonly outline: string;
  /** Has no gaps, so that a click between two slices hits one of them. */
  readonly touchArea: string;
  readonly middle: Point;
}

/** Divides the ring into equal slices. The middle of the first one is at the top. */
export function sliceShape(level: number, index: number, count: number): SliceShape {
  const { inner, outer } = ringRadii(level);
  const middle = (index / count) * 2 * Math.PI;
  const half = Math.PI / count;
  const innerEdge = level === 0 ? CENTER_RADIUS : inner;
  return {
    outline: arc(inner, outer, middle, half, GAP),
    // Not 0: an SVG arc that begins and ends at the same point isn't drawn.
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

/** The middle of the menu: as near to the anchor as possible, with the whole ring on the screen. */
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
