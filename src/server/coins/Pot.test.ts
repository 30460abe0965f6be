import { describe, expect, test } from "vitest";
import { databases } from "../testing/databases";
import { openTestServer } from "../testing/openTestServer";
import { Pot } from "./Pot";

const [fox, owl] = ["fox", "owl"];

describe.each(databases)("on $database", ({ serverOptions }) => {
  test("a payment, refund or prize that is repeated moves coins only once", async () => {
    const { backend } = await openTestServer({}, {}, serverOptions());
    const { database, ledger } = backend;
    const balance = async (playerId: string) => (await ledger.wallet(playerId)).balance;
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
    expect(await twice(() => fee(fox))).toEqual([true, true]);
    expect(await balance(fox)).toBe(40);
    expect(await fee(owl, 101)).toBe(false);
    expect(await balance(owl)).toBe(100);
    // The same coins cannot be in two matches.
    const stake = { playerId: fox, purpose: "entry fee", coins: 60 } as const;
    expect(await new Pot(database, "match002").pay(stake)).toBe(false);

    // A player who leaves before the start leaves no rows either.
    await twice(() => pot.giveBack(({ playerId }) => playerId === fox));
    expect(await balance(fox)).toBe(100);
    expect(await rows()).toEqual([]);
    await Promise.all([fee(fox), fee(owl)]);
    await twice(() => pot.settle(() => [{ playerId: owl, amount: 120, purpose: "prize" }]));
    await pot.dissolve("late");
    await expect(fee(fox, 1)).rejects.toThrow();
    expect([await balance(fox), await balance(owl)]).toEqual([40, 160]);

    expect(await twice(() => ledger.claimDaily(fox, "2027-01-31"))).toContain(undefined);
    expect(await balance(fox)).toBe(60);
    expect(await ledger.claimDaily(fox, "2027-02-01")).toMatchObject({ balance: 80 });
    const entries = await database
      .selectFrom("coinEntries")
      .select(["playerId", "amount", "purpose"])
      .execute();
    expect(entries.filter(({ purpose }) => purpose === "daily")).toHaveLength(1);
    const sumOf = (id: string) =>
      entries.reduce((sum, { playerId, amount }) => sum + (playerId === id ? amount : 0), 0);
    expect([sumOf(fox), sumOf(owl)]).toEqual([80, 160]);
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
