import { generateKeyPairSync } from "node:crypto";
import { beforeEach, describe, expect, test, vi } from "vitest";
import type { PlaySessionIdentity } from "../routing/gameSessionPins";
import {
  brokenReply,
  FakeServices,
  foreignPage,
  mintToken,
  networkError,
  playerId,
  refusal,
} from "../testing/FakeServices";
import { enterPhoneApp, openFakePage } from "../testing/fakePage";

let services: FakeServices;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] });
  openFakePage();
  services = new FakeServices();
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

async function load() {
  return {
    ...(await import("./authState")),
    ...(await import("./session")),
    ...(await import("./refresh")),
    ...(await import("./recovery")),
    ...(await import("./gameTokens")),
    ...(await import("./guest")),
    ...(await import("../signIn/logout")),
    ...(await import("../signIn/loginToken")),
    ...(await import("./persistentId")),
  };
}

const asVerified: PlaySessionIdentity = { persistentId: playerId, authLevel: "verified" };
const otherId = "00000000-0000-4000-8000-000000000001";

describe.each([
  ["silence", "silence"],
  ["no network", networkError],
  ["half an answer", brokenReply],
  ["a server error", refusal(503, "unavailable")],
  ["a foreign page", foreignPage(200)],
  ["a filter", foreignPage(403)],
  ["the wrong record", { jwt: "x" }],
] as const)("a refresh that meets %s", (_, fault) => {
  test("leaves a browser's player signed in as long as the token lasts", async () => {
    services.on("/auth/refresh", fault);
    const session = await load();
    const jwt = await mintToken(170);
    session.holdVerifiedToken(jwt);
    expect(await session.isLoggedIn()).toMatchObject({ jwt });
    expect(await session.getRejoinToken(asVerified)).toMatchObject({ ok: true, token: jwt });

    vi.setSystemTime(Date.now() + 170_000);
    const lost = { ok: false, reason: "temporary_network" };
    expect(await session.getRejoinToken(asVerified)).toEqual(lost);
    expect(await session.recoverSession()).toEqual({
      recovered: false,
      reason: "temporary_failure",
    });

    services.on("/auth/guest/token", { jwt: await mintToken(3600, { level: "guest" }) });
    expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: true });
  });

  test("leaves the phone its account, also when a guest stands in", async () => {
    const { credentials } = enterPhoneApp();
    credentials.set("duskward_refresh_token", "r1");
    services.on("/auth/refresh", fault);
    services.on("/auth/guest/token", { jwt: await mintToken(3600, { level: "guest" }) });
    const session = await load();
    await session.restoreStoredAppSession();
    expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: false });
    await session.getGameJoinToken();
    expect([...credentials]).toEqual([["duskward_refresh_token", "r1"]]);

    const jwt = await mintToken(3600);
    services.on("/auth/refresh", { jwt, refreshToken: "r2" });
    expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: false });
    expect(session.authState).toMatchObject({ verifiedToken: jwt, guestToken: null });
    expect([...credentials]).toEqual([["duskward_refresh_token", "r2"]]);
  });
});

test.each([
  [401, "no_refresh_token", "missing_refresh"],
  [401, "token_reused", "revoked"],
  [403, "account_disabled", "account_disabled"],
])("only the service ends a session: %i %s", async (status, code, outcome) => {
  const { credentials } = enterPhoneApp();
  credentials.set("duskward_refresh_token", "r1").set("duskward_refresh_token_next", "r2");
  services.on("/auth/refresh", refusal(status, code));
  const session = await load();
  session.holdVerifiedToken(await mintToken(3600));
  expect(await session.refreshAuthOnce()).toMatchObject({ status: outcome });
  // The newer token had been written when the app was stopped.
  expect(await services.requests[0].json()).toEqual({ refreshToken: "r2" });
  expect(session.currentToken()).toBeNull();
  expect([...credentials]).toEqual([]);
});

test("a guest without an account stays who they are", async () => {
  services.on("/auth/refresh", refusal(401, "no_refresh_token"));
  services.on("/auth/guest/token", async (request) => {
    const { persistentId } = await request.json();
    return { jwt: await mintToken(300, { level: "guest", id: persistentId }) };
  });
  const session = await load();
  expect(await session.recoverSession()).toEqual({ recovered: false, reason: "missing_refresh" });
  expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: true });
  const first = await session.getGameJoinToken();
  const identity = session.getPlaySessionIdentity(first);
  expect(identity).toEqual({ persistentId: session.getPersistentId(), authLevel: "guest" });

  vi.setSystemTime(Date.now() + 200_000);
  expect(await session.getGameJoinToken()).toBe(first);
  vi.setSystemTime(Date.now() + 50_000);
  const rejoin = await session.getRejoinToken(identity);
  expect(rejoin).toMatchObject({ ok: true, authLevel: "guest" });
  expect(rejoin).not.toMatchObject({ token: first });
  expect(await session.getRejoinToken({ ...identity, persistentId: otherId })).toEqual({
    ok: false,
    reason: "identity_changed",
  });
});

test("a guest in a game stays a guest when the account comes back", async () => {
  services.on("/auth/refresh", networkError);
  services.on("/auth/guest/token", { jwt: await mintToken(3600, { level: "guest" }) });
  const session = await load();
  const pins = await import("../routing/gameSessionPins");
  const token = await session.getGameJoinToken();
  pins.pinGameSession("game0001", session.getPlaySessionIdentity(token));

  services.on("/auth/refresh", { jwt: await mintToken(3600) });
  await session.ensurePlaySession();
  expect(session.hasVerifiedJwt()).toBe(false);
  pins.unpinAllGameSessions();
  await session.ensurePlaySession();
  expect(session.hasVerifiedJwt()).toBe(true);
});

test("a refresh on its way does not undo a logout", async () => {
  let answer = (_: object) => {};
  services.on("/auth/refresh", () => new Promise((resolve) => (answer = resolve)));
  services.on("/auth/logout", networkError);
  const session = await load();
  const refreshes = [session.refreshAuthOnce(), session.refreshAuthOnce()];
  const left = session.logout();
  await vi.waitFor(() => expect(services.requests).not.toEqual([]));
  expect(services.requestsTo("/auth/logout")).toEqual([]);
  answer({ jwt: await mintToken(3600) });
  await Promise.all(refreshes);
  expect(await left).toBe(false);

  // The service has not heard of it, and its cookie would still sign the player in.
  services.on("/auth/refresh", { jwt: await mintToken(3600) });
  expect(await session.isLoggedIn()).toBe(false);

  vi.resetModules();
  services.on("/auth/logout", {});
  const reloaded = await load();
  expect(await reloaded.isLoggedIn()).toBe(false);
  expect(reloaded.authState.unheardLogout).toBe(false);
});

test("who has signed out in another tab is a guest here when the token has run out", async () => {
  services.on("/auth/refresh", refusal(401, "no_refresh_token"));
  services.on("/auth/guest/token", async () => ({
    jwt: await mintToken(90_000, { level: "guest" }),
  }));
  const session = await load();
  session.holdVerifiedToken(await mintToken(170));
  const hear = vi.fn();
  document.addEventListener("userMeResponse", ({ detail }) => hear(detail));
  expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: false });
  expect(hear).not.toHaveBeenCalled();

  vi.setSystemTime(Date.now() + 170_000);
  expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: true });
  expect(hear).toHaveBeenCalledExactlyOnceWith(false);
});

test("a page whose player was replaced in another tab goes on as nobody else", async () => {
  const id = "player_persistent_id";
  services.on("/auth/refresh", { jwt: await mintToken(200) }).on("/auth/logout", {});
  const session = await load();
  await session.refreshAuthOnce();
  expect(session.hasPlayerChanged()).toBe(false);
  // A refresh is no sign-in.
  await session.refreshAuthOnce();
  expect([session.hasPlayerChanged(), localStorage.getItem(id)]).toEqual([false, playerId]);

  localStorage.setItem(id, otherId);
  services.on("/auth/refresh", { jwt: await mintToken(3600, { id: otherId }) });
  services.on("/auth/guest/token", async (request) => {
    expect(await request.json()).toEqual({ persistentId: playerId });
    return { jwt: await mintToken(3600, { level: "guest" }) };
  });
  expect(session.hasPlayerChanged()).toBe(true);
  expect(await session.getRejoinToken(asVerified)).toMatchObject({ ok: true });
  vi.setSystemTime(Date.now() + 200_000);
  await session.getGameJoinToken();
  expect(session.getPersistentId()).toBe(playerId);
  // The session there is not this player's to end.
  await session.logout();
  expect(services.requestsTo("/auth/logout")).toEqual([]);
  expect(localStorage.getItem(id)).toBe(otherId);
});

test("a late answer about the last session does not touch the new one", async () => {
  let answer = (_: Response) => {};
  services.on("/auth/refresh", () => new Promise((resolve) => (answer = resolve)));
  const session = await load();
  const refresh = session.refreshAuthOnce();
  await vi.waitFor(() => expect(services.requests).toHaveLength(1));
  const jwt = await mintToken(3600);
  session.holdVerifiedToken(jwt);
  answer(refusal(401, "revoked"));
  expect(await refresh).toEqual({ status: "ok" });
  expect(session.currentToken()).toBe(jwt);
});

test("a browser that lets no tab have the lock can refresh all the same", async () => {
  services.on("/auth/refresh", { jwt: await mintToken(3600) });
  const request = () => Promise.reject(new DOMException("No.", "SecurityError"));
  vi.stubGlobal("navigator", { locks: { request } });
  expect(await (await load()).recoverSession()).toEqual({ recovered: true, reason: "ok" });
});

test("tokens of an earlier app move to the protected store", async () => {
  const { credentials, preferences } = enterPhoneApp();
  preferences.set("duskward_guest_jwt", await mintToken(50, { level: "guest" }));
  preferences.set("duskward_refresh_token", "r1");
  services.on("/auth/refresh", { jwt: await mintToken(3600), refreshToken: "r2" });
  await (await load()).restoreStoredAppSession();
  expect([...credentials]).toEqual([["duskward_refresh_token", "r2"]]);
  expect([...preferences]).toEqual([["duskward_session_kind", "verified"]]);
});

const forgerKey = generateKeyPairSync("ed25519").privateKey;
const badCrypto = {
  subtle: {
    importKey: () => Promise.reject(new DOMException("Unrecognized name.", "NotSupportedError")),
  },
};

describe("a token is checked", () => {
  const keys = "/.well-known/jwks.json";

  test.each([
    ["signed by the services", {}, true],
    ["signed by somebody else", { key: forgerKey }, false],
    ["made for another site", { audience: "other" }, false],
  ])("%s", async (_, facts, accepted) => {
    services.on("/auth/refresh", refusal(401, "no_refresh_token"));
    services.on("/auth/token-login", refusal(400));
    const session = await load();
    const jwt = await mintToken(3600, facts);
    expect(await session.exchangeLoginToken(jwt)).toBe(accepted ? "your account" : null);
    session.holdVerifiedToken(jwt);
    expect(Boolean(await session.isLoggedIn())).toBe(accepted);
  });

  test.each([
    ["the keys cannot be had", () => services.on(keys, "silence")],
    ["the service shows no keys", () => services.on(keys, { keys: [] })],
    ["the keys are a foreign page", () => services.on(keys, foreignPage(200))],
    ["the page has no cryptography", () => vi.stubGlobal("crypto", {})],
    ["the browser lacks the algorithm", () => vi.stubGlobal("crypto", badCrypto)],
  ])("but where %s, one that is held counts, and one from a link does not", async (_, spoil) => {
    const jwt = await mintToken(3600);
    services.on("/auth/token-login", refusal(400));
    const session = await load();
    spoil();
    expect(await session.exchangeLoginToken(jwt)).toBeNull();
    session.holdVerifiedToken(jwt);
    expect(await session.isLoggedIn()).toMatchObject({ jwt });
  });
});
