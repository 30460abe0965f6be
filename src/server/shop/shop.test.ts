import { describe, expect, test } from "vitest";
import { book } from "../coins/Ledger";
import { databases } from "../testing/databases";
import { openPhoneServer, type Reply, TestPlayer } from "../testing/TestPlayer";

const pattern = "ABMIVVU";
const red = { name: "red", primaryColor: "#f00", secondaryColor: "#000" };
const product = { productId: "p", priceId: "price_1", price: "$2" };
const catalog = {
  colorPalettes: { red, old: { ...red, name: "old" } },
  patterns: {
    waves: {
      name: "waves",
      pattern,
      coinPrice: 60,
      requiresPalette: true,
      colorPalettes: [
        { name: "red", isArchived: false },
        { name: "old", isArchived: true },
      ],
    },
    rings: { name: "rings", pattern, product },
  },
};
const files = { "cosmetics/cosmetics.json": JSON.stringify(catalog) };

const waves = (colorPaletteName: string | null, idempotencyKey: string) => ({
  kind: "pattern",
  patternName: "waves",
  colorPaletteName,
  idempotencyKey,
});
const flag = (flagCode: string, idempotencyKey: string) => ({
  kind: "flag",
  flagCode,
  idempotencyKey,
});

describe.each(databases)("on $database", ({ serverOptions }) => {
  async function openShop() {
    const server = await openPhoneServer(files, {}, serverOptions());
    const player = new TestPlayer(server, "+989120000000");
    const buy = (purchase: object) => player.post("/wallet/purchase-cosmetic", purchase);
    const give = async (amount: number) => {
      const account = await server.backend.accounts.findBy("phone", "+989120000000");
      await server.backend.database
        .transaction()
        .execute((transaction) =>
          book(transaction, { playerId: account?.id ?? "", amount, purpose: "prize" }),
        );
    };
    return { server, player, buy, give };
  }

  test("each cosmetic is paid once, at the price of the catalogue", async () => {
    const { player, buy, give } = await openShop();
    expect(await buy(waves("red", "a"))).toMatchObject({
      status: 401,
      body: "territory_patterns.sign_in_first",
    });
    await player.signIn();
    const once = { status: 200, body: { flare: "pattern:waves:red", balance: 40 } };
    const twice = await Promise.all([buy(waves("red", "a")), buy(waves("red", "a"))]);
    expect(twice).toMatchObject([once, once]);
    expect(twice.map(({ body }) => body.alreadyOwned)).toEqual([false, false]);
    expect((await buy(waves("red", "b"))).body).toMatchObject({ alreadyOwned: true, balance: 40 });

    const notOnSale = ["old", "blue", null].map((palette) => waves(palette, "c"));
    const nothing = ["", "xx", "!custom", "nowhere", "__proto__"].map((code) => flag(code, "c"));
    for (const purchase of [...notOnSale, ...nothing, { kind: "hat" }]) {
      expect((await buy(purchase)).body).toBe("territory_patterns.purchase_unavailable");
    }
    expect(await buy(flag("ir", "d"))).toMatchObject({
      status: 402,
      body: "territory_patterns.not_enough_coins",
    });
    await give(150_000);
    const flags = await Promise.all([buy(flag("fj", "e")), buy(flag("FJ", "f"))]);
    expect(flags.map(({ body }) => [body.flare, body.alreadyOwned]).sort()).toEqual([
      ["flag:fj", false],
      ["flag:fj", true],
    ]);
    const { flares, wallet } = (await player.ask("/users/@me")).body.player;
    expect(flares.sort()).toEqual(["flag:fj", "pattern:waves:red"]);
    expect(wallet.balance).toBe(50_040);
  });

  test("a payment delivers its coins once, even if its buttons are pressed again", async () => {
    const { server, player } = await openShop();
    const create = (packId: string) => player.post("/payments/cpsa/coin-pack/create", { packId });
    expect((await create("coins_500")).status).toBe(401);
    await player.signIn();
    expect((await create("coins_1")).body.error.code).toBe("unknown_product");
    const pay = async (reply: Reply, answer: string) => {
      const page = (reply.body.payUrl ?? reply.body.url).slice(server.origin.length);
      expect((await player.ask(page)).body).toContain("<button>Pay</button>");
      return (await player.post(`${page}/${answer}`)).body;
    };

    const first = await create("coins_500");
    const returns = await Promise.all([pay(first, "pay"), pay(first, "pay")]);
    expect(returns).toEqual(new Array(2).fill(`${server.origin}/?payment=success`));
    expect(await pay(first, "decline")).toContain("success");
    expect(await player.balance()).toBe(600);
    const second = await create("coins_500");
    expect(await pay(second, "decline")).toBe(`${server.origin}/?payment=failed`);
    expect(await pay(second, "pay")).toContain("failed");
    expect(await player.balance()).toBe(600);

    const order = { priceId: "price_1", patternName: "rings", colorPaletteName: null };
    const checkout = (body: object, headers = {}) =>
      player.post("/stripe/create-checkout-session", body, headers);
    expect((await checkout({ ...order, priceId: "price_2" })).status).toBe(404);
    const back = `${server.origin}/#purchase-completed?status=true&pattern=rings`;
    expect(await pay(await checkout(order, { origin: server.origin }), "pay")).toBe(back);
    // The player is not signed in in the phone's browser.
    const elsewhere = await pay(await checkout(order, { origin: "https://localhost" }), "pay");
    const token = /&login-token=([\w-]+)$/.exec(elsewhere)?.[1];
    const visitor = new TestPlayer(server, "");
    const logins = [1, 2].map(() => visitor.post("/auth/token-login", { token }));
    const statuses = (await Promise.all(logins)).map(({ status }) => status);
    expect(statuses.sort()).toEqual([200, 401]);
    expect((await player.ask("/users/@me")).body.player.flares).toEqual(["pattern:rings"]);
  });

  test("a purchase in a phone's shop belongs to the first account that sends it", async () => {
    const { server, player } = await openShop();
    const purchase = (await player.post("/payments/test-shop/coins_500/pay")).body;
    const verify = async (who: TestPlayer, body: object) => {
      const reply = await who.post("/payments/bazaar/verify", body);
      return reply.body.error?.code ?? reply.body.balance;
    };
    await player.playAsGuest();
    expect(await verify(player, purchase)).toBe("verified_required");
    await player.signIn();
    expect(await Promise.all([verify(player, purchase), verify(player, purchase)])).toEqual([
      600, 600,
    ]);
    expect(await verify(player, { ...purchase, productId: "coins_5000" })).toBe("invalid_purchase");
    expect(await verify(player, { ...purchase, productId: "coins_1" })).toBe("unknown_product");
    const other = new TestPlayer(server, "+989120000001");
    await other.signIn();
    expect(await verify(other, purchase)).toBe("invalid_purchase");
    expect(await player.balance()).toBe(600);
  });
});
