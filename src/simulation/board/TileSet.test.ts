import { expect, test } from "vitest";
import { SeededRandom } from "../basics/SeededRandom";
import { ExclusiveTileSet, TileSet } from "./TileSet";

test("a tile that is added again goes to the end", () => {
  const set = new TileSet([5, 3, 9, 5]);
  expect(set.delete(3)).toBe(true);
  expect(set.delete(3)).toBe(false);
  set.add(3);
  expect([...set]).toEqual([5, 9, 3]);
  expect(set.size).toBe(3);
});

test.each([
  ["searches for its tiles", () => new TileSet()],
  ["shares a table with others", () => new ExclusiveTileSet(new Uint32Array(2 * 4000 * 977), 1)],
])("a set that %s behaves as a native one through growth, packing and clearing", (_, create) => {
  const random = new SeededRandom(7);
  const tiles = create();
  const expected = new Set<number>();
  for (let step = 0; step < 60_000; step++) {
    // Phases of growth and of decay, so that the arrays grow, fill with gaps and shrink.
    const growing = Math.floor(step / 5000) % 2 === 0;
    const tile = random.nextInt(0, 4000) * 977;
    if (random.chance(4) !== growing) {
      tiles.add(tile);
      expected.add(tile);
    } else {
      expect(tiles.delete(tile)).toBe(expected.delete(tile));
    }
    if (step % 1000 > 1) continue;
    expect([...tiles]).toEqual([...expected]);
    expect([...tiles.toArray()]).toEqual([...expected]);
  }
  for (let i = 0; i < 4000; i++) expect(tiles.has(i * 977)).toBe(expected.has(i * 977));
});

// Every tile deletes some others and adds new ones, enough to pack the set on the way.
function disturb(set: { add(tile: number): unknown; delete(tile: number): boolean }, tile: number) {
  for (let i = 1; i <= 3; i++) set.delete((tile * 7 + i * 31) % 500);
  if (tile < 500) set.add(1000 + tile);
  if (tile === 499) set.delete(tile);
}

test("a walk goes on through deletions, additions and packing", () => {
  const start = Array.from({ length: 500 }, (_, i) => i);
  const expected: number[] = [];
  const native = new Set(start);
  for (const tile of native) {
    expected.push(tile);
    disturb(native, tile);
  }

  const iterated: number[] = [];
  const first = new TileSet(start);
  for (const tile of first) {
    iterated.push(tile);
    disturb(first, tile);
  }
  expect(iterated).toEqual(expected);

  const visited: number[] = [];
  const second = new TileSet(start);
  second.forEach((tile) => {
    visited.push(tile);
    disturb(second, tile);
  });
  expect(visited).toEqual(expected);
});

test("a walk that was left half way finds its place after the set was packed", () => {
  const set = new TileSet(Array.from({ length: 200 }, (_, i) => i));
  const walk = set.values();
  for (let i = 0; i < 150; i++) walk.next();
  for (let i = 0; i < 149; i++) set.delete(i);
  for (let i = 0; i < 300; i++) set.add(1000 + i);
  for (let i = 0; i < 290; i++) set.delete(1000 + i);
  expect([...walk]).toEqual([
    ...Array.from({ length: 50 }, (_, i) => 150 + i),
    ...Array.from({ length: 10 }, (_, i) => 1290 + i),
  ]);
});

test("a tile of exclusive sets belongs to the one that got it last", () => {
  const table = new Uint32Array(2 * 8);
  const [red, blue] = [new ExclusiveTileSet(table, 0), new ExclusiveTileSet(table, 0)];
  for (const tile of [0, 4, 7]) red.add(tile);
  expect([0, 4, 7].map((tile) => blue.has(tile))).toEqual([false, false, false]);
  red.delete(4);
  blue.add(4);
  expect([red.has(4), blue.has(4), [...red], [...blue]]).toEqual([false, true, [0, 7], [4]]);
});
