import { gameMaps, mapDirectory } from "../../../protocol/maps";
import { MapLoader } from "../../../simulation/board/MapLoader";
import type { MapData, MapManifest, MapSource } from "../../../simulation/board/mapFiles";
import { nativeHttpFetch } from "../../api/http/nativeHttpFetch";
import { pageOrigin } from "../../foundation/page/pageOrigin";
import { remoteMapsBaseUrl } from "../../foundation/staticAssets";
import { buildCommit, readMapCacheEntry, writeMapCacheEntry } from "./mapStore";
import { mapsBaseUrl } from "./mapsBaseUrl";

const timeoutMs = 60_000;

/** Loads maps from the browser's database, and stores there all files that it has to download. */
export function createCachedMapLoader(loader: MapSource): MapSource {
  const maps = new Map<string, MapData>();
  return {
    getMapData(mapName) {
      let map = maps.get(mapName);
      if (!map) {
        map = storedMapData(mapName, loader.getMapData(mapName));
        maps.set(mapName, map);
      }
      return map;
    },
  };
}

function storedMapData(mapName: string, fetched: MapData): MapData {
  const map = gameMaps.find((name) => name === mapName);
  // In development, maps change while the name of the build stays the same.
  if (map === undefined || buildCommit() === "DEV") return fetched;
  const directory = mapDirectory(map);

  const keep = (file: string, bytes: Uint8Array<ArrayBuffer>) =>
    void writeMapCacheEntry(directory, file, bytes).catch(() => {});

  const loadManifest = async (): Promise<string> => {
    const stored = await readMapCacheEntry(directory, "manifest.json");
    if (stored) return new TextDecoder().decode(stored);
    const manifest = await fetched.manifest();
    const text = JSON.stringify(manifest);
    if (manifest.map) keep("manifest.json", new TextEncoder().encode(text));
    return text;
  };

  let manifestText: Promise<string> | null = null;
  /** Returns a new object for every call, because some callers change it. */
  const manifest = async (): Promise<MapManifest> => {
    manifestText ??= loadManifest();
    try {
      return JSON.parse(await manifestText);
    } catch (error) {
      manifestText = null;
      throw error;
    }
  };

  /** Stores only files of the right size: some hosts send error pages with status 200. */
  const terrain = async (size: "map" | "map4x" | "map16x") => {
    const file = `${size}.bin`;
    const { width, height } = (await manifest())[size];
    const stored = await readMapCacheEntry(directory, file);
    if (stored?.length === width * height) return stored;
    const bytes = await fetched[`${size}Bin`]();
    if (bytes.length === width * height) keep(file, bytes);
    return bytes;
  };

  return {
    manifest,
    mapBin: () => terrain("map"),
    map4xBin: () => terrain("map4x"),
    map16xBin: () => terrain("map16x"),
    get webpPath() {
      return fetched.webpPath;
    },
  };
}

/** Loads the maps for matches, and for screens that show a map. */
export const cachedMapLoader: MapSource = createCachedMapLoader(
  new MapLoader(mapsBaseUrl, buildCommit(), fetchMapFile, remoteMapsBaseUrl),
);

function fetchMapFile(url: string, request: { signal: AbortSignal }): Promise<Response> {
  const isSameOrigin = new URL(url, location.href).origin === pageOrigin();
  return isSameOrigin ? fetch(url, request) : nativeHttpFetch(url, { ...request, timeoutMs });
}
