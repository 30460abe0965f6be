/*
 * Plays whole matches against a real database and compares wallets and entries with sums worked
 * out by hand. The first test covers payments, refunds, prizes and daily coins that are repeated
 * at the same time. The others cover guests: whether a stake is still open, how coins move when a
 * guest signs in, and which wallets must outlive a refund. Most amounts build on the 100 coins
 * that a new wallet starts with.
 */
import { describe, expect, test } from "vitest";
import { walletInfo } from "../services/shop/walletInfo";
import { databases } from "../testing/databases";
import { openTestServer } from "../testing/openTestServer";
import { Pot } from "./Pot";

const [fox, owl] = ["fox", "owl"];

describe.each(databases)("on $database", ({ serverOptions }) => {
  test("a payment, refund or prize that is repeated moves coins only once", async () => {
    const { backend } = await openTestServer({}, {}, serverOptions());
    const { database, ledger } = backend;
    const balance = async (playerId: string) => (await ledger.wallet(playerId)).balance;
    // Starts both calls before either has finished, so that they compete for the same locks. Calls
    // one after the other would not test that.
    const twice = <T>(act: () => Promise<T>) => Promise.all([act(), act()]);
    const pot = new Pot(database, "match001");
    const fee = (playerId: string, coins = 60) =>
      pot.pay({ playerId, purpose: "entry fee", coins });

    const rows = async () => [
      ...(await database.selectFrom("wallets").selectAll().execute()),
      ...(await database.selectFrom("coinEntries").selectAll().execute()),
    ];

    // Reading a wallet creates no rows.
    expect(await balance(fox)).toBe(100);
    expect(await rows()).toEqual([]);
    // The second call finds the stake of the first and books nothing, but still returns true,
    // because the fee is paid.
    expect(await twice(() => fee(fox))).toEqual([true, true]);
    expect(await balance(fox)).toBe(40);
    // A new wallet has 100 coins, one too few. The failed payment rolls back its transaction,
    // including the wallet it opened.
    expect(await fee(owl, 101)).toBe(false);
    expect(await balance(owl)).toBe(100);
    // The same coins cannot be in two matches.
    const stake = { playerId: fox, purpose: "entry fee", coins: 60 } as const;
    // Only 40 of fox's coins are left after the first fee, so another 60 cannot be paid.
    expect(await new Pot(database, "match002").pay(stake)).toBe(false);

    // A player who leaves before the start leaves no rows either.
    await twice(() => pot.giveBack(({ playerId }) => playerId === fox));
    expect(await balance(fox)).toBe(100);
    expect(await rows()).toEqual([]);
    await Promise.all([fee(fox), fee(owl)]);
    await twice(() => pot.settle(() => [{ playerId: owl, amount: 120, purpose: "prize" }]));
    // The pot is already closed, so this must not refund the fees on top of the prize.
    await pot.dissolve("late");
    // A closed pot throws, since false is kept for a player with too few coins.
    await expect(fee(fox, 1)).rejects.toThrow();
    // Fox has 100 - 60 = 40, and owl has 100 - 60 + 120 = 160, so the prize was paid once.
    expect([await balance(fox), await balance(owl)]).toEqual([40, 160]);

    // The wallet's lock lets one claim go first. The other then finds the day already set and gets
    // undefined.
    expect(await twice(() => ledger.claimDaily(fox, "2027-01-31"))).toContain(undefined);
    expect(await balance(fox)).toBe(60);
    expect(await ledger.claimDaily(fox, "2027-02-01")).toMatchObject({ balance: 80 });
    const entries = await database
      .selectFrom("coinEntries")
      .select(["playerId", "amount", "purpose"])
      .execute();
    // Both days share one row, whose amount has grown to 40.
    expect(entries.filter(({ purpose }) => purpose === "daily")).toHaveLength(1);
    const sumOf = (id: string) =>
      entries.reduce((sum, { playerId, amount }) => sum + (playerId === id ? amount : 0), 0);
    // The entries must add up to the balances. For fox that is 100 - 60 + 40 = 80.
    expect([sumOf(fox), sumOf(owl)]).toEqual([80, 160]);
  });

  test("a guest's wallet tells whether a match may still return coins", async () => {
    const { backend } = await openTestServer({}, {}, serverOptions());
    const [first, second] = ["match001", "match002"].map((id) => new Pot(backend.database, id));
    const hasStake = async () => (await walletInfo(fox, backend)).hasStake;
    const fee = { playerId: fox, purpose: "entry fee", coins: 10 } as const;
    for (const pot of [first, second]) await pot.pay(fee);
    await second.settle(() => []);
    // The second match has kept its fee for good, but the 10 coins in the first can still come
    // back.
    expect(await hasStake()).toBe(true);
    await first.giveBack(() => true);
    expect(await hasStake()).toBe(false);
  });

  test.each([
    { account: "a new account", hasWallet: false },
    { account: "an account with coins of its own", hasWallet: true },
  ])("a guest who has signed in to $account pays with its coins", async ({ hasWallet }) => {
    const { backend } = await openTestServer({}, {}, serverOptions());
    const { accounts, database, formerGuests, ledger } = backend;
    const accountId = await accounts.create("+989120000000");
    // Gives the account its own wallet before the guest signs in, which is what separates the two
    // cases.
    if (hasWallet) await formerGuests.collect(accountId);
    const balance = async () => {
      await formerGuests.collect(accountId);
      return (await ledger.wallet(accountId)).balance;
    };
    const [first, second] = [new Pot(database, "match001"), new Pot(database, "match002")];
    const takeOver = (coins: number) => first.pay({ playerId: fox, purpose: "takeover", coins });
    for (const pot of [first, second]) {
      await pot.pay({ playerId: fox, purpose: "entry fee", coins: 10 });
    }
    await formerGuests.merge(fox, accountId);

    // After two fees of 10 the guest has 80 coins left. A new account takes these over, while one
    // with its own 100 coins gets none of the guest's free ones.
    const coins = hasWallet ? 100 : 80;
    expect(await takeOver(coins + 1)).toBe(false);
    // A refund deletes the entries of the takeover, so the next round must be able to pay it
    // again.
    for (let i = 0; i < 3; i++) {
      expect(await Promise.all([takeOver(coins), takeOver(coins)])).toEqual([true, true]);
      expect(await balance()).toBe(0);
      // Returns only the takeover. The entry fee of 10 stays in the pot until the match is
      // dissolved.
      await first.giveBack(({ purpose }) => purpose === "takeover");
      // All of these coins come back, although the account must not get the guest's free coins.
      expect(await balance()).toBe(coins);
    }
    await Promise.all([first.dissolve("not_started"), second.dissolve("not_started")]);
    // Both cases end at 100: a new account gets 80 + 20 from the fees, and the other keeps just
    // its own coins.
    expect(await balance()).toBe(100);
    const loans = database.selectFrom("coinEntries").where("purpose", "=", "loan");
    // One row for each match remains, and refunds have brought both back to zero.
    expect(await loans.select("amount").execute()).toEqual([{ amount: 0 }, { amount: 0 }]);
  });

  test("an account receives all that a guest has won after losing the free coins", async () => {
    const { backend } = await openTestServer({}, {}, serverOptions());
    const { accounts, database, formerGuests, ledger } = backend;
    const accountId = await accounts.create("+989120000000");
    await formerGuests.collect(accountId);
    const play = async (gameId: string, fee: number, prize: number) => {
      const pot = new Pot(database, gameId);
      await pot.pay({ playerId: fox, purpose: "entry fee", coins: fee });
      await pot.settle(() => [{ playerId: fox, amount: prize, purpose: "prize" }]);
    };
    await play("match001", 100, 0);
    await ledger.claimDaily(fox, "2027-01-31");
    await play("match002", 10, 70);
    // Of the guest's 80 coins, 20 are free coins.
    await formerGuests.merge(fox, accountId);
    // The account's own 100 coins and the 60 that the guest has won. The 20 from the daily claim
    // stay behind.
    expect((await ledger.wallet(accountId)).balance).toBe(160);
  });

  test("a wallet stays if a new one would bring free coins again", async () => {
    const { backend } = await openTestServer({}, {}, serverOptions());
    const { accounts, database, formerGuests, ledger } = backend;
    const accountId = await accounts.create("+989120000000");
    await formerGuests.merge(fox, accountId);
    await ledger.claimDaily(owl, "2027-01-31");
    const pot = new Pot(database, "match001");
    await pot.pay({ playerId: accountId, purpose: "entry fee", coins: 60 });
    await pot.pay({ playerId: owl, purpose: "entry fee", coins: 60 });
    await pot.dissolve("not_started");
    const wallets = await database.selectFrom("wallets").select(["playerId", "balance"]).execute();
    // Owl's daily claim, 100 + 20 - 60 + 60 = 120, keeps that wallet from being deleted as one
    // with only starter coins. The other two belong to an account and a former guest.
    expect(wallets).toHaveLength(3);
    expect(wallets).toEqual(
      expect.arrayContaining([
        { playerId: accountId, balance: 100 },
        { playerId: fox, balance: 0 },
        { playerId: owl, balance: 120 },
      ]),
    );
  });
});
