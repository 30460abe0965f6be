/*
 * Pins down how the map packs its bits, counts its tiles, treats its edges and orders its results.
 * The maps are tiny and mostly flat land, so that the expected tile numbers can be worked out by
 * hand: a tile is its row times the width, plus its column.
 */
import { expect, test } from "vitest";
import { TerrainType } from "../../protocol/vocabulary";
import { GameMap } from "./GameMap";

/**
 * The low five bits of a terrain byte are the magnitude, so `LAND | 9` is land of height 9.
 */
const LAND = 0b1000_0000;
const OCEAN = 0b0010_0000;

function flatMap(width: number, height: number): GameMap {
  return new GameMap(width, height, new Uint8Array(width * height).fill(LAND), width * height);
}

test("only whole numbers inside the map are valid", () => {
  const map = flatMap(5, 4);
  // 3 * 5 + 4 = 19, the last of the 20 tiles.
  expect(map.ref(4, 3)).toBe(19);
  for (const ref of [0, 19]) expect(map.isValidRef(ref)).toBe(true);
  for (const ref of [-1, 20, 5.5, Number.NaN, Number.POSITIVE_INFINITY]) {
    expect(map.isValidRef(ref)).toBe(false);
  }
  expect(() => map.ref(-1, 0)).toThrow("Invalid coordinates: -1,0");
  expect(() => map.ref(1.5, 0)).toThrow("Invalid coordinates: 1.5,0");
  expect(() => new GameMap(5, 4, new Uint8Array(19), 0)).toThrow(
    "Terrain data length 19 doesn't match dimensions 5x4",
  );
});

test("changing the owner keeps the fallout, and the reverse", () => {
  const map = flatMap(3, 3);
  map.setOwnerID(4, 4095);
  map.setFallout(4, true);
  // The repetition is deliberate: it must neither toggle the fallout off nor count the tile twice.
  map.setFallout(4, true);
  expect([map.ownerID(4), map.numTilesWithFallout()]).toEqual([4095, 1]);
  expect(() => map.setOwnerID(4, 4096)).toThrow("Player ID 4096 exceeds maximum value 4095");
  map.setOwnerID(4, 7);
  expect([map.ownerID(4), map.hasFallout(4)]).toEqual([7, true]);
  map.setFallout(4, false);
  // Tile 5 has no fallout, so clearing it must not take the total below 0.
  map.setFallout(5, false);
  expect([map.ownerID(4), map.numTilesWithFallout()]).toEqual([7, 0]);
});

test.each([
  [LAND | 9, TerrainType.Plains, 2, false],
  [LAND | 10, TerrainType.Highland, 1, false],
  [LAND | 20, TerrainType.Mountain, 1, false],
  [LAND | 31, TerrainType.Mountain, 1, true],
  [OCEAN | 3, TerrainType.Ocean, 2, false],
  [12, TerrainType.Lake, 1, false],
])("reads the terrain byte %i", (byte, type, cost, impassable) => {
  const map = new GameMap(1, 1, Uint8Array.of(byte), 1);
  expect([map.terrainType(0), map.cost(0), map.isImpassable(0)]).toEqual([type, cost, impassable]);
});

test("only passable land turns into water", () => {
  // Passable land with magnitude 5 and the shoreline bit, impassable land, and ocean. The first
  // becomes 0, so its shoreline bit goes too.
  const map = new GameMap(3, 1, Uint8Array.of(LAND | 0b0100_0101, LAND | 31, OCEAN | 2), 2);
  for (const tile of [0, 1, 2]) map.setWater(tile);
  expect([...map.terrainCopy()]).toEqual([0, LAND | 31, OCEAN | 2]);
  expect(map.numLandTiles()).toBe(1);
});

test("a packed update copies a tile to another map", () => {
  const map = flatMap(2, 1);
  const mirror = flatMap(2, 1);
  const sendTo = (tile: number) =>
    mirror.updateTile(tile, map.tileState(tile) | (map.terrainByte(tile) << 16));
  map.setOwnerID(1, 12);
  map.setFallout(1, true);
  // False although the owner and the fallout were copied, because the result tells of terrain
  // only.
  expect(sendTo(1)).toBe(false);
  expect([mirror.ownerID(1), mirror.numTilesWithFallout()]).toEqual([12, 1]);
  map.setWater(1);
  map.setFallout(1, false);
  expect(sendTo(1)).toBe(true);
  expect([mirror.numLandTiles(), mirror.numTilesWithFallout()]).toEqual([1, 0]);
});

test("neighbors are above, below, left and right, and never in the next row", () => {
  const map = flatMap(4, 3);
  const buffer = new Uint32Array(4);
  // Tile 7 ends the second row and tile 8 begins the third, so neither may list the other.
  for (const [tile, expected] of [
    [0, [4, 1]],
    [5, [1, 9, 4, 6]],
    [7, [3, 11, 6]],
    [8, [4, 9]],
  ] as const) {
    expect(map.neighbors(tile)).toEqual(expected);
    expect([...buffer.subarray(0, map.neighborsInto(tile, buffer))]).toEqual(expected);
  }
});

test("borders and ocean shores depend on real neighbors only", () => {
  // Tile 2 ends the first row and tile 3 begins the second, so they aren't neighbors.
  const map = new GameMap(3, 2, Uint8Array.of(LAND, LAND, LAND, OCEAN, LAND, LAND), 5);
  // Tile 3 now differs from tile 0 above and below and from tile 4 beside it, which makes all
  // three borders.
  map.setOwnerID(3, 1);
  const tiles = [0, 1, 2, 3, 4, 5];
  expect(tiles.filter((tile) => map.isOceanShore(tile))).toEqual([0, 4]);
  expect(tiles.filter((tile) => map.isBorder(tile))).toEqual([0, 3, 4]);
});

test("searches return tiles in the order that spawns and nukes rely on", () => {
  const map = flatMap(4, 4);
  // The circle is read column by column: 0, 4 and 8 in the first, then 5 in the second.
  expect([...map.circleSearch(map.ref(0, 1), 1)]).toEqual([0, 4, 8, 5]);
  expect([...map.circleSearch(5, 0)]).toEqual([5]);
  // The four neighbors of 5 come first. Then the newest, 6, is continued and adds 2, 10 and 7, and
  // only later does 4 add 0 and 8.
  expect([...map.bfs(5, (m, tile) => m.manhattanDist(5, tile) <= 2)]).toEqual([
    5, 1, 9, 4, 6, 2, 10, 7, 0, 8, 13,
  ]);
  // The start has to pass the filter as well.
  expect(map.bfs(5, () => false).size).toBe(0);
});
