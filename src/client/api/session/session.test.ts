/*
 * Runs the session code against scripted service replies on a fake page. A test sets replies by
 * path, loads the modules, calls them, and checks their results, the held tokens and the stored
 * entries. Time passes when a test sets the clock, which is how tokens expire here. The main
 * distinction is between a refresh that fails without a clear answer, which must not cost the
 * player the account, and a definite refusal, which ends the session.
 */
import { generateKeyPairSync } from "node:crypto";
import { beforeEach, describe, expect, test, vi } from "vitest";
import type { PlaySessionIdentity } from "../routing/gameSessionPins";
import {
  brokenReply,
  errorResponse,
  FakeServices,
  foreignPage,
  mintToken,
  networkError,
  playerId,
} from "../testing/FakeServices";
import { enterPhoneApp, openFakePage } from "../testing/fakePage";

let services: FakeServices;

beforeEach(() => {
  // `Date` is faked so that a test can let a token expire by setting the clock. Anything not
  // listed here, such as `setInterval`, stays real.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] });
  openFakePage();
  services = new FakeServices();
  // Vitest runs a function returned from `beforeEach` after the test. Without it, a stubbed
  // `navigator` or `crypto` would leak into the next test.
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/**
 * The imports are dynamic so that they run after `beforeEach` has set up the page and the
 * services. After `vi.resetModules()`, another call returns new instances with fresh module state,
 * as after a reload. `authState` is an object, so the spread shares it and later changes remain
 * visible.
 */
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

/**
 * The identity of a player who joined a game with an account. Rejoining must yield a token for
 * this same player.
 */
const asVerified: PlaySessionIdentity = { persistentId: playerId, authLevel: "verified" };
const otherId = "00000000-0000-4000-8000-000000000001";

// None of these replies is a clear answer from the service about the session, not even the 403,
// which comes from a proxy, or the 200 with a malformed token. Each must therefore count as a
// temporary failure.
describe.each([
  ["no response", "silence"],
  ["a network error", networkError],
  ["an incomplete response", brokenReply],
  ["a server error", errorResponse(503, "unavailable")],
  ["a page of another server", foreignPage(200)],
  ["an error page of a proxy", foreignPage(403)],
  ["an invalid token", { jwt: "x" }],
] as const)("a refresh that gets %s", (_, fault) => {
  test("leaves the player in a browser signed in until the token expires", async () => {
    services.on("/auth/refresh", fault);
    const session = await load();
    // With 170 seconds left, the token is below the renewal limit of 180 seconds, so `isLoggedIn`
    // attempts a refresh. That fails, and the old token, which is still valid, is returned.
    const jwt = await mintToken(170);
    session.holdVerifiedToken(jwt);
    expect(await session.isLoggedIn()).toMatchObject({ jwt });
    expect(await session.getRejoinToken(asVerified)).toMatchObject({ ok: true, token: jwt });

    // Now no time is left, and `verifyJwt` already rejects a token at 0 seconds.
    vi.setSystemTime(Date.now() + 170_000);
    const lost = { ok: false, reason: "temporary_network" };
    expect(await session.getRejoinToken(asVerified)).toEqual(lost);
    expect(await session.recoverSession()).toEqual({
      recovered: false,
      reason: "temporary_failure",
    });

    // Only the account's refresh is still failing. A working guest service is enough to let the
    // player go on playing.
    services.on("/auth/guest/token", { jwt: await mintToken(3600, { level: "guest" }) });
    expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: true });
  });

  test("leaves the account in the phone app, even if the player continues as a guest", async () => {
    const { credentials } = enterPhoneApp();
    // In the app, this stored token is what a later refresh signs in with, so losing it would lose
    // the account.
    credentials.set("duskward_refresh_token", "r1");
    services.on("/auth/refresh", fault);
    services.on("/auth/guest/token", { jwt: await mintToken(3600, { level: "guest" }) });
    const session = await load();
    await session.restoreStoredAppSession();
    expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: false });
    // Playing as a guest must leave the stored token of the account alone.
    await session.getGameJoinToken();
    expect([...credentials]).toEqual([["duskward_refresh_token", "r1"]]);

    // The service recovers and replaces the refresh token: `r2` must take the place of `r1`, and
    // the guest's token must give way to the account's.
    const jwt = await mintToken(3600);
    services.on("/auth/refresh", { jwt, refreshToken: "r2" });
    expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: false });
    expect(session.authState).toMatchObject({ verifiedToken: jwt, guestToken: null });
    expect([...credentials]).toEqual([["duskward_refresh_token", "r2"]]);
  });
});

// The counterpart of the faults above: here the service itself answers with a known code, and each
// code leads to its own outcome.
test.each([
  [401, "no_refresh_token", "missing_refresh"],
  [401, "token_reused", "revoked"],
  [403, "account_disabled", "account_disabled"],
])("only the service ends a session: %i %s", async (status, code, outcome) => {
  const { credentials } = enterPhoneApp();
  credentials.set("duskward_refresh_token", "r1").set("duskward_refresh_token_next", "r2");
  services.on("/auth/refresh", errorResponse(status, code));
  const session = await load();
  // The token would be valid for another hour, which shows that the refusal ends the session and
  // not the expiry.
  session.holdVerifiedToken(await mintToken(3600));
  expect(await session.refreshAuthOnce()).toMatchObject({ status: outcome });
  // The app was closed before the newer token had replaced the old one.
  expect(await services.requests[0].json()).toEqual({ refreshToken: "r2" });
  // Both the token in memory and the two stored refresh tokens must be gone, or a later start
  // would try them again.
  expect(session.currentToken()).toBeNull();
  expect([...credentials]).toEqual([]);
});

test("a guest with a new token stays the same player", async () => {
  services.on("/auth/refresh", errorResponse(401, "no_refresh_token"));
  // The reply carries whatever id the page has sent, so a page that changed its id between two
  // requests would get a token for another player.
  services.on("/auth/guest/token", async (request) => {
    const { persistentId } = await request.json();
    return { jwt: await mintToken(300, { level: "guest", id: persistentId }) };
  });
  const session = await load();
  // A definite answer that there is no account session, unlike the `temporary_failure` of the
  // faults above.
  expect(await session.recoverSession()).toEqual({ recovered: false, reason: "missing_refresh" });
  expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: true });
  const first = await session.getGameJoinToken();
  const identity = session.getPlaySessionIdentity(first);
  expect(identity).toEqual({ persistentId: session.getPersistentId(), authLevel: "guest" });

  // After 200 of 300 seconds, 100 are left and the same token is reused. After 250 seconds, 50 are
  // left and a new one is requested, though the old one hasn't expired yet.
  vi.setSystemTime(Date.now() + 200_000);
  expect(await session.getGameJoinToken()).toBe(first);
  vi.setSystemTime(Date.now() + 50_000);
  const rejoin = await session.getRejoinToken(identity);
  expect(rejoin).toMatchObject({ ok: true, authLevel: "guest" });
  expect(rejoin).not.toMatchObject({ token: first });
  // The guest's token is valid but belongs to another id than the one asked for, so rejoining must
  // fail and not continue as a different player.
  expect(await session.getRejoinToken({ ...identity, persistentId: otherId })).toEqual({
    ok: false,
    reason: "identity_changed",
  });
});

test("a guest in a game stays a guest when the account can be reached again", async () => {
  services.on("/auth/refresh", networkError);
  services.on("/auth/guest/token", { jwt: await mintToken(3600, { level: "guest" }) });
  const session = await load();
  const pins = await import("../routing/gameSessionPins");
  const token = await session.getGameJoinToken();
  // The pin records which identity plays in this game. As long as it exists, the session must not
  // switch to the account.
  pins.pinGameSession("game0001", session.getPlaySessionIdentity(token));

  services.on("/auth/refresh", { jwt: await mintToken(3600) });
  await session.ensurePlaySession();
  expect(session.hasVerifiedJwt()).toBe(false);
  // The same call as before now signs in to the account, so the pin alone was holding it back.
  pins.unpinAllGameSessions();
  await session.ensurePlaySession();
  expect(session.hasVerifiedJwt()).toBe(true);
});

test("a refresh that is still running does not undo a logout", async () => {
  // Receives the `resolve` function once the request arrives, so the test decides when the refresh
  // ends.
  let answer = (_: object) => {};
  services.on("/auth/refresh", () => new Promise((resolve) => (answer = resolve)));
  services.on("/auth/logout", networkError);
  const session = await load();
  // There is one answer for two calls, so both can finish only if they share a request. The logout
  // is called while they are still running.
  const refreshes = [session.refreshAuthOnce(), session.refreshAuthOnce()];
  const left = session.logout();
  await vi.waitFor(() => expect(services.requests).not.toEqual([]));
  // The logout waits for the lock that the refresh holds. If it ran at once, the refresh could
  // store a new token after it.
  expect(services.requestsTo("/auth/logout")).toEqual([]);
  answer({ jwt: await mintToken(3600) });
  await Promise.all(refreshes);
  // The network error means that the service hasn't confirmed the logout, although the page has
  // signed out.
  expect(await left).toBe(false);

  // The service doesn't know of the logout, and its cookie would still sign the player in.
  services.on("/auth/refresh", { jwt: await mintToken(3600) });
  expect(await session.isLoggedIn()).toBe(false);

  // Discards the state in memory, as a reload does. The unconfirmed logout must have been
  // remembered outside the modules, because the refresh reply above would still provide a valid
  // token.
  vi.resetModules();
  services.on("/auth/logout", {});
  const reloaded = await load();
  expect(await reloaded.isLoggedIn()).toBe(false);
  // The repeated logout request has now succeeded, so nothing is left to catch up on.
  expect(reloaded.authState.isLogoutPending).toBe(false);
});

test("after a logout in another tab, the player is a guest once the token expires", async () => {
  services.on("/auth/refresh", errorResponse(401, "no_refresh_token"));
  // A function, so that the token is minted when requested and its lifetime starts at the moved
  // clock.
  services.on("/auth/guest/token", async () => ({
    jwt: await mintToken(90_000, { level: "guest" }),
  }));
  const session = await load();
  session.holdVerifiedToken(await mintToken(170));
  const onUserMe = vi.fn();
  document.addEventListener("userMeResponse", ({ detail }) => onUserMe(detail));
  // The token still has 170 seconds, so the player keeps the account for now and the page isn't
  // told of any change.
  expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: false });
  expect(onUserMe).not.toHaveBeenCalled();

  // Once the token has expired, the player becomes a guest, and the page must hear of it exactly
  // once.
  vi.setSystemTime(Date.now() + 170_000);
  expect(await session.ensurePlaySession()).toEqual({ ok: true, guestTokenRenewed: true });
  expect(onUserMe).toHaveBeenCalledExactlyOnceWith(false);
});

test("a page keeps its player when another player signs in in another tab", async () => {
  const id = "player_persistent_id";
  services.on("/auth/refresh", { jwt: await mintToken(200) }).on("/auth/logout", {});
  const session = await load();
  await session.refreshAuthOnce();
  expect(session.hasPlayerChanged()).toBe(false);
  // A refresh doesn't change the player.
  await session.refreshAuthOnce();
  expect([session.hasPlayerChanged(), localStorage.getItem(id)]).toEqual([false, playerId]);

  // Imitates the other tab: it shares the local storage and the service's cookie, so both now
  // belong to the other player.
  localStorage.setItem(id, otherId);
  services.on("/auth/refresh", { jwt: await mintToken(3600, { id: otherId }) });
  // The check inside the reply makes sure that the page asks for its own player, not for the id
  // now in the storage.
  services.on("/auth/guest/token", async (request) => {
    expect(await request.json()).toEqual({ persistentId: playerId });
    return { jwt: await mintToken(3600, { level: "guest" }) };
  });
  expect(session.hasPlayerChanged()).toBe(true);
  expect(await session.getRejoinToken(asVerified)).toMatchObject({ ok: true });
  // The token of 200 seconds expires here. A refresh would bring the other player's token, so the
  // page has to go on as a guest with its own id.
  vi.setSystemTime(Date.now() + 200_000);
  await session.getGameJoinToken();
  expect(session.getPersistentId()).toBe(playerId);
  // The service's session belongs to the other player, so this page must not end it.
  await session.logout();
  expect(services.requestsTo("/auth/logout")).toEqual([]);
  // `logout` leaves early for a changed player and skips `forgetPersistentId`, which would
  // otherwise affect the other tab.
  expect(localStorage.getItem(id)).toBe(otherId);
});

test("a late response about the last session does not change the new one", async () => {
  let answer = (_: Response) => {};
  services.on("/auth/refresh", () => new Promise((resolve) => (answer = resolve)));
  const session = await load();
  const refresh = session.refreshAuthOnce();
  // Makes sure that the request has left before the new token arrives. Otherwise the refusal would
  // not be about the earlier session.
  await vi.waitFor(() => expect(services.requests).toHaveLength(1));
  const jwt = await mintToken(3600);
  session.holdVerifiedToken(jwt);
  answer(errorResponse(401, "revoked"));
  // The refusal is ignored because a newer token is held, and the caller sees a working session.
  expect(await refresh).toEqual({ status: "ok" });
  expect(session.currentToken()).toBe(jwt);
});

test("a browser that denies the lock can still refresh", async () => {
  services.on("/auth/refresh", { jwt: await mintToken(3600) });
  // Some browsers reject the request for a lock. The refresh must then run without it instead of
  // failing.
  const request = () => Promise.reject(new DOMException("No.", "SecurityError"));
  vi.stubGlobal("navigator", { locks: { request } });
  expect(await (await load()).recoverSession()).toEqual({ recovered: true, reason: "ok" });
});

// Both old entries must disappear from the preferences. The refresh token is exchanged at once, so
// the encrypted store holds `r2` and never needs the old `r1` again.
test("tokens of an earlier version of the app move to the encrypted store", async () => {
  const { credentials, preferences } = enterPhoneApp();
  preferences.set("duskward_guest_jwt", await mintToken(50, { level: "guest" }));
  preferences.set("duskward_refresh_token", "r1");
  services.on("/auth/refresh", { jwt: await mintToken(3600), refreshToken: "r2" });
  await (await load()).restoreStoredAppSession();
  expect([...credentials]).toEqual([["duskward_refresh_token", "r2"]]);
  expect([...preferences]).toEqual([["duskward_session_kind", "verified"]]);
});

/**
 * A key of the right type that the services don't publish, so its signatures are well formed but
 * don't match.
 */
const forgerKey = generateKeyPairSync("ed25519").privateKey;
/**
 * Has `crypto.subtle`, but rejects the import of a key, as a browser does for an algorithm it
 * doesn't know.
 */
const badCrypto = {
  subtle: {
    importKey: () => Promise.reject(new DOMException("Unrecognized name.", "NotSupportedError")),
  },
};

describe("the signature of a token", () => {
  const keys = "/.well-known/jwks.json";

  test.each([
    ["from the services is accepted", {}, true],
    ["from a forger is refused", { key: forgerKey }, false],
    ["for another site is refused", { audience: "other" }, false],
  ])("%s", async (_, options, accepted) => {
    services.on("/auth/refresh", errorResponse(401, "no_refresh_token"));
    // Refusing the exchange forces `exchangeLoginToken` to check the token itself. That path has
    // no email address, hence the name "your account".
    services.on("/auth/token-login", errorResponse(400));
    const session = await load();
    const jwt = await mintToken(3600, options);
    expect(await session.exchangeLoginToken(jwt)).toBe(accepted ? "your account" : null);
    // Held directly, so that `isLoggedIn` has to judge the signature even where the exchange has
    // refused the token.
    session.holdVerifiedToken(jwt);
    expect(Boolean(await session.isLoggedIn())).toBe(accepted);
  });

  // In these cases the signature can be neither confirmed nor refuted. `signInDirectly` insists on
  // "valid", since anyone can make a link, while `verifyJwt` rejects only "refused", so a player
  // who is signed in stays so.
  test.each([
    ["the keys can't be loaded", () => services.on(keys, "silence")],
    ["the service has no keys", () => services.on(keys, { keys: [] })],
    ["another server responds", () => services.on(keys, foreignPage(200))],
    ["the page has no `crypto.subtle`", () => vi.stubGlobal("crypto", {})],
    ["the browser lacks the algorithm", () => vi.stubGlobal("crypto", badCrypto)],
  ])("is required only for a token from a link if %s", async (_, breakCheck) => {
    const jwt = await mintToken(3600);
    services.on("/auth/token-login", errorResponse(400));
    const session = await load();
    // Runs after minting and loading, so that only the check of the signature meets the fault.
    breakCheck();
    expect(await session.exchangeLoginToken(jwt)).toBeNull();
    session.holdVerifiedToken(jwt);
    expect(await session.isLoggedIn()).toMatchObject({ jwt });
  });
});
