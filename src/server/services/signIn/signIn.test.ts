/*
 * Exercises the sign-in routes over HTTP, each test against a server it opens itself. The helpers
 * post a request, verify a JWT with the published keys as a page would, and create an account
 * directly in the backend, so that a test can start from a refresh token without a text message.
 * The describe block repeats its tests for each entry of databases, while the tests after it run
 * once. Some tests replace a clock, which must be real again before the next test starts.
 */
import { type AddressInfo, connect, createServer, type Socket } from "node:net";
import { setTimeout } from "node:timers/promises";
import { createRemoteJWKSet, jwtVerify } from "jose";
import { afterEach, describe, expect, onTestFinished, test, vi } from "vitest";
import { UserMeResponseSchema } from "../../../protocol/services/account";
import { JwtClaimsSchema } from "../../../protocol/services/jwtClaims";
import { databases } from "../../testing/databases";
import { openTestServer, restart, type TestServer } from "../../testing/openTestServer";

// Runs after failed tests, too, so a faked clock cannot leak into the next test.
afterEach(() => {
  vi.useRealTimers();
});

const guestId = "7b0f5a3e-2f0c-4f5e-9d55-0a1b2c3d4e5f";

/**
 * Sends an object as JSON but a string unchanged, which lets a test post broken JSON such as "{".
 * The answer must be JSON, for errors as well. Fields that it lacks come back as undefined.
 */
async function post(url: string, body?: object | string, headers: Record<string, string> = {}) {
  const text = typeof body === "object" ? JSON.stringify(body) : body;
  const response = await fetch(url, { method: "POST", body: text, headers });
  const { jwt, refreshToken, error } = await response.json();
  const cookie = response.headers.get("set-cookie") ?? undefined;
  return { status: response.status, jwt, refreshToken, code: error?.code, cookie };
}

/** Checks the token like a page that was opened at the origin. */
async function checkAsPage(jwt: string, origin: string) {
  // The key set is created anew on each call, so no key remembered from before a restart can make
  // a token pass.
  const keys = createRemoteJWKSet(new URL(`${origin}/.well-known/jwks.json`));
  const { payload } = await jwtVerify(jwt, keys, { issuer: origin, audience: "localhost" });
  return JwtClaimsSchema.parse(payload);
}

/**
 * Creates the account without the code from a text message. The returned functions act on the
 * backend directly, so opening a session here sets no cookie and mints no JWT.
 */
async function openAccount({ backend: { accounts, sessions, database } }: TestServer) {
  const accountId = await accounts.create("+989120000000");
  return {
    accountId,
    openSession: () => sessions.open(accountId),
    openOther: async () => sessions.open(await accounts.create("+989120000001")),
    // Has no where clause, so it disables all accounts in the database, not just the one created
    // above.
    disable: () => database.updateTable("accounts").set({ isDisabled: 1 }).execute(),
  };
}

describe.each(databases)("on $database", ({ serverOptions }) => {
  test("a guest's token is valid under each address of the server, also after a restart", async () => {
    // Called once and passed to both servers, so that the second one starts with the data of the
    // first.
    const sharedDatabase = serverOptions();
    const { folder, origin, close } = await openTestServer({}, { host: undefined }, sharedDatabase);
    const localhost = origin.replace("127.0.0.1", "localhost");
    for (const opened of [origin, localhost]) {
      const { jwt } = await post(`${opened}/auth/guest/token`, { persistentId: guestId });
      expect(await checkAsPage(jwt, opened)).toMatchObject({ sub: guestId, auth_level: "guest" });
    }
    const { jwt } = await post(`${origin}/auth/guest/token`, { persistentId: guestId });
    await close();
    // The port has to stay the same because it is part of the origin, and so of the issuer in the
    // token minted before the restart.
    await restart(folder, { port: Number(new URL(origin).port) }, sharedDatabase);
    expect(await checkAsPage(jwt, origin)).toMatchObject({ sub: guestId });
  });

  test("no guest gets the id of an account", async () => {
    const service = await openTestServer({}, {}, serverOptions());
    const { accountId } = await openAccount(service);
    // The same UUID in capitals must be recognised as the account's id, too. A plain comparison of
    // strings would miss it.
    const persistentId = accountId.toUpperCase();
    const askForId = async () => {
      const { jwt } = await post(`${service.origin}/auth/guest/token`, { persistentId });
      return (await checkAsPage(jwt, service.origin)).sub;
    };
    const guest = await askForId();
    expect(guest).not.toBe(accountId);
    // After a reload, the guest has to find the same match.
    expect(await askForId()).toBe(guest);
  });

  test("a browser stays signed in by its cookie, the phone app by its token", async () => {
    const service = await openTestServer({}, { isBehindProxy: true }, serverOptions());
    const { accountId, openSession } = await openAccount(service);
    const refresh = `${service.origin}/auth/refresh`;

    // With isBehindProxy, this header makes the server take its origin for https, and only then
    // does the cookie get its Secure attribute.
    const https = { "x-forwarded-proto": "https" };
    // The other cookie in front checks that the token is found by its name and not by its
    // position.
    let cookie = `theme=dark; duskward_refresh_token=${await openSession()}`;
    // Each round sends the cookie from the round before, so the second and third succeed only if
    // the renewed token really works.
    for (let i = 0; i < 3; i++) {
      const reply = await post(refresh, undefined, { ...https, cookie });
      expect(reply).toMatchObject({ status: 200, refreshToken: undefined });
      expect(reply.cookie).toMatch(/; HttpOnly; SameSite=Strict; Secure$/);
      // Compares only the name and value, without the attributes. A refresh has to replace the
      // token, not just repeat it.
      expect(reply.cookie?.split(";")[0]).not.toBe(cookie);
      cookie = reply.cookie?.split(";")[0] ?? "";
    }

    const reply = await post(refresh, { refreshToken: await openSession() });
    // A token sent in the body is answered in the body. A cookie here would mean that the server
    // took the phone app for a browser.
    expect(reply.cookie).toBeUndefined();
    expect(await checkAsPage(reply.jwt, service.origin)).toMatchObject({
      sub: accountId,
      auth_level: "verified",
    });
    expect((await post(refresh, { refreshToken: reply.refreshToken })).status).toBe(200);
  });

  test("a refresh can be repeated after a lost answer, but a stolen token ends the session", async () => {
    const service = await openTestServer({}, {}, serverOptions());
    // Fakes only Date. The timers stay real, because the HTTP requests of this test still depend
    // on them.
    vi.useFakeTimers({ toFake: ["Date"] });
    const { openSession } = await openAccount(service);
    const refresh = (refreshToken: string) =>
      post(`${service.origin}/auth/refresh`, { refreshToken });
    const wait = (minutes: number) => vi.setSystemTime(Date.now() + minutes * 60_000);

    const first = await openSession();
    // Traced in minutes: at 0, first yields second, and first works once more. At 600, second
    // yields third, and first still works because its successor has only just been used. At 602,
    // third works, but first is refused, and this late use ends the whole session, so that third
    // is refused as well.
    const second = (await refresh(first)).refreshToken;
    expect((await refresh(first)).status).toBe(200);
    wait(600);
    const third = (await refresh(second)).refreshToken;
    // Another tab may still send the first token for a minute.
    expect((await refresh(first)).status).toBe(200);
    wait(2);
    expect((await refresh(third)).status).toBe(200);
    expect(await refresh(first)).toMatchObject({ status: 401, code: "session_ended" });
    expect(await refresh(third)).toMatchObject({ status: 401, code: "session_ended" });
  });

  test("signing out ends one session, revoking all", async () => {
    const { origin, ...rest } = await openTestServer({}, {}, serverOptions());
    const { openSession } = await openAccount({ origin, ...rest });
    const [first, second, third] = [await openSession(), await openSession(), await openSession()];
    // Asking is not free of effects: a refresh renews the session. The token second has thus been
    // used once when it is sent to the revoke route, and must still be accepted there.
    const isOpen = async (refreshToken: string) =>
      (await post(`${origin}/auth/refresh`, { refreshToken })).status === 200;

    // Logout gets its token by cookie and revoke gets it in the body, so both ways of sending it
    // are covered.
    const cookie = `duskward_refresh_token=${first}`;
    const reply = await post(`${origin}/auth/logout`, undefined, { cookie });
    expect(reply).toMatchObject({ status: 200, cookie: expect.stringContaining("Max-Age=0") });
    expect([await isOpen(first), await isOpen(second)]).toEqual([false, true]);
    await post(`${origin}/auth/revoke`, { refreshToken: second });
    // The token third was never sent before. It is refused because revoking one session ends the
    // account's others, too.
    expect([await isOpen(second), await isOpen(third)]).toEqual([false, false]);
  });

  test("an account can be used until it is closed", async () => {
    const service = await openTestServer({}, {}, serverOptions());
    const { openSession, disable } = await openAccount(service);
    const { origin } = service;
    const signIn = (refreshToken: string) => post(`${origin}/auth/refresh`, { refreshToken });
    const { jwt } = await signIn(await openSession());
    const guest = await post(`${origin}/auth/guest/token`, { persistentId: guestId });
    const ask = (authorization: string, opened = origin) =>
      fetch(`${opened}/users/@me`, { headers: { authorization } });

    const record = UserMeResponseSchema.parse(await (await ask(`Bearer ${jwt}`)).json());
    expect(record.user.phone).toBe("+989120000000");
    expect(record.player.publicId).toMatch(/^\w{8}$/);

    // Replaces the last eight characters, which belong to the signature. Header and claims stay
    // intact, so only the check of the signature can refuse this token.
    const forged = `${jwt.slice(0, -8)}AAAAAAAA`;
    for (const authorization of ["", "Bearer", `Bearer ${forged}`]) {
      expect((await ask(authorization)).status).toBe(401);
    }
    // The guest's token is valid, so the answer is 403 and not 401: the server knows the sender,
    // but the route needs an account.
    expect((await ask(`Bearer ${guest.jwt}`)).status).toBe(403);

    await disable();
    const closed = { status: 403, code: "account_disabled" };
    // This JWT was minted before the account was disabled and has not expired. It is refused
    // because the account is looked up on each request.
    expect((await ask(`Bearer ${jwt}`)).status).toBe(403);
    // The backend still opens a session for a disabled account. The refusal comes from the refresh
    // route.
    expect(await signIn(await openSession())).toMatchObject(closed);
  });

  test("no two accounts have names that look the same", async () => {
    const { origin, ...rest } = await openTestServer({}, {}, serverOptions());
    const { openSession, openOther } = await openAccount({ origin, ...rest });
    const tokens = await Promise.all(
      [openSession(), openOther()].map(async (refreshToken) =>
        post(`${origin}/auth/refresh`, { refreshToken: await refreshToken }),
      ),
    );
    // Returns the new name, or the status and code as one string, so that success and refusal can
    // be compared alike. The player is an index into tokens.
    const rename = async (player: number, displayName: string) => {
      const response = await fetch(`${origin}/users/@me/display-name`, {
        method: "PUT",
        headers: { authorization: `Bearer ${tokens[player].jwt}` },
        body: JSON.stringify({ displayName }),
      });
      const { player: record, error } = await response.json();
      return record?.displayName ?? `${response.status} ${error.code}`;
    };
    expect(await rename(0, " Red Fox ")).toBe("Red Fox");
    // Changing only the case is allowed, since the name that looks the same is the player's own.
    expect(await rename(0, "red fox")).toBe("red fox");
    // The copies differ from "red fox" by capitals, by characters that show nothing, and by blanks
    // other than the usual space. All must count as the same name.
    for (const copy of ["RED\u200b FOX", "Red\ufe0f F\u034fox", "\u3164red\u2800fox"]) {
      expect(await rename(1, copy), copy).toBe("409 display_name_taken");
    }
    const persian = "\u06a9\u06cc\u0627 \u06f4\u06f2";
    expect(await rename(0, persian)).toBe(persian);
    // The first copy has the Arabic forms of kaf, yeh and the digits, and a stroke that only
    // lengthens the word. The second has another form of yeh and no space.
    const arabic = ["\u0643\u064a\u0640\u0627 \u0664\u0662", "\u06a9\u0649\u0627\u06f4\u06f2"];
    for (const copy of arabic) expect(await rename(1, copy)).toBe("409 display_name_taken");
    // The second name has an Arabic letter, the third a stroke between its letters.
    for (const name of ["gen0cide", "\u0643\u0633\u0643\u0634", "\u062c\u0646\u0640\u062f\u0647"]) {
      expect(await rename(1, name)).toBe("400 profane_display_name");
    }
    // In turn: a name that is too short, one that shows nothing, one with a sign that reverses the
    // text after it, and one that ends in half of a surrogate pair.
    for (const name of ["ab", "\u3164\u2800\u200c", "xof \u202eder", "fox\ud83d"]) {
      expect(await rename(1, name)).toBe("400 invalid_display_name");
    }
    expect(await rename(0, "Blue Fox")).toBe("Blue Fox");
    // Player 0 gave this name up by renaming, so it is free again for player 1.
    expect(await rename(1, "Red Fox")).toBe("Red Fox");
  });
});

test("an invalid request is refused with the reason", async () => {
  const { origin } = await openTestServer();
  // A missing body passes the schema of the refresh route and reaches the handler, hence 401. The
  // number 7 already fails in the schema, hence 400.
  const cases: [path: string, body: object | string | undefined, status: number, code: string][] = [
    ["/auth/refresh", undefined, 401, "no_refresh_token"],
    ["/auth/refresh", { refreshToken: "a.b" }, 401, "session_ended"],
    ["/auth/refresh", { refreshToken: 7 }, 400, "invalid_input"],
    ["/auth/guest/token", undefined, 400, "invalid_input"],
    ["/auth/guest/token", "{", 400, "invalid_json"],
    ["/auth/guest/token", { persistentId: "me" }, 400, "invalid_input"],
    [
      "/auth/guest/token",
      { persistentId: guestId, more: "x".repeat(70_000) },
      413,
      "body_too_large",
    ],
    ["/auth/nothing", {}, 404, "not_found"],
    [`/w0/api/create_game/${"a".repeat(300)}`, {}, 414, "path_too_long"],
  ];
  for (const [path, body, status, code] of cases) {
    // The path is passed as the message, so a failure tells which case broke.
    expect(await post(origin + path, body), path).toMatchObject({ status, code });
  }
});

test("a session that has reached its limit blocks no other on its IP address", async () => {
  // Otherwise, a new minute could begin meanwhile.
  vi.useFakeTimers({ toFake: ["performance"] });
  onTestFinished(() => void vi.useRealTimers());
  const service = await openTestServer();
  const { openSession } = await openAccount(service);
  const [refreshToken, other] = [await openSession(), await openSession()];
  const refresh = async (body?: object) =>
    (await post(`${service.origin}/auth/refresh`, body)).status;
  // The limit is 60 a minute: sixty requests pass and the next one gets 429. The same token can be
  // repeated because its successor is never used.
  for (let i = 0; i < 60; i++) expect(await refresh({ refreshToken })).toBe(200);
  expect(await refresh({ refreshToken })).toBe(429);
  expect(await refresh({ refreshToken: other })).toBe(200);
  // One more than the limit. Requests without a token must keep getting 401, not 429, so they do
  // not count as one session.
  for (let i = 0; i < 61; i++) expect(await refresh()).toBe(401);
});

test("a slow text message service delays no other player on the same IP address", async () => {
  // Accepts connections but never answers, like a text message service that hangs. Port 0 lets the
  // system choose a free port.
  const service = createServer().listen(0);
  onTestFinished(() => void service.close());
  const { port } = service.address() as AddressInfo;
  const { origin } = await openTestServer({}, { textMessageUrl: `http://127.0.0.1:${port}` });
  const waiting: Socket[] = [];
  service.on("connection", (socket) => waiting.push(socket));
  // Forty different phones, so that no limit per phone interferes. The numbers run from 10 to 49,
  // which gives the nine digits required after +989.
  const codes = Array.from({ length: 40 }, (_, i) =>
    fetch(`${origin}/auth/otp/request`, {
      method: "POST",
      body: JSON.stringify({ phone: `+9891200000${10 + i}` }),
    }),
  );
  // Thirty open connections prove that as many requests are waiting for the service at once.
  await vi.waitFor(() => expect(waiting.length).toBeGreaterThanOrEqual(30), 10_000);
  // None of the code requests can finish while the service is silent, so the page's request must
  // win the race. If the waiting requests held up their IP address, it would not.
  const first = await Promise.race([fetch(`${origin}/api/env`), ...codes]);
  expect(first.url).toContain("/api/env");
  // Breaks the connections, so that the waiting requests fail and get their answers. Otherwise,
  // the next line would wait for them.
  for (const socket of waiting) socket.destroy();
  await Promise.all(codes);
});

test("an interrupted upload is not logged", async () => {
  const lines: string[] = [];
  const writeLog = (line: string) => void lines.push(line);
  const { port, origin } = await openTestServer({}, {}, { writeLog });
  const socket = connect(port, "127.0.0.1");
  // Announces 99 bytes but sends one, so the server is still waiting for the rest when the socket
  // is destroyed.
  socket.write("POST /auth/refresh HTTP/1.1\r\nHost: a\r\nContent-Length: 99\r\n\r\n{");
  await setTimeout(100);
  socket.destroy();
  await setTimeout(100);
  // Shows that the server survived, since an empty log alone would not prove it.
  expect((await fetch(`${origin}/health`)).status).toBe(200);
  expect(lines).toEqual([]);
});
