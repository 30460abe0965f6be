import { createCachedMapLoader } from "../../src/client/session/stores/cachedMapLoader";
import {
  clearMapCache,
  hasCachedMapFiles,
  readMapCacheEntry,
  writeMapCacheEntry,
} from "../../src/client/session/stores/mapStore";
import { GameMapType } from "../../src/protocol/maps";
import type { MapSource } from "../../src/simulation/board/mapFiles";

const size = { width: 2, height: 2, num_land_tiles: 4 };
const land = () => new Uint8Array([1, 2, 3, 4]);
const apology = () => new TextEncoder().encode("sorry");

/** A host that delivers these bodies for the terrain, one after the other. */
function host(...bodies: Uint8Array<ArrayBuffer>[]) {
  const fetched: string[] = [];
  const answer = async (file: string) => {
    fetched.push(file);
    return bodies.shift() ?? apology();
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

/** What a page that has just been opened gets of the map, and what it asks the host for. */
async function loadMap({ fetched, source }: ReturnType<typeof host>) {
  const map = createCachedMapLoader(source).getMapData(GameMapType.World);
  const bytes = await map.mapBin();
  await new Promise((resolve) => setTimeout(resolve, 100));
  return `${bytes.join()} after ${fetched.splice(0).join()}`;
}

const steps: Record<string, () => Promise<unknown>> = {
  "a bad body is not kept": () => loadMap(host(apology())),
  "a good one is": () => loadMap(host(land())),
  "so that nobody is asked again": () => loadMap(host()),
  "what was cut short in the store is fetched again": async () => {
    await writeMapCacheEntry("world", "map.bin", new Uint8Array([1]));
    return loadMap(host(land()));
  },
  "the files are there": () => hasCachedMapFiles("world", ["map.bin", "manifest.json"]),
  "others are not": () => hasCachedMapFiles("world", ["map.bin", "map4x.bin"]),
  "another build has its own maps": async () => {
    globalThis.GIT_COMMIT = "next";
    return loadMap(host(land()));
  },
  "and throws away the old ones": () => readMapCacheEntry("world", "map.bin", "APP"),
  "files written at once are all there": async () => {
    const files = Array.from({ length: 20 }, (_, i) => `${i}.bin`);
    await Promise.all(files.map((file) => writeMapCacheEntry("pluto", file, land())));
    return hasCachedMapFiles("pluto", files);
  },
  "maps under work are always fetched": async () => {
    globalThis.GIT_COMMIT = "DEV";
    return [await loadMap(host(land())), await loadMap(host(land()))];
  },
  "nothing is left after clearing": async () => {
    await clearMapCache();
    return hasCachedMapFiles("pluto", ["0.bin"], "next");
  },
};

const results: Record<string, unknown> = {};
for (const [name, step] of Object.entries(steps)) results[name] = await step();
document.querySelector("output")!.textContent = JSON.stringify(results);
