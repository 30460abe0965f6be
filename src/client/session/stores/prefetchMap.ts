import { type GameMapType, mapDirectory } from "../../../protocol/maps";
import type { MapManifest } from "../../../simulation/board/mapFiles";
import { fetchMapFileWithRetry } from "./fetchMapFileWithRetry";
import { hasCachedMapFiles, hasMapStore, writeMapCacheEntry } from "./mapStore";
import { mapsBaseUrl } from "./mapsBaseUrl";

/** The files that a match needs at its start. */
export const PREFETCH_MAP_FILES = ["manifest.json", "map.bin", "map4x.bin"] as const;

export interface MapPrefetchProgress {
  /** The number of files that are already stored. */
  done: number;
  total: number;
  currentMap: GameMapType;
}

export interface PrefetchOptions {
  timeoutMs?: number;
  /** How often a failed download is repeated. */
  retries?: number;
}

/** All running and waiting downloads. */
const runs = new Set<AbortController>();
/** The last requested downloads. Each new download waits for the last one of its kind. */
let lastSingleMap: Promise<unknown> = Promise.resolve();
let lastPack: Promise<unknown> = Promise.resolve();

/** Stores the files of a map in the browser, so that a match on this map starts sooner. */
export function prefetchMap(map: GameMapType): Promise<void> {
  const run = runAfter(lastSingleMap, (signal) => storeMap(map, signal, () => {}));
  lastSingleMap = run.catch(() => {});
  return run;
}

/** For offline matches. A map from `prefetchMap` goes first, because the player may need it soon. */
export function prefetchMaps(
  maps: readonly GameMapType[],
  onProgress?: (progress: MapPrefetchProgress) => void,
  options?: PrefetchOptions,
): Promise<void> {
  const total = maps.length * PREFETCH_MAP_FILES.length;
  const run = runAfter(lastPack, async (signal) => {
    for (const [index, currentMap] of maps.entries()) {
      await singleMapsAreStored();
      const before = index * PREFETCH_MAP_FILES.length;
      const report = (done: number) => onProgress?.({ done: before + done, total, currentMap });
      await storeMap(currentMap, signal, report, options);
    }
  });
  lastPack = run.catch(() => {});
  return run;
}

/** Also cancels waiting downloads. Only a download that is cancelled within a file rejects. */
export function cancelMapPrefetch(): void {
  for (const run of runs) run.abort();
}

function runAfter(
  last: Promise<unknown>,
  store: (signal: AbortSignal) => Promise<void>,
): Promise<void> {
  const run = new AbortController();
  runs.add(run);
  return last.then(() => store(run.signal)).finally(() => runs.delete(run));
}

async function singleMapsAreStored(): Promise<void> {
  for (let last: unknown; last !== lastSingleMap; ) {
    last = lastSingleMap;
    await last;
  }
}

async function storeMap(
  map: GameMapType,
  signal: AbortSignal,
  report: (done: number) => void,
  { timeoutMs = 60_000, retries = 2 }: PrefetchOptions = {},
): Promise<void> {
  if (!hasMapStore() || signal.aborted) return;
  const directory = mapDirectory(map);
  if (await hasCachedMapFiles(directory, PREFETCH_MAP_FILES)) {
    report(PREFETCH_MAP_FILES.length);
    return;
  }
  let manifest: Partial<MapManifest> = {};
  for (const [done, file] of PREFETCH_MAP_FILES.entries()) {
    if (signal.aborted) return;
    report(done);
    const url = `${mapsBaseUrl()}/${directory}/${file}`;
    const content = await fetchMapFileWithRetry(url, signal, timeoutMs, retries);
    if (file === "manifest.json") manifest = JSON.parse(await content.text());
    else if (!isTerrain(content, file === "map.bin" ? manifest.map : manifest.map4x)) {
      throw new Error(`Damaged prefetch body: ${url}`);
    }
    await keep(directory, file, content);
    report(done + 1);
  }
}

/** The browser stores a blob without blocking the page. */
async function keep(directory: string, file: string, content: Blob): Promise<void> {
  try {
    await writeMapCacheEntry(directory, file, content);
  } catch {
    // Private windows of Safari can store bytes, but no blobs.
    await writeMapCacheEntry(directory, file, new Uint8Array(await content.arrayBuffer()));
  }
}

/** Recognises error pages with status 200 by their size. */
function isTerrain({ size: bytes }: Blob, size: MapManifest["map"] | undefined): boolean {
  return size !== undefined && bytes === size.width * size.height;
}
