import type { PixelCanvas } from "../kit/PixelCanvas";

/** The colours of a cloud, from dark to light. */
export type Ramp = readonly string[];

export interface Puff {
  x: number;
  y: number;
  radius: number;
  ramp: Ramp;
  /** Whether the puff is brightest in its middle. Other puffs are lit from the upper left. */
  glows?: boolean;
  /** How much of the puff has dissolved, from 0 to 1. It begins at the edge. */
  dissolved?: number;
}

/** A random number from 0 to 1, which is always the same for the same place. */
export function randomAt(x: number, y: number): number {
  let bits = Math.imul(x + 61, 0x27d4eb2d) ^ Math.imul(y + 17, 0x165667b1);
  bits = Math.imul(bits ^ (bits >>> 15), 0x85ebca6b);
  return ((bits ^ (bits >>> 13)) >>> 0) / 2 ** 32;
}

/** Draws clouds as small shaded balls. Later ones cover earlier ones. */
export function drawPuffs(canvas: PixelCanvas, puffs: readonly Puff[]): void {
  for (const { x, y, radius, ramp, glows = false, dissolved = 0 } of puffs) {
    const reach = Math.ceil(radius);
    for (let py = Math.floor(y) - reach; py <= Math.ceil(y) + reach; py++) {
      for (let px = Math.floor(x) - reach; px <= Math.ceil(x) + reach; px++) {
        const dx = (px - x) / radius;
        const dy = (py - y) / radius;
        const distance = Math.sqrt(dx * dx + dy * dy);
        if (distance > 1) continue;
        if (dissolved > 0 && randomAt(px, py) * 0.45 + (1 - distance) * 0.55 < dissolved) continue;
        const light = glows ? 1 - distance * distance : 0.5 - dx * 0.28 - dy * 0.42;
        const step = Math.floor(light * ramp.length + (randomAt(py, px) - 0.5) * 0.35);
        canvas.set(px, py, ramp[Math.max(0, Math.min(ramp.length - 1, step))]);
      }
    }
  }
}

export const fire: Ramp = ["#b3261e", "#ec5a1c", "#ff9a2e", "#ffd257", "#fff6c8"];
export const blaze: Ramp = ["#ff9a2e", "#ffd257", "#fff3b0", "#ffffff"];
export const ember: Ramp = ["#6b1f1a", "#a8321c", "#e0601f", "#ffa338"];
export const soot: Ramp = ["#23252b", "#383a42", "#555760", "#777a84"];
export const smoke: Ramp = ["#4b4e57", "#6e727c", "#969aa3", "#c2c5cb"];
export const steam: Ramp = ["#7d828c", "#a5a9b1", "#cdd0d5", "#eff0f2"];
export const dust: Ramp = ["#8d8474", "#b3a994", "#d6cdb8"];
