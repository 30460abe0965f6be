/*
 * Starts test servers over a few small files and checks over real HTTP what each address answers,
 * how files are cached and what the page tells its scripts. Each test opens its own server, so
 * none relies on what another left behind. Requests whose path or headers must arrive exactly as
 * written go through `get`, which also leaves redirects unfollowed; the others use `fetch`.
 */
import { request } from "node:http";
import { runInNewContext } from "node:vm";
import { expect, test } from "vitest";
import { ServerEnvResponseSchema } from "../../protocol/site/serverEnv";
import { openTestServer } from "../testing/openTestServer";

/**
 * Each digit in the map is its own offset, so a range shows its bounds: `bytes=2-5` must give
 * "2345". The script is 7000 characters long, and the caching test expects it to arrive packed.
 */
const files = {
  "index.html": "<html><head lang=en><title>Quellmark</title></head></html>",
  "images/flag.svg": "<svg/>",
  "assets/main-1a2b.js": "play();".repeat(1000),
  "maps/world/map.bin": "0123456789",
  ".secret": "secret",
};
/**
 * Starts at the title, because the server inserts its script between the head tag and the title.
 */
const page = expect.stringContaining("<title>Quellmark");
/**
 * The quote after the code is part of the match, so a longer code with the same start does not
 * pass. The message after it is left open.
 */
const refusal = (code: string) => expect.stringContaining(`{"error":{"code":"${code}"`);

/** Sends the path unchanged. `fetch` would normalise it. */
function get(origin: string, path: string, headers: Record<string, string> = {}) {
  return new Promise<{ status?: number; headers: Record<string, unknown>; body: string }>(
    (resolve, reject) => {
      const { hostname, port } = new URL(origin);
      // `agent: false` gives the request its own connection instead of one from the shared pool.
      const options = { hostname, port, path, headers, agent: false };
      request(options, async (response) => {
        const chunks: Buffer[] = [];
        for await (const chunk of response) chunks.push(chunk);
        // Joined before decoding, since a character may be split between two chunks.
        const body = Buffer.concat(chunks).toString();
        resolve({ status: response.statusCode, headers: response.headers, body });
      })
        .on("error", reject)
        .end();
    },
  );
}

test("every path has its answer", async () => {
  const { origin } = await openTestServer(files);
  const json = { accept: "application/json" };
  // Without its slot, `/__slot/blue//elsewhere.test` is `//elsewhere.test`, which a browser would
  // take for another host, so it must be refused and not redirected. The range `bytes=-3` means
  // the last three bytes, and `bytes=12-` starts after the end of the ten bytes.
  const cases: [path: string, status: number, body: unknown, headers?: Record<string, string>][] = [
    ["/", 200, page],
    ["/?lobby=abc", 200, page],
    ["/w1/game/abcd1234", 200, page],
    ["/game/abcd1234", 200, page, { accept: "text/html,application/xhtml+xml,*/*" }],
    ["/game/abcd1234", 404, refusal("not_found"), json],
    ["/__slot/blue/w1/game/abcd1234?s=1", 302, ""],
    ["/__slot/blue/images/flag.svg", 200, "<svg/>"],
    ["/__slot/green/api/active-deployment-slot", 200, '{"activeDeploymentSlot":"blue"}'],
    ["/w1/game/abcd1234/", 302, "", { accept: "text/html" }],
    ["/__slot/red/", 404, refusal("not_found")],
    ["/__slot/blue//elsewhere.test", 404, refusal("not_found")],
    ["/resources/images/flag.svg", 200, "<svg/>"],
    ["/maps/world/map.bin", 206, "2345", { range: "bytes=2-5" }],
    ["/maps/world/map.bin", 206, "789", { range: "bytes=-3" }],
    ["/maps/world/map.bin", 416, refusal("invalid_range"), { range: "bytes=12-" }],
    ["/maps/world", 404, refusal("not_found")],
    ["/.secret", 404, refusal("not_found")],
    ["/../data/signing-key.pem", 404, refusal("not_found")],
    ["/images/%2e%2e/%2e%2e/data/signing-key.pem", 404, refusal("not_found")],
    ["/images/%", 400, refusal("invalid_path")],
    ["/images/%00", 404, refusal("not_found")],
    ["/api/env", 200, expect.stringContaining("http://my_pc"), { host: "my_pc" }],
    ["/api/env", 400, refusal("invalid_host"), { host: "game.test/@elsewhere.test" }],
  ];
  for (const [path, status, body, headers] of cases) {
    // The path is on both sides so that a failure shows which case it belongs to.
    expect({ path, ...(await get(origin, path, headers)) }).toMatchObject({ path, status, body });
  }
  const redirected = await get(origin, "/__slot/blue/w1/game/abcd1234?s=1");
  expect(redirected.headers.location).toBe("/w1/game/abcd1234?s=1");
});

test("a shared link contains the full address of its picture", async () => {
  const html = '<head></head><meta property="og:image" content="/images/Share.jpg">';
  const { origin } = await openTestServer({ "index.html": html }, { isBehindProxy: true });
  // The request itself uses plain HTTP, so the "https" in the expected address has to come from
  // the forwarded header.
  const proxied = { host: "play.example", "x-forwarded-proto": "https" };
  const { body } = await get(origin, "/w1/game/abcd1234?lobby", proxied);
  expect(body).toContain('content="https://play.example/images/Share.jpg"');
});

test("browsers cache files that cannot change, and ask about the others", async () => {
  const { origin } = await openTestServer(files);
  const script = await fetch(`${origin}/assets/main-1a2b.js`);
  expect(script.headers.get("cache-control")).toContain("immutable");
  expect(script.headers.get("content-encoding")).toBe("gzip");
  // `fetch` unpacks the body by itself, so the text is compared with the original file.
  expect(await script.text()).toBe(files["assets/main-1a2b.js"]);

  const map = await fetch(`${origin}/maps/world/map.bin`);
  expect(map.headers.get("cache-control")).toBe("no-cache");
  // "no-cache" lets a browser keep the file but makes it ask each time. Sending the tag back must
  // give 304, without the content.
  const known = { "if-none-match": String(map.headers.get("etag")) };
  expect((await get(origin, "/maps/world/map.bin", known)).status).toBe(304);
});

test("the page and the environment reply contain the same settings", async () => {
  // An unescaped "</script>" in this value would end the match below too early, and the script
  // would not run.
  const { origin } = await openTestServer(files, { gitCommit: "</script>" });
  const html = await (await fetch(origin)).text();
  const globals: Record<string, unknown> = {};
  // In the new context `globals` is the global object, so the script's `Object.assign(globalThis,
  // ...)` writes into it.
  runInNewContext(html.match(/<script>(.*?)<\/script>/)?.[1] ?? "", globals);
  const env = ServerEnvResponseSchema.parse(await (await fetch(`${origin}/api/env`)).json());

  expect(globals.GIT_COMMIT).toBe("</script>");
  expect(globals.__RUNTIME_AUTH_CONFIG__).toMatchObject({
    apiBase: "",
    jwtAudience: env.auth_audience,
    gameEnv: env.game_env,
    numWorkers: env.num_workers,
    parityCapabilities: env.parity_capabilities,
  });
  expect(env.auth_issuer).toBe(origin);
  expect(env.auth_audience).toBeTruthy();
});
