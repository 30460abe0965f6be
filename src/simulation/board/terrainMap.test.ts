/*
 * Checks that matches can share loaded terrain files without sharing state. Each test builds its
 * own in-memory source, loads maps through it, then changes a map or counts the loads. Since the
 * loader caches by source object, a fresh source keeps the tests independent.
 */
import { expect, test } from "vitest";
import { GameMapSize } from "../../protocol/vocabulary";
import type { MapManifest, MapSource } from "./mapFiles";
import {
  buildPreloadedTerrainMapData,
  loadTerrainMap,
  terrainMapFromPreloaded,
} from "./terrainMap";

const size = (width: number, height: number) => ({
  width,
  height,
  num_land_tiles: width * height,
});

/**
 * `bytes` sets only the length of the full-size file. 800 fits 40x20; any other length makes a
 * normal-size load fail.
 */
function sourceOf(bytes: number) {
  const manifest: MapManifest = {
    name: "World",
    map: size(40, 20),
    map4x: size(20, 10),
    map16x: size(10, 5),
    nations: [{ name: "Somewhere", coordinates: [101, 57] }],
    teamGameSpawnAreas: { "2": [{ x: 5, y: 7, width: 1, height: 9 }] },
  };
  // Node's `readFile` returns a Buffer too. A trap: `slice` of a Buffer doesn't copy the bytes.
  const land = (length: number) => Buffer.alloc(length, 128);
  // An object, so that a test which destructures the result still sees the counter rise. It counts
  // manifest reads, one for each real load.
  const loads = { count: 0 };
  const source: MapSource = {
    getMapData: () => ({
      manifest: async () => {
        loads.count++;
        return manifest;
      },
      mapBin: async () => land(bytes),
      map4xBin: async () => land(200),
      map16xBin: async () => land(50),
      webpPath: "",
    }),
  };
  return { source, manifest, loads };
}

test("a match doesn't change the map of the next match", async () => {
  const { source, loads } = sourceOf(800);
  const first = await loadTerrainMap("World", GameMapSize.Normal, source);
  first.gameMap.setOwnerID(5, 1);
  first.gameMap.setWater(5);
  const second = await loadTerrainMap("World", GameMapSize.Normal, source);
  expect(loads.count).toBe(1);
  expect(second.gameMap.isLand(5)).toBe(true);
  expect(second.gameMap.hasOwner(5)).toBe(false);
  expect(second.gameMap.numLandTiles()).toBe(800);
  expect(second.miniGameMap.width()).toBe(20);
});

test("a compact map has half the coordinates, and the manifest is unchanged", async () => {
  const { source, manifest } = sourceOf(800);
  // The second pass gets the cached terrain. If halving wrote into the manifest or the cached
  // data, the coordinates would shrink again.
  for (let match = 0; match < 2; match++) {
    const data = await loadTerrainMap("World", GameMapSize.Compact, source);
    expect([data.gameMap.width(), data.miniGameMap.width()]).toEqual([20, 10]);
    expect(data.nations[0].coordinates).toEqual([50, 28]);
    // Halves round down, 5 to 2 and 9 to 4, but the width of 1 stays 1, so that no area becomes
    // empty.
    expect(data.teamGameSpawnAreas).toEqual({ "2": [{ x: 2, y: 3, width: 1, height: 4 }] });
  }
  expect(manifest.nations[0].coordinates).toEqual([101, 57]);
});

test("loads the files again after a failure", async () => {
  const { source, loads } = sourceOf(1000);
  for (let attempt = 1; attempt <= 2; attempt++) {
    await expect(loadTerrainMap("World", GameMapSize.Normal, source)).rejects.toThrow(
      "Terrain data length 1000 doesn't match dimensions 40x20",
    );
    // A failed load leaves the cache, so the second attempt reads the manifest again.
    expect(loads.count).toBe(attempt);
  }
});

test("the copy for a worker doesn't change with the page's map", async () => {
  const data = await loadTerrainMap("World", GameMapSize.Normal, sourceOf(800).source);
  const copy = buildPreloadedTerrainMapData(data);
  data.gameMap.setWater(5);
  expect(terrainMapFromPreloaded(copy).gameMap.isLand(5)).toBe(true);
});
