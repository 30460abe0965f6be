/*
 * Runs the routing modules against a fake page and fake services, and checks reloads, cookies,
 * socket addresses and deep links. Each test opens its page first and then loads the modules,
 * because the page's configuration has to be in place before they are used. Cookies belong to the
 * fake page and not to the modules, so a test can reset the modules and carry on as if the page
 * had been reloaded.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { RuntimeAuthConfig } from "../../../protocol/site/runtimeAuthConfig";
import { FakeServices, networkError } from "../testing/FakeServices";
import { openFakePage } from "../testing/fakePage";

const slotPath = "/api/active-deployment-slot";
const game = { workerPath: () => "w12", workerIndex: () => 12, numWorkers: () => 20 };

/**
 * Imports inside a function, so that the modules load after the page is opened, and load afresh
 * after `vi.resetModules()`.
 */
const load = async () => ({
  ...(await import("./slotReconciliation")),
  ...(await import("./serviceUrls")),
  ...(await import("./gameSessionPins")),
  ...(await import("./deepLinks")),
});

let services: FakeServices;

beforeEach(() => {
  services = new FakeServices().on(slotPath, { activeDeploymentSlot: "blue" });
});

function open(config: Partial<RuntimeAuthConfig>) {
  const world = openFakePage(config);
  services = new FakeServices().on(slotPath, { activeDeploymentSlot: "blue" });
  return world;
}

test("a page of the inactive slot is reloaded once", async () => {
  const { page, location } = open({ deploymentSlot: "green" });
  await (await load()).syncDeploymentSlotOnBoot();
  expect(page.cookies.get("dw_slot")).toBe("blue");
  expect(location.reload).toHaveBeenCalledTimes(1);

  // Fresh modules with the same cookies act as the reloaded page. It is still served from "green",
  // but the marker "to:blue" prevents a second reload.
  vi.resetModules();
  await (await load()).syncDeploymentSlotOnBoot();
  expect(location.reload).toHaveBeenCalledTimes(1);
  // The second boot has removed the marker, so only the slot cookie is left.
  expect([...page.cookies.keys()]).toEqual(["dw_slot"]);
  // The first call finds no marker, sets "to:blue" and reloads. The second finds that marker and
  // does nothing, so the total is 2.
  await (await load()).syncDeploymentSlotAfterGame();
  await (await load()).syncDeploymentSlotAfterGame();
  expect(location.reload).toHaveBeenCalledTimes(2);
});

test("a page is not reloaded during a game, in the phone app or without cookies", async () => {
  const inGame = open({ deploymentSlot: "green" });
  (await load()).pinGameSession("gameA", { persistentId: "p", authLevel: "guest" });
  await (await load()).syncDeploymentSlotOnBoot();
  // The pinned game ends the sync before the slot cookie is written.
  expect(inGame.page.cookies.size).toBe(0);

  const inApp = open({ deploymentSlot: "green", appMode: true });
  await (await load()).syncDeploymentSlotOnBoot();
  expect(inApp.page.cookies.get("dw_slot")).toBe("blue");

  const withoutCookies = open({ deploymentSlot: "green" });
  // This `set` stores nothing, so the slot can't be read back from the cookie and the reload is
  // skipped.
  withoutCookies.page.cookies.set = () => withoutCookies.page.cookies;
  await (await load()).syncDeploymentSlotOnBoot();
  for (const { location } of [inGame, inApp, withoutCookies]) {
    expect(location.reload).not.toHaveBeenCalled();
  }
});

test("sockets use the slot of the game, and a relay if there is one", async () => {
  open({
    gameWsRelayEnabled: true,
    gameWsRelayBase: "https://relay.test/base",
    publicLobbyRelayWsBase: "http://lobbies.test",
  });
  const urls = await load();
  const { origin, relay } = urls.gameSocketUrl(game, "gameA", "green");
  expect(origin).toBe("wss://game.test/__slot/green/w12");
  const { searchParams, href } = new URL(relay!);
  expect(href).toMatch(/^wss:\/\/relay\.test\/game\?/);
  // The path "/base" of the configured relay is gone from the URL, because "/game" replaces it.
  expect([...searchParams.keys()]).toEqual(["gameId", "workerId", "slot", "sessionId", "originWs"]);
  // Each call makes a new `sessionId`, so two relay URLs for the same game differ.
  expect(urls.gameSocketUrl(game, "gameA", "green").relay).not.toBe(relay);
  expect(urls.publicLobbiesSocketUrl("w12")).toEqual({
    origin: "wss://game.test/w12/lobbies",
    relay: "ws://lobbies.test/lobbies/default/12",
  });
});

test("the phone app does not guess a slot", async () => {
  open({ appMode: true, webBase: "https://web.test" });
  services.on(slotPath, networkError);
  const urls = await load();
  // A socket needs a slot in the app and throws without one, while the API URL below just leaves
  // the slot out.
  expect(() => urls.gameSocketUrl(game, "gameA")).toThrow(urls.RoutingUnavailableError);
  expect(urls.workerApiUrl(game, "gameA", "/api/x")).toBe("https://web.test/w12/api/x");
  expect(urls.buildGameUrl(game, "a b", "live", "blue")).toBe(
    "https://web.test/__slot/blue/w12/game/a%20b?live",
  );
});

// Links with the app's own scheme become a hash or a path, and a web link counts only if it
// belongs to this site. Extra slashes or backslashes at the start of a path shrink to one slash,
// so the route stays a path.
test.each([
  ["quellmark://token-login?token-login=a%2Bb", "#token-login?token-login=a%2Bb"],
  ["quellmark:purchase-completed?status=true", "#purchase-completed?status=true"],
  ["quellmark:///game/abc?x=1#y", "/game/abc?x=1#y"],
  ["quellmark://", "/"],
  ["https://game.test/game/abc?x=1#y", "/game/abc?x=1#y"],
  ["https://game.test//evil.test/", "/evil.test/"],
  ["quellmark:///\\evil.test/", "/evil.test/"],
  ["https://evil.test/game/abc", null],
  ["no link", null],
])("the link %s opens %s", async (link, route) => {
  open({});
  expect((await load()).appDeepLinkToRoute(link)).toBe(route);
});
