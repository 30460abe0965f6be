/*
 * Checks the download of maps into the store: progress, order, repeated attempts and damaged
 * files. A `Map` replaces the browser's database and a stub replaces `fetch`, so each test can
 * compare the requested paths with the stored files. Both are emptied between tests, because a
 * stored map would not be downloaded again.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { GameMapType } from "../../../protocol/maps";
import { type MapPrefetchProgress, prefetchMap, prefetchMaps } from "./prefetchMap";

/**
 * Vitest moves `vi.mock` above the imports, so its factory can only use variables that are hoisted
 * too.
 */
const stored = vi.hoisted(() => new Map<string, Uint8Array>());

vi.mock("./mapStore", () => ({
  hasMapStore: () => true,
  hasCachedMapFiles: async (directory: string, files: string[]) =>
    files.every((file) => stored.has(`${directory}/${file}`)),
  writeMapCacheEntry: async (directory: string, file: string, bytes: Uint8Array) =>
    stored.set(`${directory}/${file}`, bytes),
}));

/**
 * A valid terrain file has one byte per tile: 2 × 2 = 4, the length of "land".
 */
const size = { width: 2, height: 2 };
const manifest = JSON.stringify({ map: size, map4x: size });
/** Responses that replace a valid file. */
const badResponses = new Map<string, Response>();
let requests: string[];

beforeEach(() => {
  vi.useFakeTimers();
  requests = [];
  vi.stubGlobal("fetch", async (url: string) => {
    const path = url.replace(/^.*\/maps\//, "");
    requests.push(path);
    // A body can be read only once, so a repeated request needs its own clone.
    return (
      badResponses.get(path)?.clone() ?? new Response(path.endsWith(".json") ? manifest : "land")
    );
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  stored.clear();
  badResponses.clear();
});

test("downloads all files of a map, unless all of them are stored", async () => {
  // One stored file is not enough to skip anything: `map.bin` is requested again below.
  stored.set("world/map.bin", new Uint8Array(4));
  const reports: string[] = [];
  const report = ({ done, total }: MapPrefetchProgress) => reports.push(`${done}/${total}`);
  await prefetchMaps([GameMapType.World], report);
  await prefetchMaps([GameMapType.World], report);
  // The second call adds only the final 3/3 and sends no requests.
  expect(reports.join(" ")).toBe("0/3 1/3 1/3 2/3 2/3 3/3 3/3");
  expect(requests).toEqual(["world/manifest.json", "world/map.bin", "world/map4x.bin"]);
});

test("downloads a single map before the other maps of a pack", async () => {
  const pack = prefetchMaps([GameMapType.World, GameMapType.Europe]);
  await Promise.all([pack, prefetchMap(GameMapType.Mena)]);
  const manifests = requests.filter((path) => path.endsWith(".json"));
  // Mena was requested last but overtakes Europe, which was still waiting in the pack.
  expect(manifests.at(-1)).toBe("europe/manifest.json");
  expect(stored.size).toBe(9);
});

test("repeats a failed download twice, and then continues with the next map", async () => {
  badResponses.set("world/manifest.json", new Response(null, { status: 404 }));
  // The expectation is attached before the timers advance, or the rejection would be unhandled for
  // a while.
  const failure = expect(prefetchMap(GameMapType.World)).rejects.toThrow(/^Failed.*json: 404$/);
  const next = prefetchMap(GameMapType.Europe);
  // The waits of 500 and 1000 ms put the third attempt at 1500. Until then, Europe has not started
  // either.
  await vi.advanceTimersByTimeAsync(1499);
  expect(requests).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1);
  await Promise.all([failure, next]);
  expect(requests.filter((path) => path.startsWith("world"))).toHaveLength(3);
  expect(stored.has("europe/map4x.bin")).toBe(true);
});

test("does not store an error page", async () => {
  // Six bytes instead of four. The timers stand still here, so the error has to come without a
  // delayed repeat.
  badResponses.set("world/map.bin", new Response("Sorry!"));
  await expect(prefetchMap(GameMapType.World)).rejects.toThrow("Damaged");
  expect([...stored.keys()]).toEqual(["world/manifest.json"]);
});
