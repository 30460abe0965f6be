/*
 * Paints a short fight in which two mirrored swords swing together and stay crossed. `paint`
 * derives the whole pose from the frame number, so frames don't depend on each other. `sword`
 * turns distances along the blade into canvas points, and `line` rasterises them.
 */
import type { PixelCanvas } from "../kit/PixelCanvas";
import { ink, signal } from "../style";
import type { Sheet } from "./Sheet";

interface Point {
  x: number;
  y: number;
}

function line(canvas: PixelCanvas, from: Point, to: Point, colour: string): void {
  // One step for each pixel of the longer axis leaves no gaps. Equal points give zero steps, so
  // the share is set to 0 instead of dividing 0 by 0.
  const steps = Math.max(Math.abs(to.x - from.x), Math.abs(to.y - from.y));
  for (let step = 0; step <= steps; step++) {
    const share = steps === 0 ? 0 : step / steps;
    canvas.set(
      Math.round(from.x + (to.x - from.x) * share),
      Math.round(from.y + (to.y - from.y) * share),
      colour,
    );
  }
}

/** Draws one sword, with its point up and tilted by `angle`. `side` -1 mirrors it. */
function sword(canvas: PixelCanvas, hilt: Point, angle: number, side: 1 | -1): void {
  const along = (distance: number, across = 0): Point => ({
    x: hilt.x + side * (Math.sin(angle) * distance + Math.cos(angle) * across),
    y: hilt.y - Math.cos(angle) * distance + Math.sin(angle) * across,
  });
  line(canvas, along(4), along(16), "#f7fafc");
  line(canvas, along(4, 1), along(15, 1), "#a9b8c8");
  line(canvas, along(3, -2), along(3, 3), signal.gold);
  line(canvas, along(0), along(2), "#8a5a2b");
  const pommel = along(-1);
  canvas.set(Math.round(pommel.x), Math.round(pommel.y), signal.gold);
}

/** Two swords hit each other with sparks, and stay crossed. */
export const conquest: Sheet = {
  width: 21,
  height: 20,
  frames: 10,
  paint(canvas, frame) {
    const swing = Math.min(1, frame / 5);
    // Squaring makes the swing speed up: frame 3 has swing 0.6 and angle 0.11. From frame 5 on, it
    // stays at 0.74.
    const angle = -0.24 + swing * swing * 0.98;
    const apart = 5 + swing * 1.5;
    sword(canvas, { x: 10 - apart, y: 17 }, angle, 1);
    sword(canvas, { x: 10 + apart, y: 17 }, angle, -1);
    // Sparks are drawn after this call, so they get no outline.
    canvas.outline(ink.outline);
    const reach = [5, 6, 7].indexOf(frame);
    if (reach < 0) return;
    const colour = ["#ffffff", "#ffe27a", signal.warn][reach];
    for (const [dx, dy] of [
      [0, -3],
      [-3, -2],
      [3, -2],
      [-4, 1],
      [4, 1],
    ]) {
      canvas.set(
        10 + Math.round(dx * (1 + reach * 0.45)),
        10 + Math.round(dy * (1 + reach * 0.45)),
        colour,
      );
    }
    if (reach === 0) canvas.fill(9, 9, 3, 3, "#ffffff");
  },
};
