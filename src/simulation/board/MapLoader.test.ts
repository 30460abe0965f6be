/*
 * Runs the loader against fake hosts and a fake clock, to check its urls, the times of its
 * retries, the change to the fallback host and the text of its errors.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MapLoader } from "./MapLoader";

beforeEach(() => {
  // Lets the retry delays and the timeout pass at once when a test runs the timers.
  vi.useFakeTimers();
  vi.spyOn(console, "log").mockImplementation(() => {});
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** A fake host. Each request gets the next answer: a text, or an error status for a number. */
function host(...answers: (string | number)[]) {
  const calls: string[] = [];
  const fetchFile = async (url: string) => {
    calls.push(`${Date.now() % 100_000} ${url}`);
    // Status 500 once the answers have run out.
    const answer = answers.shift() ?? 500;
    return typeof answer === "string"
      ? new Response(answer)
      : new Response("no", { status: answer, statusText: "Not there" });
  };
  return { calls, fetchFile };
}

test("urls contain the version and no double slash", () => {
  const { fetchFile } = host();
  // The version is trimmed, and a fallback prefix of blanks counts as none.
  const loader = new MapLoader("https://a.test/maps/", " abc ", fetchFile, () => "  ");
  expect(loader.url("world", "map.bin")).toBe("https://a.test/maps/world/map.bin?v=abc");
  expect(loader.fallbackUrl("world", "map.bin")).toBeNull();
  expect(new MapLoader("/maps", "", fetchFile).getMapData("World").webpPath).toBe(
    "/maps/world/thumbnail.webp",
  );
  expect(() => loader.getMapData("Atlantis")).toThrow("Unknown map: Atlantis");
});

test("retries with growing delays, then uses the fallback host", async () => {
  vi.setSystemTime(0);
  // The empty text is a response with status 200, yet it must count as the third failure. The
  // fallback follows without a delay, hence 1500 twice.
  const { calls, fetchFile } = host(404, 404, "", "land");
  const loader = new MapLoader("/a", "", fetchFile, "/b/");
  const loading = loader.getMapData("World").mapBin();
  await vi.runAllTimersAsync();
  expect(new TextDecoder().decode(await loading)).toBe("land");
  expect(calls).toEqual([
    "0 /a/world/map.bin",
    "500 /a/world/map.bin",
    "1500 /a/world/map.bin",
    "1500 /b/world/map.bin",
  ]);
});

test("gives up on a host that never answers", async () => {
  const silent = (_: string, { signal }: { signal: AbortSignal }) =>
    new Promise<Response>((_, reject) => {
      // Settles only on abort, so the loader's own timeout has to end the wait.
      signal.addEventListener("abort", () => reject(signal.reason));
    });
  const loading = new MapLoader("/a", "", silent, "/a").getMapData("World").mapBin();
  // Set up before the timers run, or the rejection would come while nothing handles it.
  const failure = expect(loading).rejects.toThrow("within 60000 ms");
  await vi.runAllTimersAsync();
  await failure;
});

test.each([
  [["  "], "Empty response from /a/world/manifest.json (status 200)"],
  [["{"], /^Invalid JSON from \/a\/world\/manifest.json: .*\. Body preview: \{$/],
  [[404, 404, 404], "Failed to load /a/world/manifest.json: Not there"],
])("the answers %j for a manifest give a clear error", async (answers, message) => {
  // The two blanks are a body of two bytes, so they pass the download and fail only as JSON,
  // without a retry.
  const loader = new MapLoader("/a", "", host(...answers).fetchFile);
  const failure = expect(loader.getMapData("World").manifest()).rejects.toThrow(message);
  await vi.runAllTimersAsync();
  await failure;
});
