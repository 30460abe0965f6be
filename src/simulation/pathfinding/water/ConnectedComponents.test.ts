/*
 * Checks the numbers of bodies of water on drawn maps, listed by tile index row by row, and that
 * `after` leaves earlier versions as they were.
 */
import { expect, test } from "vitest";
import { drawnMap } from "../../testing/drawnMaps";
import { ConnectedComponents } from "./ConnectedComponents";

function numbersOf(...rows: string[]): number[] {
  const map = drawnMap(...rows);
  const components = ConnectedComponents.of(map);
  return Array.from({ length: rows.join("").length }, (_, tile) => components.getComponentId(tile));
}

test("numbers bodies of water in the order of their first tiles", () => {
  const land = 255;
  // The water at tiles 1 and 3 starts with separate labels, which join only at tile 14 in the
  // fourth row, so both sides are body 1.
  expect(numbersOf(".~.~", "~~.~", "~.~~", "~~~.", "..~.", "~.~~")).toEqual([
    ...[land, 1, land, 1],
    ...[1, 1, land, 1],
    ...[1, land, 1, 1],
    ...[1, 1, 1, land],
    ...[land, land, 1, land],
    ...[2, land, 1, 1],
  ]);
});

test("gives hundreds of lakes different numbers, and none that of land", () => {
  const numbers = numbersOf("~.".repeat(300)).filter((_, tile) => tile % 2 === 0);
  expect(new Set(numbers).size).toBe(300);
  expect(numbers).not.toContain(255);
  // The lake at index 253 gets number 254, and the next one skips 255, the id of land.
  expect(numbers.slice(252, 256)).toEqual([253, 254, 256, 257]);
});

test("older versions don't change when land turns into water", () => {
  const map = drawnMap("~.~..~");
  const tiles = [0, 1, 2, 3, 4, 5];
  const versions = [ConnectedComponents.of(map)];
  for (const tile of [1, 4]) {
    map.setWater(tile);
    // `after` must be called on the newest version. Tile 1 gets label 4 here, which the first
    // version reads as land because it knows only the labels 0 to 3.
    versions.push(versions[versions.length - 1].after([tile]));
  }
  expect(versions.map((version) => tiles.map((tile) => version.getComponentId(tile)))).toEqual([
    [1, 255, 2, 255, 255, 3],
    [1, 1, 1, 255, 255, 2],
    [1, 1, 1, 255, 2, 2],
  ]);
  expect(versions.map((version) => tiles.filter((tile) => version.isWater(tile)).length)).toEqual([
    3, 4, 5,
  ]);
});
