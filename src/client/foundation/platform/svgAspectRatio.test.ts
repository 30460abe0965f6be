/*
 * Checks that `readAspectRatio` prefers a usable viewBox, falls back to width and height, and
 * otherwise returns null.
 */
import { expect, it } from "vitest";
import { readAspectRatio } from "./svgAspectRatio";

it.each([
  ['<svg viewBox="0 0 300 150" width="10" height="10"/>', 2],
  ["<svg width='40px' height='20px' viewbox='0,0,0,10'/>", 2],
  ['<svg stroke-width="3" height="20"/>', null],
  ["<html>Not found</html>", null],
])("reads the aspect ratio of %s", (svg, ratio) => {
  expect(readAspectRatio(svg)).toBe(ratio);
});
