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

test("what was known before land sank stays as it was", () => {
  const map = drawnMap("~.~..~");
  const tiles = [0, 1, 2, 3, 4, 5];
  const known = [ConnectedComponents.of(map)];
  for (const tile of [1, 4]) {
    map.setWater(tile);
    known.push(known[known.length - 1].after([tile]));
  }
  expect(known.map((then) => tiles.map((tile) => then.getComponentId(tile)))).toEqual([
    [1, 255, 2, 255, 255, 3],
    [1, 1, 1, 255, 255, 2],
    [1, 1, 1, 255, 2, 2],
  ]);
  expect(known.map((then) => tiles.filter((tile) => then.isWater(tile)).length)).toEqual([3, 4, 5]);
});
