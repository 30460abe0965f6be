/*
 * Compares `TileSet` with a native `Set` on one shared list of 160,000 tiles. The three groups
 * time filling a set, sliding a window of tiles through it and iterating over it.
 */
import { bench, describe } from "vitest";
import { SeededRandom } from "../basics/SeededRandom";
import { TileSet } from "./TileSet";

// Tiles in the order in which a territory grows: row by row, partly shuffled.
const random = new SeededRandom(1);
const tiles: number[] = [];
for (let y = 300; y < 700; y++) for (let x = 300; x < 700; x++) tiles.push(y * 2000 + x);
// Swaps each tile with one at most 500 places before it. Ending at index 500 keeps `j` from
// falling below 0.
for (let i = tiles.length - 1; i >= 500; i--) {
  const j = i - random.nextInt(0, 500);
  [tiles[i], tiles[j]] = [tiles[j], tiles[i]];
}

const kinds = [
  ["Set", () => new Set<number>()],
  ["TileSet", () => new TileSet()],
] as const;

describe("conquering 160,000 tiles", () => {
  for (const [name, create] of kinds) {
    bench(name, () => {
      const land = create();
      for (const tile of tiles) land.add(tile);
    });
  }
});

describe("moving a border of 2,000 tiles", () => {
  for (const [name, create] of kinds) {
    bench(name, () => {
      const border = create();
      for (let i = 0; i < tiles.length; i++) {
        border.add(tiles[i]);
        // From here on the set holds 2,000 tiles after each step, while the whole list passes
        // through it.
        if (i >= 2000) border.delete(tiles[i - 2000]);
      }
    });
  }
});

describe("iterating over 160,000 tiles", () => {
  for (const [name, create] of kinds) {
    // Filled outside `bench`, so that only the iteration is timed.
    const land = create();
    for (const tile of tiles) land.add(tile);
    const sum = new Uint32Array(1);
    bench(`${name}, forEach`, () => {
      land.forEach((tile) => {
        sum[0] += tile;
      });
    });
    bench(`${name}, for of`, () => {
      for (const tile of land) sum[0] += tile;
    });
  }
});
