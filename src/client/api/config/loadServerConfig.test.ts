/*
 * Tests how the page and the phone app learn their server settings, with a fake page and fake
 * services. Each test sets up its page before it imports the modules, applies the page's
 * configuration as at startup, and then compares the settings and the requests that were sent.
 */
import { beforeEach, expect, test } from "vitest";
import { FakeServices, foreignPage, networkError } from "../testing/FakeServices";
import { openFakePage } from "../testing/fakePage";

let services: FakeServices;

/**
 * Merges the exports of three modules, so that a test reads settings from the same state that it
 * has changed.
 */
const load = async () => ({
  ...(await import("./loadServerConfig")),
  ...(await import("../../foundation/page/runtimeConfig")),
  ...(await import("./apiBase")),
});

beforeEach(() => {
  openFakePage({ numWorkers: 5, parityCapabilities: { voicePtt: true }, authMode: "self-host" });
  services = new FakeServices();
});

test("a web page knows its servers without a request", async () => {
  const config = await load();
  expect(config.applyRuntimeAuthConfigAtBoot()).toBe(true);
  const serverConfig = await config.loadServerConfig();
  expect([serverConfig.env(), serverConfig.numWorkers()]).toEqual(["dev", 5]);
  expect(config.getApiBase()).toBe("https://game.test");
  expect(services.requests).toEqual([]);
});

test("the phone app requests its settings once, and uses defaults if that fails", async () => {
  openFakePage({ appMode: true, gameEnv: "prod", webBase: "https://web.test/" });
  // The answers are used in order: the first request fails and the second one succeeds.
  services.on("/api/env", networkError, { game_env: "staging", auth_issuer: "https://api.test" });
  const config = await load();
  config.applyRuntimeAuthConfigAtBoot();
  // This comes from the page's own `gameEnv`, because the request has failed.
  expect((await config.loadServerConfigForJoin()).env()).toBe("prod");
  expect(config.isOfflineServerConfig()).toBe(true);
  // While the offline mark is set, `loadServerConfig` returns the defaults without a request.
  config.clearOfflineServerConfig();
  expect((await config.loadServerConfig()).env()).toBe("staging");
  expect((await config.loadServerConfig()).env()).toBe("staging");
  // One failed and one successful request. The third load is answered from memory, and the slash
  // at the end of `webBase` isn't doubled.
  expect(services.requests.map(({ url }) => url)).toEqual(
    Array(2).fill("https://web.test/api/env"),
  );
  expect(config.getApiBase()).toBe("https://api.test");
});

test("a reload applies a reply completely or not at all", async () => {
  const config = await load();
  config.applyRuntimeAuthConfigAtBoot();
  const bad = { auth_issuer: "https://bad.test", auth_audience: "bad", self_host_auth: false };
  // The first three replies must be rejected: a worker count of 41, an unknown environment, and a
  // page that isn't the service's. The fourth is valid.
  services.on(
    "/api/env",
    { ...bad, num_workers: 41 },
    { ...bad, num_workers: 7, game_env: "moon" },
    foreignPage(200),
    {
      auth_issuer: "https://api.test",
      auth_audience: null,
      num_workers: 3,
      parity_capabilities: { events: true, voicePtt: null },
    },
  );
  for (let i = 0; i < 3; i++) {
    expect(await config.reloadServerConfig()).toBe(false);
    // None of the bad issuer or audience may remain, even though the rest of the reply looked
    // usable.
    expect([config.getApiBase(), config.getJwtAudience()]).toEqual(["https://game.test", "game"]);
    expect((await config.loadServerConfig()).numWorkers()).toBe(5);
    expect(config.isSelfHostFeatureOff("events")).toBe(true);
  }
  const overlapping = [config.reloadServerConfig(), config.reloadServerConfig()];
  expect(await Promise.all(overlapping)).toEqual([true, true]);
  // Three rejected reloads and one request that the two overlapping reloads share.
  expect(services.requests).toHaveLength(4);
  expect(config.getApiBase()).toBe("https://api.test");
  expect((await config.loadServerConfig()).numWorkers()).toBe(3);
  expect(config.isSelfHostFeatureOff("events")).toBe(false);
  // The reply's null leaves the page's own switch on.
  expect(config.hasParityCapability("voicePtt")).toBe(true);
});
