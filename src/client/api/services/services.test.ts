/*
 * Tests the service calls against `FakeServices`, which answers by path and records the requests.
 * Before each test a fresh fake page and fresh services are set up, and most tests then sign in
 * and import the module under test. Answers for a path are used in order, and the last one is
 * repeated for further requests. The groups cover the signed-in user, repeated requests with
 * recorded waits, and the result that each kind of failure gives.
 */
import { beforeEach, describe, expect, test, vi } from "vitest";
import {
  brokenReply,
  errorResponse,
  FakeServices,
  foreignPage,
  mintToken,
  networkError,
} from "../testing/FakeServices";
import { enterPhoneApp, openFakePage } from "../testing/fakePage";

let services: FakeServices;

const user = { user: { phone: "+98" }, player: { publicId: "p1" } };
const wallet = {
  balance: 5,
  kind: "account",
  dailyClaimAvailable: true,
  starterAlreadyApplied: true,
};

// By default, a token refresh is refused with 401. Tests that need a refresh to succeed, or to
// fail in another way, replace this answer.
beforeEach(() => {
  openFakePage();
  // The phone app doesn't check signatures, so these tests need no keys.
  enterPhoneApp();
  services = new FakeServices().on("/auth/refresh", errorResponse(401, "no_refresh_token"));
});

/**
 * Puts a token that lasts 3600 seconds straight into the auth state, without a sign-in request, so
 * the recorded requests hold just what the test causes. The token is returned for later
 * comparison.
 */
async function signIn(level: "guest" | "verified" = "verified") {
  const { authState, holdVerifiedToken } = await import("../session/authState");
  const jwt = await mintToken(3600, { level });
  if (level === "guest") authState.guestToken = jwt;
  else holdVerifiedToken(jwt);
  return { authState, jwt };
}

describe("the signed-in user", () => {
  const load = () => import("./userMe");

  // The first request gets 401, and the repeat with the renewed token gets the user. The two
  // cached calls then share one more request, which makes three.
  test("is requested again after a refresh, and cached for all screens", async () => {
    await signIn();
    const renewed = await mintToken(3600);
    services.on("/auth/refresh", { jwt: renewed }).on("/users/@me", errorResponse(401), user);
    const { getUserMe, getUserMeCached } = await load();
    expect(await getUserMe()).toEqual(user);
    expect(services.requests.at(-1)?.headers.get("Authorization")).toBe(`Bearer ${renewed}`);
    await Promise.all([getUserMeCached(), getUserMeCached()]);
    expect(services.requestsTo("/users/@me")).toHaveLength(3);
  });

  // None of these faults proves that the session is over. Even the 403 lacks the
  // "account_disabled" code that would sign the player out.
  test.each([
    ["a network error", networkError],
    ["an incomplete response", brokenReply],
    ["a server error", errorResponse(500)],
    ["an error page of a proxy", foreignPage(403)],
    ["a page of another server", foreignPage(200)],
  ])("stays signed in after %s", async (_, fault) => {
    const { authState, jwt } = await signIn();
    services.on("/users/@me", fault, user);
    const { getUserMeCached } = await load();
    expect(await getUserMeCached()).toBe(false);
    expect(authState.verifiedToken).toBe(jwt);
    // A failed load isn't kept in the cache, so this call sends a new request and gets the second
    // answer.
    expect(await getUserMeCached()).toEqual(user);
  });

  // In the first row the 401 leads to a refresh, and its "revoked" answer ends the session. In the
  // second row the code of the 403 is enough, and `requestUserMe` signs out without trying a
  // refresh.
  test.each([
    ["the session was revoked", errorResponse(401), errorResponse(401, "revoked")],
    ["the account was closed", errorResponse(403, "account_disabled"), errorResponse(500)],
  ])("is signed out when %s", async (_, answer, refresh) => {
    const { authState } = await signIn();
    services.on("/users/@me", answer).on("/auth/refresh", refresh).on("/auth/logout", {});
    const { getUserMe } = await load();
    expect(await getUserMe()).toBe(false);
    expect(authState.verifiedToken).toBeNull();
    expect(services.requestsTo("/auth/logout")).toHaveLength(1);
  });

  test("is not requested for a guest", async () => {
    await signIn("guest");
    const { getUserMeCached, updateUserDisplayName, updateProfilePrefs } = await load();
    const { reportDisplayName } = await import("./nameReports");
    const report = { targetPublicId: "p", surface: "s", reportedDisplayName: "n", reason: "r" };
    expect(await getUserMeCached()).toBe(false);
    expect(await updateUserDisplayName("Fox")).toBe(false);
    expect(await updateProfilePrefs({ featuredFlagFlare: "f" })).toBe(false);
    expect(await reportDisplayName(report)).toBe("no_auth");
    // An empty list shows that every call above gave up before sending anything, and didn't merely
    // get a refusal.
    expect(services.requests).toEqual([]);
  });

  // A 400 counts as a forbidden name only with the code "profane_display_name". The plain 400
  // gives false.
  test("can't choose a name that is taken or forbidden", async () => {
    await signIn();
    const path = "/users/@me/display-name";
    services.on(
      path,
      errorResponse(409),
      errorResponse(400, "profane_display_name"),
      errorResponse(400),
      user,
    );
    const { getUserMeCached, updateUserDisplayName } = await load();
    expect(await updateUserDisplayName("Fox")).toBe("display_name_taken");
    expect(await updateUserDisplayName("Fox")).toBe("display_name_profane");
    expect(await updateUserDisplayName("Fox")).toBe(false);
    expect(await updateUserDisplayName("Fox")).toEqual(user);
    expect(await getUserMeCached()).toEqual(user);
    // The successful rename put its own response into the cache, so the user never had to be
    // loaded.
    expect(services.requestsTo("/users/@me")).toEqual([]);
  });

  // The rename finishes while the first request is still open, and that request then returns the
  // old name. `getUserMeCached` notices that its cache entry was replaced and returns the newer
  // one.
  test("keeps a new name when the response to an earlier request arrives late", async () => {
    await signIn();
    const { getUserMeCached, updateUserDisplayName } = await load();
    const renamed = { ...user, player: { ...user.player, displayName: "Fox" } };
    const answerLate = async () => {
      await updateUserDisplayName("Fox");
      return user;
    };
    services.on("/users/@me", answerLate).on("/users/@me/display-name", renamed);
    expect(await getUserMeCached()).toEqual(renamed);
  });
});

describe("repeated requests", () => {
  let waits: number[];

  beforeEach(() => {
    waits = [];
    // Only `Date` is faked here. Timers are replaced by the stub below, and promises run as usual.
    vi.useFakeTimers({ toFake: ["Date"] });
    vi.stubGlobal("setTimeout", (run: () => void, ms: number) => {
      // Only the time limits of requests are this long. No test reaches them.
      if (ms >= 5000) return;
      waits.push(ms);
      // The callback runs soon but still asynchronously, so the tests check the requested waits
      // without spending that time.
      setImmediate(run);
    });
    // Vitest runs the returned function after each test, so the fake clock and timer don't leak
    // into other tests.
    return () => {
      vi.useRealTimers();
      vi.unstubAllGlobals();
    };
  });

  // Both reads share one series of attempts: a network error, a wait of 250 ms, a 500, a wait of
  // 750 ms, then the wallet. The next read comes from the cache, and only the refresh event leads
  // to the request that returns 6.
  test("the wallet is requested until the service answers, once for all screens", async () => {
    await signIn("guest");
    services.on("/wallet/me", networkError, errorResponse(500), wallet, { ...wallet, balance: 6 });
    const { fetchWalletMeCached } = await import("./wallet");
    const reads = Promise.all([fetchWalletMeCached(), fetchWalletMeCached()]);
    expect(await reads).toEqual(Array(2).fill({ ok: true, wallet }));
    expect(waits).toEqual([250, 750]);
    expect(await fetchWalletMeCached()).toEqual({ ok: true, wallet });
    document.dispatchEvent(new Event("wallet-refresh-requested"));
    expect(await fetchWalletMeCached()).toMatchObject({ wallet: { balance: 6 } });
  });

  // The event arrives before the first answer does, so the balance of 5 may already be old. It is
  // dropped without being announced, and `shown` holds just the 6.
  test("a balance that changes during the request is requested again", async () => {
    await signIn();
    const { fetchWalletMeCached } = await import("./wallet");
    const answerTooEarly = () => {
      document.dispatchEvent(new Event("wallet-refresh-requested"));
      return wallet;
    };
    services.on("/wallet/me", answerTooEarly, { ...wallet, balance: 6 });
    const shown: unknown[] = [];
    document.addEventListener("wallet-loaded", ({ detail }) => shown.push(detail.balance));
    expect(await fetchWalletMeCached()).toMatchObject({ wallet: { balance: 6 } });
    expect(shown).toEqual([6]);
  });

  // The wallet must be loaded again when the account changes, both between two reads and in the
  // middle of one.
  test("the wallet always belongs to the current player", async () => {
    await signIn("guest");
    const { fetchWalletMeCached } = await import("./wallet");
    services.on("/wallet/me", wallet, { ...wallet, balance: 6 }, { ...wallet, balance: 7 });
    await fetchWalletMeCached();
    await signIn();
    expect(await fetchWalletMeCached()).toMatchObject({ wallet: { balance: 6 } });

    document.dispatchEvent(new Event("wallet-refresh-requested"));
    // A second `on` for a path replaces the answers that are left, so the balance of 7 is no
    // longer available. The first answer here signs in again before it returns, so its wallet
    // belongs to the earlier session and must not be used.
    services.on(
      "/wallet/me",
      async () => {
        await signIn();
        return wallet;
      },
      { ...wallet, balance: 8 },
    );
    expect(await fetchWalletMeCached()).toMatchObject({ wallet: { balance: 8 } });
  });

  test("a guest whose token has expired gets a new one for the wallet", async () => {
    const { authState } = await signIn("guest");
    // Moves the clock by 3,600,000 ms, exactly the 3600 seconds that the guest token lasts. The
    // new token is minted after this step, so its lifetime starts at the later time.
    vi.setSystemTime(Date.now() + 3_600_000);
    const jwt = await mintToken(3600, { level: "guest" });
    services.on("/auth/guest/token", { jwt }).on("/wallet/me", wallet);
    const { fetchWalletMeCached } = await import("./wallet");
    expect(await fetchWalletMeCached()).toEqual({ ok: true, wallet });
    expect(authState.guestToken).toBe(jwt);
  });

  // The first answer is 404, and the three repeats get 503. The result is the 404, because the
  // first failure is returned when the retries run out.
  test("a purchase is verified until the shop knows of it", async () => {
    await signIn();
    const unavailable = errorResponse(503, "bazaar_unavailable");
    services.on("/payments/bazaar/verify", errorResponse(404, "invalid_purchase"), unavailable);
    const { verifyBazaarPurchase } = await import("./purchases");
    const verify = () => verifyBazaarPurchase({ purchaseToken: "t", productId: "p" });
    expect(await verify()).toMatchObject({ status: 404, code: "invalid_purchase" });
    expect(waits).toEqual([450, 900, 900]);

    services.on("/payments/bazaar/verify", unavailable, errorResponse(400, "used"), wallet);
    // The 503 is retried once, and "used" ends the loop at once because it isn't a retryable code.
    // The next call then gets the wallet.
    expect(await verify()).toMatchObject({ reason: "server", code: "used" });
    expect(await verify()).toEqual({ ok: true, wallet });
  });
});

// The path has a single 401 answer, which is served twice. The second 401 goes to the caller and
// starts no further refresh, so a rejected token can't cause an endless loop.
test("after a 401, the token is refreshed and the request repeated once", async () => {
  await signIn();
  services.on("/auth/refresh", { jwt: await mintToken(3600) }).on("/x", errorResponse(401));
  const { authPost } = await import("../session/authFetch");
  expect((await authPost("/x"))?.status).toBe(401);
  expect(services.requestsTo("/x")).toHaveLength(2);
  expect(services.requestsTo("/auth/refresh")).toHaveLength(1);
});

test("each kind of failure has its own result", async () => {
  await signIn();
  const duels = await import("./duels");
  const { cancelMatchmakingAssignment, fetchMatchmakingAssignmentStatus } = await import(
    "./matchmaking"
  );
  const { claimDailyWalletCoins } = await import("./wallet");
  const { fetchCpsaPacks, fetchZarinpalPacks } = await import("./payments");
  const { fetchPlayerLeaderboard } = await import("./leaderboards");
  // The one valid pack. In the CPSA case it comes with { id: 7 } and null, which are left out
  // without losing the rest of the list.
  const pack = { id: "a", amountRial: 1, coins: 2 };
  // The ID contains a slash to show that it is encoded: the request must go to a%2Fb, not to a
  // path with one more segment.
  const ready = () => duels.setDuelChallengeReady("a/b", true);

  // Each row holds a path, its answer, the call and the expected result. Some rows share a path
  // and differ only in status or error code, such as the plain 409 and the one with
  // "already_committed".
  const cases: [path: string, answer: Response | Error, call: () => Promise<unknown>, unknown][] = [
    ["/duels/challenges", errorResponse(409), () => duels.createDuelChallenge("p"), "duplicate"],
    [
      "/duels/challenges",
      errorResponse(409, "already_committed"),
      () => duels.createDuelChallenge("p"),
      "already_committed",
    ],
    ["/duels/challenges", errorResponse(429), () => duels.createDuelChallenge("p"), "too_many"],
    ["/duels/challenges/a/accept", errorResponse(409), () => duels.acceptDuelChallenge("a"), false],
    ["/duels/challenges/a%2Fb/ready", errorResponse(402), ready, { code: "insufficient_funds" }],
    [
      "/duels/challenges/a%2Fb/ready",
      errorResponse(503),
      ready,
      { code: "no_worker", status: 503 },
    ],
    [
      "/duels/challenges/a%2Fb/ready",
      errorResponse(409, "late"),
      ready,
      { code: "late", status: 409 },
    ],
    ["/duels/challenges/a%2Fb/ready", networkError, ready, { code: "network", status: 0 }],
    [
      "/wallet/daily-claim",
      errorResponse(409),
      claimDailyWalletCoins,
      { reason: "already_claimed" },
    ],
    ["/wallet/daily-claim", foreignPage(200), claimDailyWalletCoins, { reason: "parse" }],
    [
      "/matchmaking/assignments/a/cancel",
      errorResponse(404),
      () => cancelMatchmakingAssignment("a", "left"),
      true,
    ],
    [
      "/matchmaking/assignments/a/status",
      errorResponse(403),
      () => fetchMatchmakingAssignmentStatus("a"),
      "auth_failed",
    ],
    [
      "/leaderboard/ranked",
      Response.json({ message: "Page must be between 1 and 3" }),
      () => fetchPlayerLeaderboard(4),
      "reached_limit",
    ],
    [
      "/payments/cpsa/packs",
      Response.json({ enabled: true, packs: [pack, { id: 7 }, null] }),
      fetchCpsaPacks,
      { ok: true, enabled: true, packs: [pack] },
    ],
    [
      "/payments/cpsa/packs",
      Response.json({ enabled: false }),
      fetchCpsaPacks,
      { ok: true, enabled: false, packs: [] },
    ],
    ["/payments/cpsa/packs", Response.json({}), fetchCpsaPacks, { reason: "parse" }],
    ["/payments/zarinpal/packs", errorResponse(500), fetchZarinpalPacks, []],
  ];
  for (const [path, answer, call, expected] of cases) {
    services.on(path, answer);
    const result = await call();
    // Objects may have more properties than the row names, but arrays must have the same length,
    // so [] matches only an empty list. The path is the message that identifies the failing row.
    if (typeof expected === "object") expect(result, path).toMatchObject(expected!);
    else expect(result, path).toBe(expected);
  }
});

test("an aborted matchmaking request throws", async () => {
  await signIn();
  // This answer never arrives, so only the abort can end the request.
  services.on("/matchmaking/assignments/a/status", () => new Promise(() => {}));
  const { fetchMatchmakingAssignmentStatus } = await import("./matchmaking");
  const controller = new AbortController();
  const answer = fetchMatchmakingAssignmentStatus("a", controller.signal);
  controller.abort();
  // The abort must reach the caller as an exception and not become an ordinary failure result.
  await expect(answer).rejects.toThrow(expect.objectContaining({ name: "AbortError" }));
});
