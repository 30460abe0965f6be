/*
 * Checks how paths and URLs are mapped to the content host, the site or the phone app's own files,
 * and when `fetchStaticAsset` turns to the site. The environment consists of stubbed globals:
 * `location` starts as the site, and `configure` supplies the runtime configuration. Both are
 * reset after each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import {
  fetchStaticAsset,
  remoteMapsBaseUrl,
  staticAssetFallbackUrl,
  staticAssetUrl,
} from "./staticAssets";

const site = "https://quellmark.example";
const host = "https://files.example";

function configure(config: object) {
  vi.stubGlobal("__RUNTIME_AUTH_CONFIG__", { apiBase: "", gameEnv: "dev", ...config });
}

// A `URL` has the protocol, hostname and origin that are read from `location`.
beforeEach(() => vi.stubGlobal("location", new URL(site)));
afterEach(() => vi.unstubAllGlobals());

it("gives the URLs of files on the content host, and of their copies on the site", () => {
  expect(staticAssetUrl("lang/de.json")).toBe(`${site}/lang/de.json`);
  // The spaces and the final slash are removed from the base, and a blank fallback base counts as
  // none.
  configure({ staticAssetBase: ` ${host}/ `, staticAssetFallbackBase: " " });
  expect(staticAssetUrl("https://old.example/a.mp3?v=2#x")).toBe(`${host}/a.mp3?v=2`);
  // The path of this URL has no leading slash. Without an added one, the host's name would run on
  // into `.evil.example`.
  expect(staticAssetUrl("x:.evil.example/a.mp3")).toBe(`${host}/.evil.example/a.mp3`);
  expect(staticAssetUrl("https://[")).toBe("https://[");
  expect(staticAssetFallbackUrl("/a.mp3")).toBe(`${site}/a.mp3`);
  expect(remoteMapsBaseUrl()).toBe(`${site}/maps`);
});

it("gives the URLs of files that the phone app contains", () => {
  // Together with `appMode`, this hostname makes the page count as the app's own, so the
  // configured content host is ignored for paths.
  vi.stubGlobal("location", new URL("https://localhost/"));
  configure({ appMode: true, staticAssetBase: host, webBase: `${site}/` });
  expect(staticAssetUrl("/resources/images/logo.webp")).toBe("https://localhost/images/logo.webp");
  expect(staticAssetUrl(`${host}/a.mp3`)).toBe(`${host}/a.mp3`);
  expect(remoteMapsBaseUrl()).toBe(`${site}/maps`);
});

describe("fetchStaticAsset", () => {
  // The cases can share one response because its body is never read, only its identity compared.
  const answer = new Response("from the site");

  it.each([
    ["fails", () => Promise.reject(new TypeError("No network"))],
    ["has no such file", async () => new Response("Not found", { status: 404 })],
    ["gives an empty file", async () => new Response("")],
  ])("asks the site when the content host %s", async (_, failing) => {
    configure({ staticAssetBase: host });
    vi.stubGlobal("fetch", (url: string) => (url.startsWith(host) ? failing() : answer));
    expect(await fetchStaticAsset("/lang/de.json")).toBe(answer);
  });

  it("returns a response whose body can still be read", async () => {
    configure({ staticAssetBase: host });
    vi.stubGlobal("fetch", async (url: string) => new Response(url));
    const reply = await fetchStaticAsset("/lang/de.json");
    // The check for an empty file must read a clone, since a body can be read only once and `text`
    // would fail here.
    expect(await reply.text()).toBe(`${host}/lang/de.json`);
  });
});
