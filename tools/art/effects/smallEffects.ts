/*
 * Paints the small looping fires and smoke, and a puff of dust. Smoke comes from `column`, which
 * turns a frame into puff ages that each sheet maps to position, size and colour. Fire comes from
 * ready-made pixel pictures, which `miniFire` and `miniSmokeAndFire` share.
 */
import { PixelCanvas } from "../kit/PixelCanvas";
import { drawPuffs, dust, type Puff, smoke, soot, steam } from "./Puffs";
import type { Sheet } from "./Sheet";

const flamePalette = {
  R: "#c9341f",
  O: "#ff7d24",
  Y: "#ffc845",
  W: "#fff6c8",
  s: "#8b8f98",
  d: "#5f636d",
};

/**
 * Each text has 13 rows of 7 characters, the size of `miniFire`. Both users pick by frame number,
 * so the order is the animation.
 */
const flames = [
  `....... ....... ...s... ....... ....... ...R... ...O... ..ROO.. ..OYO.. .ROYOR. .OYWYO. .RYWYR. ..ROR..`,
  `....... ...s... ....... ....d.. ....... ....R.. ...RO.. ..ROO.. ..OYOR. .ROYYO. .OYWYO. .RYWYR. ..ROR..`,
  `...s... ....... ....... ...d... ....R.. ...R... ...OR.. ..OOO.. .ROYO.. .OYYOR. .OYWYO. .RYWYR. ..ROR..`,
  `....... ....... ...d... ....... ...R... ....... ..RO... ..OOR.. .ROYO.. .OYYOR. .OYWYO. .RYWYR. ..ROR..`,
  `....... ..s.... ....... ..d.... ....... ..R.... ..OR... ..OOR.. .ROYO.. .OYYOR. .OYWYO. .RYWYR. ..ROR..`,
  `..s.... ....... ....... ...d... ..R.... ...R... ..RO... ..OOO.. ..OYOR. .ROYYO. .OYWYO. .RYWYR. ..ROR..`,
].map((frame) => PixelCanvas.fromText(frame, flamePalette));

export const miniFire: Sheet = {
  width: 7,
  height: 13,
  frames: 6,
  paint: (canvas, frame) => canvas.draw(flames[frame], 0, 0),
};

/**
 * One frame of smoke that repeats without a jump. `path` gives a puff for each age from 0 to 1.
 * All puffs follow each other at equal distances, so that the last frame leads to the first.
 */
function column(frame: number, frames: number, puffs: number, path: (age: number) => Puff): Puff[] {
  // Frame 2 of 4 with 3 puffs gives the ages 0.17, 0.5 and 0.83. After a full cycle each puff has
  // reached the starting age of the next one. `frames` must equal the sheet's own count, or the
  // loop jumps.
  const ages = Array.from({ length: puffs }, (_, index) => (index + frame / frames) / puffs);
  // Oldest first, so that fresh smoke comes last in the list.
  return ages.sort((a, b) => b - a).map(path);
}

/**
 * One and a half waves over a puff's life: right, left, and right again, with no offset at the
 * start and end.
 */
const sway = (age: number) => Math.sin(age * Math.PI * 3);

export const miniSmoke: Sheet = {
  width: 11,
  height: 12,
  frames: 4,
  paint: (canvas, frame) =>
    drawPuffs(
      canvas,
      column(frame, 4, 3, (age) => ({
        x: 2.5 + age * 4.6 + sway(age) * 0.8,
        y: 10 - age * 7.6,
        radius: 1.5 + age * 1.3,
        ramp: age < 0.4 ? smoke : steam,
        dissolved: Math.max(0, age - 0.6) * 1.2,
      })),
    ),
};

export const miniBigSmoke: Sheet = {
  width: 24,
  height: 16,
  frames: 5,
  paint(canvas, frame) {
    const rising = column(frame, 5, 4, (age) => ({
      x: 8.5 + age * 7.5 + sway(age) * 3.2,
      y: 12.4 - age * 8.6,
      radius: 3 + age * 1.9,
      ramp: age < 0.35 ? soot : age < 0.7 ? smoke : steam,
      dissolved: Math.max(0, age - 0.62) * 1.5,
    }));
    drawPuffs(canvas, rising);
  },
};

export const miniSmokeAndFire: Sheet = {
  width: 24,
  height: 16,
  frames: 6,
  paint(canvas, frame) {
    const rising = column(frame, 6, 4, (age) => ({
      x: 8 + age * 9.5 + sway(age) * 2,
      y: 9.6 - age * 5.8,
      radius: 3.1 + age * 1.5,
      ramp: age < 0.4 ? soot : smoke,
      dissolved: Math.max(0, age - 0.6) * 1.4,
    }));
    drawPuffs(canvas, rising);
    // Drawn after the smoke to cover its base. The flames are two frames apart so that they don't
    // flicker in step, and the remainder wraps the index: frame 4 of the middle flame uses picture
    // 0.
    [1, 6, 11].forEach((left, index) => {
      canvas.draw(flames[(frame + index * 2) % 6], left, index === 1 ? 3 : 2);
    });
  },
};

export const dustPuff: Sheet = {
  width: 9,
  height: 7,
  frames: 3,
  paint(canvas, frame) {
    // These three tables need one entry per frame, so a higher frame count needs longer tables.
    const spread = [0.6, 1.8, 2.7][frame];
    const radius = [1.5, 1.7, 1.3][frame];
    const dissolved = [0, 0.1, 0.45][frame];
    const around = [
      [-1, 0.35],
      [1, 0.35],
      [0, -0.7],
    ];
    drawPuffs(
      canvas,
      around.map(([dx, dy]) => ({
        x: 4 + dx * spread,
        y: 4 + dy * spread,
        radius,
        ramp: dust,
        dissolved,
      })),
    );
  },
};
