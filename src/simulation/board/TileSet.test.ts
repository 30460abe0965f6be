/*
 * Checks that tile sets keep the contents and the order of a native `Set`. Random changes make
 * both kinds of set grow and shrink. Other tests change a set during an iteration, whose position
 * must then be carried over to the packed slots. The last test covers sets that share a slot
 * table.
 */
import { expect, test } from "vitest";
import { SeededRandom } from "../basics/SeededRandom";
import { ExclusiveTileSet, TileSet } from "./TileSet";

test("a tile that is deleted and added again moves to the end", () => {
  const set = new TileSet([5, 3, 9, 5]);
  expect(set.delete(3)).toBe(true);
  expect(set.delete(3)).toBe(false);
  set.add(3);
  expect([...set]).toEqual([5, 9, 3]);
  expect(set.size).toBe(3);
});

// Kind 1 uses the odd entries of the table. Tile 3999 * 977 has its entry at 2 * 3999 * 977 + 1,
// which is still inside.
test.each([
  ["has its own index", () => new TileSet()],
  ["shares a slot table", () => new ExclusiveTileSet(new Uint32Array(2 * 4000 * 977), 1)],
])("a set that %s equals a native set while it grows and shrinks", (_, create) => {
  const random = new SeededRandom(7);
  const tiles = create();
  const expected = new Set<number>();
  for (let step = 0; step < 60_000; step++) {
    // The set grows and shrinks in turn, so that its arrays are enlarged and packed.
    const growing = Math.floor(step / 5000) % 2 === 0;
    const tile = random.nextInt(0, 4000) * 977;
    if (random.chance(4) !== growing) {
      tiles.add(tile);
      expected.add(tile);
    } else {
      expect(tiles.delete(tile)).toBe(expected.delete(tile));
    }
    // Compares at two steps in a row, because the first `toArray` caches its array and a change at
    // the second step must discard it.
    if (step % 1000 > 1) continue;
    expect([...tiles]).toEqual([...expected]);
    expect([...tiles.toArray()]).toEqual([...expected]);
  }
  for (let i = 0; i < 4000; i++) expect(tiles.has(i * 977)).toBe(expected.has(i * 977));
});

// Deletes and adds other tiles at every step of an iteration, so that the set is packed meanwhile.
function changeOthers(
  set: { add(tile: number): unknown; delete(tile: number): boolean },
  tile: number,
) {
  for (let i = 1; i <= 3; i++) set.delete((tile * 7 + i * 31) % 500);
  // Tiles from 1000 up add nothing more, so the iteration comes to an end.
  if (tile < 500) set.add(1000 + tile);
  if (tile === 499) set.delete(tile);
}

test("an iteration continues correctly while the set changes and is packed", () => {
  const start = Array.from({ length: 500 }, (_, i) => i);
  const expected: number[] = [];
  const native = new Set(start);
  for (const tile of native) {
    expected.push(tile);
    changeOthers(native, tile);
  }

  const iterated: number[] = [];
  const first = new TileSet(start);
  for (const tile of first) {
    iterated.push(tile);
    changeOthers(first, tile);
  }
  expect(iterated).toEqual(expected);

  const visited: number[] = [];
  const second = new TileSet(start);
  second.forEach((tile) => {
    visited.push(tile);
    changeOthers(second, tile);
  });
  expect(visited).toEqual(expected);
});

test("an interrupted iterator continues correctly after the set was packed", () => {
  const set = new TileSet(Array.from({ length: 200 }, (_, i) => i));
  const iterator = set.values();
  for (let i = 0; i < 150; i++) iterator.next();
  // The set is packed when tile 133 is deleted, as 134 free slots are then more than twice the 66
  // tiles. The iterator's position 150 becomes 16, for the tiles 134 to 149. The deletions below
  // pack the set again, and 16 becomes 1, because only 149 is left of those.
  for (let i = 0; i < 149; i++) set.delete(i);
  for (let i = 0; i < 300; i++) set.add(1000 + i);
  for (let i = 0; i < 290; i++) set.delete(1000 + i);
  expect([...iterator]).toEqual([
    ...Array.from({ length: 50 }, (_, i) => 150 + i),
    ...Array.from({ length: 10 }, (_, i) => 1290 + i),
  ]);
});

test("a tile can move from one exclusive set to another", () => {
  const table = new Uint32Array(2 * 8);
  const [red, blue] = [new ExclusiveTileSet(table, 0), new ExclusiveTileSet(table, 0)];
  for (const tile of [0, 4, 7]) red.add(tile);
  expect([0, 4, 7].map((tile) => blue.has(tile))).toEqual([false, false, false]);
  // The deletion must come first: `add` does nothing while the shared table still has an entry for
  // the tile.
  red.delete(4);
  blue.add(4);
  expect([red.has(4), blue.has(4), [...red], [...blue]]).toEqual([false, true, [0, 7], [4]]);
});
