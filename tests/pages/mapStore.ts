/*
 * Runs a series of steps against the browser's map cache and writes their results as JSON into the
 * output element of the page. The steps share one cache and the global GIT_COMMIT, so each depends
 * on what earlier ones left behind, and their order matters. A fake server records the requests,
 * which shows whether a map was fetched or came from the cache.
 */
import { wait } from "../../src/client/foundation/wait";
import { createCachedMapLoader } from "../../src/client/session/stores/cachedMapLoader";
import {
  clearMapCache,
  hasCachedMapFiles,
  readMapCacheEntry,
  writeMapCacheEntry,
} from "../../src/client/session/stores/mapStore";
import { GameMapType } from "../../src/protocol/maps";
import type { MapSource } from "../../src/simulation/board/mapFiles";

/**
 * Two by two tiles match the four bytes of validFile, while "sorry" has five.
 */
const size = { width: 2, height: 2, num_land_tiles: 4 };
const validFile = () => new Uint8Array([1, 2, 3, 4]);
const invalidFile = () => new TextEncoder().encode("sorry");

/** A server that answers requests for terrain with these files, one after the other. */
function fakeServer(...bodies: Uint8Array<ArrayBuffer>[]) {
  const fetched: string[] = [];
  const answer = async (file: string) => {
    fetched.push(file);
    // Once the list is used up, requests get the invalid file. With no files at all, a needless
    // request therefore shows in the result.
    return bodies.shift() ?? invalidFile();
  };
  const source: MapSource = {
    getMapData: () => ({
      manifest: async () => {
        fetched.push("manifest");
        return { name: "World", map: size, map4x: size, map16x: size, nations: [] };
      },
      mapBin: () => answer("map"),
      map4xBin: () => answer("map4x"),
      map16xBin: () => answer("map16x"),
      webpPath: "",
    }),
  };
  return { fetched, source };
}

/** Loads a map as a newly opened page does. Returns its bytes and the requested files. */
async function loadMap({ fetched, source }: ReturnType<typeof fakeServer>) {
  const map = createCachedMapLoader(source).getMapData(GameMapType.World);
  const bytes = await map.mapBin();
  // Leaves time for work that goes on after the bytes have arrived. Requests made meanwhile still
  // appear in the result.
  await wait(100);
  return `${bytes.join()} after ${fetched.splice(0).join()}`;
}

const steps: Record<string, () => Promise<unknown>> = {
  "does not store an invalid file": () => loadMap(fakeServer(invalidFile())),
  "stores a valid file": () => loadMap(fakeServer(validFile())),
  "loads a stored file without a request": () => loadMap(fakeServer()),
  "fetches a truncated file again": async () => {
    // Puts one byte where the map needs four.
    await writeMapCacheEntry("world", "map.bin", new Uint8Array([1]));
    return loadMap(fakeServer(validFile()));
  },
  "has the stored files": () => hasCachedMapFiles("world", ["map.bin", "manifest.json"]),
  "does not have other files": () => hasCachedMapFiles("world", ["map.bin", "map4x.bin"]),
  "fetches the maps again for another build": async () => {
    // Stays set for the next steps. The last step names "next" itself, because the global is "DEV"
    // by then.
    globalThis.GIT_COMMIT = "next";
    return loadMap(fakeServer(validFile()));
  },
  "deletes the maps of the old build": () => readMapCacheEntry("world", "map.bin", "APP"),
  "keeps files that are written at the same time": async () => {
    const files = Array.from({ length: 20 }, (_, i) => `${i}.bin`);
    await Promise.all(files.map((file) => writeMapCacheEntry("pluto", file, validFile())));
    return hasCachedMapFiles("pluto", files);
  },
  "always fetches the maps of a development build": async () => {
    globalThis.GIT_COMMIT = "DEV";
    return [await loadMap(fakeServer(validFile())), await loadMap(fakeServer(validFile()))];
  },
  "has no files after clearing": async () => {
    await clearMapCache();
    return hasCachedMapFiles("pluto", ["0.bin"], "next");
  },
};

const results: Record<string, unknown> = {};
// Waits for each step before starting the next. If one throws, the output element is never filled.
for (const [name, step] of Object.entries(steps)) results[name] = await step();
document.querySelector("output")!.textContent = JSON.stringify(results);
