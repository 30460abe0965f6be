/*
 * Checks sign-in by phone code from the request to the wallet, mostly over HTTP against a test
 * server. The tests in the `describe.each` block run once per database, each with a server of its
 * own; the last one needs no particular database. Three themes recur: how many codes and guesses
 * are allowed and to whom, how a guest's coins reach the account, and what a refused or failed
 * request must leave unchanged. The expected balances build on 100 starter coins and 20 for a
 * daily claim.
 */
import { afterEach, describe, expect, test, vi } from "vitest";
import { UserMeResponseSchema } from "../../protocol/services/account";
import { book } from "../coins/Ledger";
import { databases } from "../testing/databases";
import { openPhoneServer, TestPlayer } from "../testing/TestPlayer";

// Runs after failed tests too, so that a faked `Date` does not leak into the next test.
afterEach(() => void vi.useRealTimers());

const phone = "+989121234567";

describe.each(databases)("on $database", ({ serverOptions }) => {
  test("a code creates the phone's account, and later signs in to the same one", async () => {
    const server = await openPhoneServer({}, {}, serverOptions());
    const player = new TestPlayer(server, phone);
    const first = await player.signIn();
    expect(first).toMatchObject({ status: 200, body: { isNewUser: true } });
    // A browser gets its refresh token only as a cookie that scripts cannot read. The phone app,
    // which names itself in a header further down, gets it in the body.
    expect(first.body.refreshToken).toBeUndefined();
    expect(first.cookie).toContain("HttpOnly; SameSite=Strict");
    const record = UserMeResponseSchema.parse((await player.ask("/users/@me")).body);
    expect(record).toMatchObject({ user: { phone }, player: { wallet: { balance: 100 } } });

    // Without this, the next request could come too soon after the one of `signIn` and be answered
    // with `otpAlreadySent`, as the repeated request below is.
    await server.backend.codes.withdraw(phone);
    const request = await player.post("/auth/otp/request", { phone });
    expect(request.body).toEqual({ accountExists: true });
    const code = server.lastCode();
    const again = await player.post("/auth/otp/request", { phone });
    expect(again.body).toMatchObject({ otpAlreadySent: true });
    expect(again.body.retryAfterSec).toBeGreaterThan(50);
    // Of several requests with the same code, only one succeeds.
    const verify = () =>
      player.post("/auth/otp/verify", { phone, code }, { "x-quellmark-client": "phone-app" });
    const replies = await Promise.all([verify(), verify(), verify()]);
    // The replies arrive in any order. Sorting by status puts the success before the errors.
    const [winner, ...others] = replies.sort((a, b) => a.status - b.status);
    expect(winner.body).toMatchObject({ isNewUser: false, refreshToken: expect.any(String) });
    expect(others.map(({ body }) => body.error.code)).toEqual(["no_active_code", "no_active_code"]);
  });

  test("wrong codes are limited, and a code expires", async () => {
    const server = await openPhoneServer({}, {}, serverOptions());
    const player = new TestPlayer(server, phone);
    const verify = async (code: string) =>
      (await player.post("/auth/otp/verify", { phone, code })).body.error?.code;
    // Never the code that was sent: if that happens to be 000000, the guess is 000001.
    const wrong = () => (server.lastCode() === "000000" ? "000001" : "000000");

    expect(await verify("123456")).toBe("no_active_code");
    await player.post("/auth/otp/request", { phone });
    // The guesses run at the same time, so a limit that was read first and counted later would let
    // more than 10 of the 12 through.
    const guesses = await Promise.all(Array.from({ length: 12 }, () => verify(wrong())));
    expect(guesses.filter((answer) => answer === "invalid_code")).toHaveLength(10);
    // Once the guesses are used up, even the right code is refused.
    expect(await verify(server.lastCode())).toBe("rate_limited");

    // Only `Date` is faked. Real timers keep running, so requests to the server still finish.
    vi.useFakeTimers({ toFake: ["Date"] });
    vi.setSystemTime(Date.now() + 6 * 60_000);
    expect(await verify(server.lastCode())).toBe("code_expired");

    expect(
      (await player.post("/auth/otp/request", { phone: "+98212345678" })).body.error.code,
    ).toBe("invalid_phone");
    // Whoever reads the table must not find a usable code there, so the code may not be stored as
    // plain text.
    const stored = await server.backend.database.selectFrom("signInCodes").selectAll().execute();
    expect(JSON.stringify(stored)).not.toContain(server.lastCode());
  });

  test("neither strangers nor an outage keep a phone's owner out", async () => {
    const server = await openPhoneServer({}, { isBehindProxy: true }, serverOptions());
    const player = new TestPlayer(server, phone);
    vi.useFakeTimers({ toFake: ["Date"] });
    /** True when a new code was sent. */
    const ask = async (ipAddress: string, minutes = 2) => {
      // The faked clock stands still between calls. Each request first moves it, by two minutes
      // unless told otherwise.
      vi.setSystemTime(Date.now() + minutes * 60_000);
      const headers = { "x-forwarded-for": ipAddress };
      const { status, body } = await player.post("/auth/otp/request", { phone }, headers);
      // A request that sends nothing is answered with 200 as well, so only `otpAlreadySent` tells
      // the two apart.
      expect(status).toBe(200);
      return !body.otpAlreadySent;
    };
    const verify = async (ipAddress: string, code = "000000") =>
      (await player.post("/auth/otp/verify", { phone, code }, { "x-forwarded-for": ipAddress }))
        .status;

    for (let i = 0; i < 10; i++) {
      expect(await ask("owner")).toBe(true);
      await server.backend.codes.withdraw(phone);
    }
    // The stranger asks every two minutes until a request sends no new code.
    while (await ask("stranger"));
    // The last code works until a new one can be sent.
    expect(await ask("owner", 55)).toBe(false);
    // The stranger guesses until refused. The owner's right code must still work, as it comes from
    // another address.
    while ((await verify("stranger")) !== 429);
    expect(await verify("owner", server.lastCode())).toBe(200);
    let messages = 6;
    // 46 requests at intervals of 30 minutes span 23 hours. Each has a new address, so only a
    // limit for the phone itself can keep the sum at 30 or less.
    for (let i = 0; i < 46; i++) if (await ask(`address ${i}`, 30)) messages++;
    expect(messages).toBeLessThanOrEqual(30);

    // Guesses are limited even for an attacker with many IP addresses.
    while (!(await ask("owner", 30)));
    // With ten guesses for each address, 15 addresses would reach 150. The sum stops at 90, so
    // there is also a limit across addresses.
    let guesses = 0;
    for (let i = 0; i < 15; i++) while ((await verify(`address ${i}`)) !== 429) guesses++;
    expect(guesses).toBe(90);
  });

  test("a device whose session has ended has ten tries that strangers cannot use up", async () => {
    const server = await openPhoneServer({}, { isBehindProxy: true }, serverOptions());
    const { accounts, codes, formerGuests } = server.backend;
    const owner = new TestPlayer(server, phone);
    await owner.signIn();
    const { id } = (await accounts.findBy("phone", phone))!;
    // Brings the device into the state after a session has ended: it holds a guest token, and a
    // new code has been requested.
    const endSession = async () => {
      owner.persistentId = id;
      await owner.playAsGuest();
      owner.persistentId = await formerGuests.standInOf(id);
      await codes.withdraw(phone);
      await owner.post("/auth/otp/request", { phone });
    };
    const stranger = await new TestPlayer(server, phone).playAsGuest();
    const verify = async (player: TestPlayer, ipAddress: string, code = "000000") =>
      (await player.sendCode(code, {}, { "x-forwarded-for": ipAddress })).status;

    await endSession();
    // Uses up the guesses of ten addresses, among them the one that the owner shares.
    for (let i = 0; i < 10; i++) while ((await verify(stranger, `town ${i}`)) !== 429);
    // 400 means that the code was compared and found wrong, while 429 would mean that it was not
    // even tried. Nine wrong codes leave one try for the right one.
    for (let i = 0; i < 9; i++) expect(await verify(owner, "town 0")).toBe(400);
    expect(await verify(owner, "town 0", server.lastCode())).toBe(200);
    await endSession();
    // A new code brings no new tries. The nine wrong codes from before and this one make ten; the
    // right one in between does not count.
    expect(await verify(owner, "town 0")).toBe(400);
    expect(await verify(owner, "town 0")).toBe(429);
  });

  test("the limit of codes for an IP address does not affect phones with an account", async () => {
    const { backend } = await openPhoneServer({}, {}, serverOptions());
    const phones = Array.from({ length: 200 }, (_, i) => `+989120000${100 + i}`);
    // Takes the last phone of the list, the same one for which the loop below has just created an
    // account with `phones.at(-1)`. The test uses 124 of the 200 phones, so the list never runs
    // empty.
    const ask = (hasAccount = false, ipAddress = "school") =>
      backend.codes.create(phones.pop() ?? "", ipAddress, hasAccount);
    // One more than the limit of 60. If these phones counted, the last of them would be refused,
    // and the 60 strangers that follow would find no room.
    for (let i = 0; i < 61; i++) {
      await backend.accounts.create(phones.at(-1) ?? "");
      expect(await ask()).toHaveProperty("code");
    }
    for (let i = 0; i < 60; i++) expect(await ask()).toHaveProperty("code");
    expect(await ask()).toBe("rate_limited");
    // The address has reached its limit, but a phone with an account still gets a code. So does a
    // stranger at another address.
    expect(await ask(true)).toHaveProperty("code");
    expect(await ask(false, "elsewhere")).toHaveProperty("code");
  });

  test("a phone gets a limited number of codes, even if each is used at once", async () => {
    const { codes } = (await openPhoneServer({}, {}, serverOptions())).backend;
    let sent = 0;
    for (let i = 0; i < 60; i++) {
      const answer = await codes.create(phone, "home", true);
      // A refusal is either a string or an object without a code. Neither counts as sent.
      if (typeof answer === "string" || !("code" in answer)) continue;
      // Using the code at once means that no open code holds back the next request, so only the
      // limit of the phone can stop the loop at 50.
      expect(await codes.use(phone, answer.code, "home", async () => "right")).toBe("right");
      sent++;
    }
    expect(sent).toBe(50);
  });

  test("one person with many IPv6 addresses gets few codes for made-up phones", async () => {
    const { backend } = await openPhoneServer({}, {}, serverOptions());
    let sent = 0;
    for (let i = 0; i < 300; i++) {
      // Gives 30 networks that differ only in the fourth group: `i` = 1 ends in 100, `i` = 29 in
      // 1d00. Each asks just 10 times, well below the 60 of a single address.
      const ipAddress = `2001:db8:1:${((i % 30) << 8).toString(16)}`;
      const answer = await backend.codes.create(`+989120000${100 + i}`, ipAddress, false);
      if (answer !== "rate_limited") sent++;
    }
    // The networks share a larger limit of 240, which is four times that of one address. The
    // request below differs in the third group and is not affected.
    expect(sent).toBe(240);
    const answer = await backend.codes.create("+989129999999", "2001:db8:2:100", false);
    expect(answer).toHaveProperty("code");
  });

  test("signing in keeps a guest's coins, but creates none when it is repeated", async () => {
    const server = await openPhoneServer({}, {}, serverOptions());
    const win = (playerId: string, amount: number) =>
      server.backend.database
        .transaction()
        .execute((transaction) => book(transaction, { playerId, amount, purpose: "prize" }));

    const player = await new TestPlayer(server, phone).playAsGuest();
    await player.post("/wallet/daily-claim");
    await win(player.persistentId, 30);
    // Kept because signing in replaces the player's token. The end of the test tries the old one
    // again.
    const guestToken = player.token;
    expect((await player.signIn()).body.walletMerge).toEqual({ ok: true });
    // 100 at the start, 20 from the daily claim and the prize of 30. The account does not get
    // another 100 of its own.
    expect(await player.balance()).toBe(150);
    // The guest's claim counts for the account too, so there is no second one on the same day.
    expect((await player.post("/wallet/daily-claim")).status).toBe(409);
    // The prize of a match that the guest had joined before.
    await win(player.persistentId, 7);
    expect(await player.balance()).toBe(157);

    // The same browser after signing out, and a new browser.
    for (const persistentId of [player.persistentId, crypto.randomUUID()]) {
      const guest = new TestPlayer(server, phone);
      guest.persistentId = persistentId;
      await guest.playAsGuest();
      // The server may issue the token for another id than the one asked for, so the id is read
      // from the token: 16 bytes in base64url, turned back into a UUID.
      const { sub } = JSON.parse(String(Buffer.from(guest.token.split(".")[1], "base64url")));
      guest.persistentId = Buffer.from(sub, "base64url")
        .toString("hex")
        .replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, "$1-$2-$3-$4-$5");
      await guest.post("/wallet/daily-claim");
      expect(await guest.balance()).toBe(120);
      // Lowers the guest from 120 to 20 before the merge. The 100 that come back afterwards only
      // make up for this loss, so the account stays at 157.
      await win(guest.persistentId, -100);
      await guest.signIn();
      // A refunded entry fee isn't a gain.
      await win(guest.persistentId, 100);
      expect(await guest.balance()).toBe(157);
    }
    const old = { authorization: `Bearer ${guestToken}` };
    // After the merge, the guest's old token can neither claim coins again nor show any that have
    // already moved.
    expect((await player.post("/wallet/daily-claim", undefined, old)).status).toBe(403);
    expect((await player.ask("/wallet/me", "GET", undefined, old)).body.balance).toBe(0);
  });

  test("after a failure of the database, a guest signs in with the same code and all coins", async () => {
    const server = await openPhoneServer({}, {}, serverOptions());
    const { schema } = server.backend.database;
    const guest = await new TestPlayer(server, phone).playAsGuest();
    await guest.post("/wallet/daily-claim");
    await guest.post("/auth/otp/request", { phone });
    // With the table gone, the sign-in fails midway. It must leave neither a used code nor a new
    // account behind, which is why `isNewUser` is still true at the second try.
    await schema.alterTable("formerGuests").renameTo("damaged").execute();
    expect((await guest.sendCode(server.lastCode())).status).toBe(500);
    await schema.alterTable("damaged").renameTo("formerGuests").execute();
    // Coins that cannot be collected now are collected with the next look at the wallet.
    vi.spyOn(server.backend.formerGuests, "collect").mockRejectedValueOnce(new Error("No answer"));
    const { body } = await guest.sendCode(server.lastCode());
    expect(body).toMatchObject({ isNewUser: true, walletMerge: { ok: true } });
    guest.token = body.jwt;
    expect(await guest.balance()).toBe(120);
  });

  test("an account keeps its starter coins when a guest without coins is merged", async () => {
    const server = await openPhoneServer({}, {}, serverOptions());
    const player = new TestPlayer(server, phone);
    await player.signIn();
    expect(await player.balance()).toBe(100);
    const guest = await new TestPlayer(server, phone).playAsGuest();
    // Takes all 100 starter coins from the guest. The merge must not pass this loss on to the
    // account.
    const loss = { playerId: guest.persistentId, amount: -100, purpose: "entry fee" } as const;
    await server.backend.database.transaction().execute((transaction) => book(transaction, loss));
    await guest.signIn();
    expect(await player.balance()).toBe(100);
  });

  test("coins that an account's owner wins while signed out reach the account", async () => {
    const server = await openPhoneServer({}, {}, serverOptions());
    const player = new TestPlayer(server, phone);
    await player.signIn();
    const { id } = (await server.backend.accounts.findBy("phone", phone))!;
    const standIn = new TestPlayer(server, phone);
    standIn.persistentId = id;
    await standIn.playAsGuest();
    await standIn.post("/wallet/daily-claim");
    expect([await player.balance(), await standIn.balance()]).toEqual([100, 120]);

    const playerId = await server.backend.formerGuests.standInOf(id);
    await server.backend.database
      .transaction()
      .execute((transaction) => book(transaction, { playerId, amount: 30, purpose: "prize" }));
    expect([await player.balance(), await standIn.balance()]).toEqual([130, 0]);
    // The next guest session begins with 100 fresh coins, which do not reach the account either.
    await standIn.playAsGuest();
    expect([await standIn.balance(), await player.balance()]).toEqual([100, 130]);
  });

  test("a guest can only be merged with the guest's own token", async () => {
    const server = await openPhoneServer({}, {}, serverOptions());
    const victim = await new TestPlayer(server, phone).playAsGuest();
    const thief = await new TestPlayer(server, "+989120000000").playAsGuest();
    const guestPersistentId = victim.persistentId;
    // The thief has a valid guest token, but names the victim's id or something that is no id at
    // all.
    const cases: [more: object, code: string][] = [
      [{ guestPersistentId }, "guest_mismatch"],
      [{ guestPersistentId: "me" }, "invalid_guest_persistent_id"],
    ];
    for (const [more, code] of cases) expect((await thief.signIn(more)).body.error.code).toBe(code);
    // Names the victim without the thief's own guest token. The code is arbitrary, because the
    // token is checked before it.
    const verify = (headers: object) =>
      thief.post("/auth/otp/verify", { phone, code: "123456", guestPersistentId }, headers);
    expect((await verify({})).body.error.code).toBe("guest_token_required");
    const forged = await verify({ "x-guest-authorization": `Bearer ${victim.token}x` });
    expect(forged.body.error.code).toBe("invalid_guest_token");
    // The refused requests have not used up the code.
    expect((await thief.signIn()).status).toBe(200);
  });

  test("an invitation brings coins only once, for a new player", async () => {
    const server = await openPhoneServer({}, {}, serverOptions());
    const [host, friend] = [phone, "+989120000000"].map((one) => new TestPlayer(server, one));
    await host.signIn();
    const { body } = await host.ask("/referrals/me");
    expect(body).toMatchObject({ inviterReward: 100, inviteeReward: 50 });
    expect(body.link).toBe(`${server.origin}/?ref=${body.code}`);
    expect(body.code).toBe(body.code.toLowerCase());

    // Links carry the code in lower case, but it must also work when typed in capitals.
    const referralCode = body.code.toUpperCase();
    expect((await friend.signIn({ referralCode })).body.referral).toEqual({
      applied: true,
      inviterCredited: true,
      inviteeCredited: true,
    });
    // The friend is no longer new, so a second sign-in with the code pays nobody: the host stays
    // at 100 + 100, the friend at 100 + 50.
    expect((await friend.signIn({ referralCode })).body.referral).toBeUndefined();
    expect([await host.balance(), await friend.balance()]).toEqual([200, 150]);
  });
});

test("a public server without providers offers neither codes nor payments", async () => {
  // Outside of `dev` there is no console to fall back on, so without a text message service no
  // code can be sent.
  const { origin } = await openPhoneServer({}, { gameEnv: "prod" });
  const ask = (path: string, body?: object) =>
    fetch(origin + path, { method: body ? "POST" : "GET", body: JSON.stringify(body) });
  const refused = await ask("/auth/otp/request", { phone });
  expect(await refused.json()).toMatchObject({ error: { code: "provider_error" } });
  expect(await (await ask("/payments/cpsa/packs")).json()).toEqual({ enabled: false, packs: [] });
  expect(await (await ask("/payments/zarinpal/packs")).json()).toEqual({ packs: [] });
  expect((await ask("/payments/test-shop/coins_500")).status).toBe(404);
});
