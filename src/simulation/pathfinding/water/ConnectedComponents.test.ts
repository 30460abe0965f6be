import { expect, test } from "vitest";
import { drawnMap } from "../../testing/drawnMaps";
import { ConnectedComponents } from "./ConnectedComponents";

function numbersOf(...rows: string[]): number[] {
  const map = drawnMap(...rows);
  const components = ConnectedComponents.of(map);
  return Array.from({ length: rows.join("").length }, (_, tile) => components.getComponentId(tile));
}

test("numbers waters in order of their first tiles, however they wind", () => {
  const land = 255;
  expect(numbersOf(".~.~", "~~.~", "~.~~", "~~~.", "..~.", "~.~~")).toEqual([
    ...[land, 1, land, 1],
    ...[1, 1, land, 1],
    ...[1, land, 1, 1],
    ...[1, 1, 1, land],
    ...[land, land, 1, land],
    ...[2, land, 1, 1],
  ]);
});

test("keeps hundreds of lakes apart, and none of them is land", () => {
  const numbers = numbersOf("~.".repeat(300)).filter((_, tile) => tile % 2 === 0);
  expect(new Set(numbers).size).toBe(300);
  expect(numbers).not.toContain(255);
  expect(numbers.slice(252, 256)).toEqual([253, 254, 256, 257]);
});
