/*
 * Turns a map name into a set of functions that download the map's files when called. Each
 * download tries the main host several times and then the fallback, and the caller gets either a
 * body that isn't empty or the last error. The loader remembers the set of functions for a name,
 * but no file contents, so a second call downloads again.
 */
import { gameMaps, mapDirectory } from "../../protocol/maps";
import { logClock } from "../basics/diagnostics";
import type { MapData, MapManifest, MapSource } from "./mapFiles";

const MAX_ATTEMPTS = 3;
/**
 * Applies to each attempt, not to the whole download.
 */
const TIMEOUT_MS = 60_000;
/**
 * Multiplied by the attempt's number: 500 ms after the first failure, 1000 ms after the second.
 */
const RETRY_DELAY_MS = 500;

type Prefix = string | (() => string);
type Fetch = (url: string, init: { signal: AbortSignal }) => Promise<Response>;

export interface MapFileResponse {
  status: number;
  statusText: string;
  headers: Headers;
  body: Uint8Array<ArrayBuffer>;
}

/** Fetches map files from a host, or from a fallback host if the first one fails. */
export class MapLoader implements MapSource {
  private readonly maps = new Map<string, MapData>();

  /** A prefix that is a function is called for every file. */
  constructor(
    private readonly prefix: Prefix,
    private readonly cacheBuster: string,
    private readonly fetchFile: Fetch,
    private readonly fallbackPrefix?: Prefix,
  ) {}

  getMapData(mapName: string): MapData {
    const known = this.maps.get(mapName);
    if (known) return known;
    const map = gameMaps.find((name) => name === mapName);
    // Thrown right away and not through a promise, before anything is stored for the name.
    if (map === undefined) throw new Error(`Unknown map: ${mapName}`);
    const directory = mapDirectory(map);
    // An arrow function, because `this` inside the getter below would be the `data` object. As a
    // getter, the path asks a function prefix again on each read.
    const thumbnail = () => this.url(directory, "thumbnail.webp");
    const data: MapData = {
      manifest: () => this.loadJsonFromMapFile<MapManifest>(directory, "manifest.json"),
      mapBin: () => this.loadBinaryFromMapFile(directory, "map.bin"),
      map4xBin: () => this.loadBinaryFromMapFile(directory, "map4x.bin"),
      map16xBin: () => this.loadBinaryFromMapFile(directory, "map16x.bin"),
      get webpPath() {
        return thumbnail();
      },
    };
    this.maps.set(mapName, data);
    return data;
  }

  url(directory: string, file: string): string {
    return this.buildUrl(resolvePrefix(this.prefix), directory, file);
  }

  fallbackUrl(directory: string, file: string): string | null {
    // No prefix, or one of blanks only, ends as null, which means that there is no fallback.
    const prefix = this.fallbackPrefix && resolvePrefix(this.fallbackPrefix).trim();
    return prefix ? this.buildUrl(prefix, directory, file) : null;
  }

  async loadBinaryFromMapFile(directory: string, file: string): Promise<Uint8Array<ArrayBuffer>> {
    const start = logClock();
    const { body } = await this.fetchWithFallback(directory, file);
    const duration = Math.round(logClock() - start);
    console.log(`[MapLoader] ${this.url(directory, file)}: ${duration}ms`);
    return body;
  }

  async loadJsonFromMapFile<T>(directory: string, file: string): Promise<T> {
    const { status, body } = await this.fetchWithFallback(directory, file);
    const url = this.url(directory, file);
    // A `Response` is a short way to decode the bytes as UTF-8.
    const text = await new Response(body).text();
    // Catches bodies of white space, which `fetchOnce` accepts because their length isn't 0.
    // Errors from here on aren't retried.
    if (text.trim() === "") throw new Error(`Empty response from ${url} (status ${status})`);
    try {
      return JSON.parse(text);
    } catch (error) {
      throw new Error(
        `Invalid JSON from ${url}: ${messageOf(error)}. Body preview: ${text.slice(0, 100)}`,
      );
    }
  }

  /** Retries failed and empty responses, first at the main host, then at the fallback. */
  async fetchWithFallback(directory: string, file: string): Promise<MapFileResponse> {
    // Both urls are built once, so all attempts of this call use the same ones, even if a prefix
    // is a function.
    const primary = this.url(directory, file);
    const fallback = this.fallbackUrl(directory, file);
    // A fallback with the same url would only repeat the failed attempts.
    const candidates = fallback === null || fallback === primary ? [primary] : [primary, fallback];
    let failure = `Failed to load ${primary}`;
    for (const url of candidates) {
      for (let attempt = 1; attempt <= MAX_ATTEMPTS; attempt++) {
        try {
          return await this.fetchOnce(url);
        } catch (error) {
          // Each failure replaces the one before, so the final error tells of the last attempt.
          failure = messageOf(error);
        }
        // No wait after a host's last attempt: the next host is asked at once.
        if (attempt < MAX_ATTEMPTS) await delay(RETRY_DELAY_MS * attempt);
      }
    }
    throw new Error(failure);
  }

  private async fetchOnce(url: string): Promise<MapFileResponse> {
    const controller = new AbortController();
    // The error given to `abort` is what a fetch that obeys the signal rejects with, so its text
    // can reach the caller.
    const timeout = setTimeout(
      () => controller.abort(new Error(`No answer from ${url} within ${TIMEOUT_MS} ms`)),
      TIMEOUT_MS,
    );
    try {
      const response = await this.fetchFile(url, { signal: controller.signal });
      const { status, statusText, headers } = response;
      // A fetch also resolves for statuses such as 404, so they have to be turned into errors to
      // be retried.
      if (!response.ok) throw new Error(`Failed to load ${url}: ${statusText}`);
      // Read inside the `try`, so the timeout covers the body as well as the headers.
      const body = new Uint8Array(await response.arrayBuffer());
      if (body.length === 0) throw new Error(`Empty response from ${url} (status ${status})`);
      return { status, statusText, headers, body };
    } finally {
      // Also runs after an error, so that no timer stays behind for a finished attempt.
      clearTimeout(timeout);
    }
  }

  private buildUrl(prefix: string, directory: string, file: string): string {
    // Removes one slash at the end, so "/b/" and "/b" give the same url.
    const url = `${prefix.replace(/\/$/, "")}/${directory}/${file}`;
    if (this.cacheBuster === "") return url;
    // A prefix can bring its own query, and then the version has to be added to it.
    const separator = url.includes("?") ? "&" : "?";
    return `${url}${separator}v=${encodeURIComponent(this.cacheBuster.trim())}`;
  }
}

function resolvePrefix(prefix: Prefix): string {
  return typeof prefix === "string" ? prefix : prefix();
}

function messageOf(error: unknown): string {
  // Anything can be thrown in JavaScript, so other values are turned into text.
  return error instanceof Error ? error.message : String(error);
}

function delay(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}
