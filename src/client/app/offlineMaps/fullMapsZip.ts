/*
 * Downloads one archive with all maps and puts its files into the map store in place of the old
 * ones. The archive is read into memory and unzipped before the store is cleared, so a failed
 * download or a broken archive leaves the stored maps as they were. Progress goes to the caller in
 * two phases. A new run aborts the previous one, which notices this at its next check of the
 * signal.
 */
import { unzipSync } from "fflate";
import { nativeHttpFetch } from "../../api/http/nativeHttpFetch";
import { staticAssetBaseUrl } from "../../foundation/staticAssetUrls";
import { wait } from "../../foundation/wait";
import { clearMapCache, hasMapStore, writeMapCacheEntry } from "../../session/stores/mapStore";
import { mapsBaseUrl } from "../../session/stores/mapsBaseUrl";
import { cancelMapPrefetch } from "../../session/stores/prefetchMap";
import { markEssentialMapPackPresent } from "./mapPack";

const timeoutMs = 600_000;
/**
 * Accepts exactly one directory and a known file name: `europe/map4x.bin` matches,
 * `maps/europe/map.bin` doesn't. Splitting such a path at the slash therefore gives exactly two
 * parts.
 */
const mapFile = /^([^/]+)\/(manifest\.json|map(?:4x|16x)?\.bin)$/;

export interface FullMapsZipProgress {
  phase: "download" | "extract";
  /** From 0 to 1. */
  downloadRatio: number;
  extracted: number;
  /**
   * Zero while the archive is being unzipped, because the number of files is known only
   * afterwards.
   */
  extractTotal: number;
}

export function fullMapsZipUrl(): string {
  const contentHost = staticAssetBaseUrl();
  return `${contentHost ? `${contentHost}/maps` : mapsBaseUrl()}/maps.zip`;
}

let activeRun: AbortController | null = null;

/** Replaces the stored maps by those of an archive with all maps. Returns the number of files. */
export async function downloadAllMapsZip(
  onProgress: (progress: FullMapsZipProgress) => void,
): Promise<number> {
  if (!hasMapStore()) throw new Error("IndexedDB unavailable");
  activeRun?.abort();
  const run = new AbortController();
  activeRun = run;
  const { signal } = run;
  const reportDownload = (downloadRatio: number) =>
    onProgress({ phase: "download", downloadRatio, extracted: 0, extractTotal: 0 });
  const reportExtract = (extracted: number, extractTotal: number) =>
    onProgress({ phase: "extract", downloadRatio: 1, extracted, extractTotal });

  reportDownload(0);
  const url = fullMapsZipUrl();
  const reply = await nativeHttpFetch(url, { signal, timeoutMs });
  if (!reply.ok) throw new Error(`Full maps zip HTTP ${reply.status}: ${url}`);
  const archive = await readResponseWithProgress(reply, signal, reportDownload);
  throwIfAborted(signal);

  reportExtract(0, 0);
  const files = await unzipArchive(archive);
  // The archive also contains the maps that are being prefetched.
  cancelMapPrefetch();
  // From here on, an error or an abort leaves the store partly filled, and this run doesn't set
  // the marker.
  await clearMapCache();
  let stored = 0;
  for (const [path, bytes] of files) {
    throwIfAborted(signal);
    const [directory, file] = path.split("/");
    if (!(await writeMapCacheEntry(directory, file, bytes))) {
      throw new Error(`No room for ${path}`);
    }
    stored++;
    reportExtract(stored, files.size);
  }
  markEssentialMapPackPresent();
  // A newer run may have started during the last write. Its controller must stay, or a third run
  // could not abort it.
  if (activeRun === run) activeRun = null;
  return stored;
}

function throwIfAborted(signal: AbortSignal): void {
  if (signal.aborted) throw new DOMException("Aborted", "AbortError");
}

export async function readResponseWithProgress(
  response: Response,
  signal: AbortSignal,
  onProgress: (ratio: number) => void,
): Promise<Uint8Array<ArrayBuffer>> {
  // Without this header the value is 0, and no progress is reported while reading.
  const expected = Number(response.headers.get("content-length") ?? 0);
  if (!response.body) return new Uint8Array(await response.arrayBuffer());
  const reader = response.body.getReader();
  const chunks: BlobPart[] = [];
  let received = 0;
  for (;;) {
    throwIfAborted(signal);
    const { done, value } = await reader.read();
    if (done) return new Uint8Array(await new Blob(chunks).arrayBuffer());
    chunks.push(value);
    received += value.length;
    // With 250 of 1000 bytes received, this reports 0.25. The header can give the compressed size
    // while the reader counts unpacked bytes, so the ratio is capped at 1.
    if (expected > 0) onProgress(Math.min(1, received / expected));
  }
}

/** Returns map files by their paths. Unzips one at a time, so that the page does not freeze. */
export async function unzipArchive(
  archive: Uint8Array,
): Promise<Map<string, Uint8Array<ArrayBuffer>>> {
  const names: string[] = [];
  // This pass only collects names. The filter rejects each entry, so nothing is unpacked.
  unzipSync(archive, {
    filter: ({ name }) => {
      names.push(name);
      return false;
    },
  });
  const files = new Map<string, Uint8Array<ArrayBuffer>>();
  for (const name of names) {
    // Some archives separate directories by backslashes: `europe\map.bin` becomes
    // `europe/map.bin`. The lookup below still needs the name as the archive spells it.
    const path = name.replaceAll("\\", "/");
    if (!mapFile.test(path)) continue;
    const bytes = unzipSync(archive, { filter: (entry) => entry.name === name })[name];
    // Empty files are left out and don't count towards the total.
    if (bytes.length > 0) files.set(path, new Uint8Array(bytes));
    // Gives the browser a turn between two files, as `unzipSync` blocks the page while it runs.
    await wait(0);
  }
  return files;
}
