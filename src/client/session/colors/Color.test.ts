/*
 * Checks colour conversion, parsing and channel limits against known values and by converting back
 * and forth. Exact comparisons work because the constructor rounds channels to whole numbers.
 */
import { expect, it } from "vitest";
import { Color, labDifference } from "./Color";

it("uses the white point D50", () => {
  const { l, a, b } = new Color(255, 0, 0).toLab();
  // Relative to D65, the same red would round to 53, 80, 67.
  expect([l, a, b].map(Math.round)).toEqual([54, 81, 70]);
  // A pair from the published test data of CIEDE2000.
  const difference = labDifference({ l: 50, a: 2.6772, b: -79.7751 }, { l: 50, a: 0, b: -82.7485 });
  expect(difference).toBeCloseTo(2.0425, 4);
});

it.each([
  ["#1748a0", "rgb(23, 72, 160)"],
  [" #FFF", "rgb(255, 255, 255)"],
  ["#00000033", "rgba(0, 0, 0, 0.2)"],
  ["red;background:url(//elsewhere)", undefined],
  ["", undefined],
])("reads %j as %s", (text, color) => {
  // Surrounding spaces are trimmed, and the alpha byte 33 is 51 / 255 = 0.2. Text that isn't a hex
  // colour gives undefined.
  expect(Color.parse(text)?.toRgbString()).toBe(color);
});

it("is unchanged after a conversion to another colour space and back", () => {
  for (const color of [new Color(9, 130, 250, 0.5), new Color(128, 128, 128), new Color(0, 0, 0)]) {
    expect(Color.fromHsl(color.toHsl(), color.a)).toEqual(color);
    expect(Color.fromLch(color.toLch(), color.a)).toEqual(color);
  }
});

it("limits all channels to their range", () => {
  // The alpha of 2 is cut to 1, which is also the default on the right.
  expect(new Color(300, -4, 12.6, 2)).toEqual(new Color(255, 0, 13));
  expect(new Color(200, 30, 30).lighten(0.9).toHex()).toBe("#ffffff");
  expect(new Color(200, 30, 30).darken(0.9).toHex()).toBe("#000000");
  // No screen can show this green.
  expect(Color.fromLch({ l: 80, c: 130, h: 140 }).r).toBe(0);
});
