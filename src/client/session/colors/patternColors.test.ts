/*
 * Checks the animation at times where the sine is 0, 1 or -1, and the border colour on both sides
 * of the lightness limit.
 */
import { expect, it } from "vitest";
import { Color } from "./Color";
import { animatePaletteColor, teamPatternBorderColor } from "./patternColors";

const lime = Color.fromHsl({ h: 90, s: 0.5, l: 0.5 }, 0.4);

it.each([
  ["hue_shift", {}, 0, {}, [90, 50]],
  ["hue_shift", {}, 500, {}, [120, 50]],
  ["hue_shift", {}, 1500, {}, [60, 50]],
  ["hue_shift", { amplitude: 100 }, 1500, {}, [350, 50]],
  ["hue_shift", {}, 1000, { speedScale: 0.5, amplitudeScale: 2 }, [150, 50]],
  ["pulse", { speedHz: 1 }, 250, {}, [90, 70]],
  ["pulse", { speedHz: 1, amplitude: 300 }, 750, {}, [0, 0]],
] as const)("animates a palette: %s %j at %i ms, %j", (type, settings, time, options, expected) => {
  // After 1500 ms at 0.5 Hz the sine is -1, so the hue moves from 90 to 60, and with an amplitude
  // of 100 to -10, which wraps to 350. In the last row, the lightness would fall below 0 and stops
  // at black, which has hue 0.
  const color = animatePaletteColor(lime, { type, ...settings }, time, options);
  const { h, l } = color.toHsl();
  // The channels are rounded, which causes a small error.
  expect(Math.abs(h - expected[0])).toBeLessThan(1);
  expect(Math.abs(l * 100 - expected[1])).toBeLessThan(0.5);
  expect(color.a).toBe(0.4);
});

it.each([
  { l: 60, c: 40, h: 30, border: { l: 28, c: 34, h: 30 } },
  { l: 40, c: 40, h: 300, border: { l: 72, c: 44, h: 300 } },
])("gives a team's pattern a contrasting colour for $l, $c, $h", ({ border, ...territory }) => {
  // A lightness of 60 drops by 32 to 28 with chroma 40 * 0.85 = 34, while 40 rises to 72 with
  // chroma 44.
  const lch = teamPatternBorderColor(Color.fromLch(territory)).toLch();
  for (const channel of ["l", "c", "h"] as const) {
    expect(Math.abs(lch[channel] - border[channel])).toBeLessThan(1.5);
  }
});
