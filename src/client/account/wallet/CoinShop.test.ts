/*
 * Tests how CoinShop buys, stores and recovers purchases, with a fake page and a fake Android
 * plugin. Verifications, consumptions, messages and balance changes are written to one array, so a
 * test can check their order as well as their content. Purchases that wait for their coins are
 * read directly from localStorage.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { WalletInfo } from "../../../protocol/services/account";
import type { PurchaseResult } from "../../api/services/purchases";
import { openFakePage } from "../../api/testing/fakePage";
import type { ShopPurchase } from "../../foundation/page/phoneBridge";

const pendingKey = "pending";
const wallet: WalletInfo = {
  balance: 700,
  kind: "verified",
  dailyClaimAvailable: false,
  starterAlreadyApplied: true,
};
const credited: PurchaseResult = { ok: true, wallet };
const refused: PurchaseResult = { ok: false, reason: "server", code: "credit_failed" };

/** All messages, events and requests, in order. */
let events: string[];
let plugin: {
  purchaseProduct: ReturnType<typeof vi.fn>;
  consumePurchase: ReturnType<typeof vi.fn>;
  getPurchasedProducts: ReturnType<typeof vi.fn>;
};

beforeEach(() => {
  const { page } = openFakePage();
  events = [];
  window.addEventListener("show-message", ({ detail }) => events.push(String(detail.message)));
  page.addEventListener("wallet-refresh-requested", () => events.push("refresh"));
  // By default a purchase succeeds, with a token made from the product: "small" gives "t-small".
  // The shop lists no open purchases.
  plugin = {
    purchaseProduct: vi.fn(async ({ productId }) => ({
      purchaseToken: `t-${productId}`,
      productId,
    })),
    consumePurchase: vi.fn(async ({ purchaseToken }) => events.push(`consume ${purchaseToken}`)),
    getPurchasedProducts: vi.fn(async () => ({})),
  };
  // The plugin's key has to be the shop's name followed by "Purchase", because CoinShop looks it
  // up that way.
  vi.stubGlobal("phoneBridge", { platform: "android", plugins: { BazaarPurchase: plugin } });
});

afterEach(() => void vi.unstubAllGlobals());

async function openShop(verify: (purchase: ShopPurchase) => Promise<PurchaseResult>) {
  // Imported here and not at the top, so that the module is loaded after beforeEach has prepared
  // the page.
  const { CoinShop } = await import("./CoinShop");
  return new CoinShop({
    name: "Bazaar",
    pendingKey,
    verify: (purchase) => {
      events.push(`verify ${purchase.purchaseToken}`);
      return verify(purchase);
    },
    onCredited: ({ balance }) => events.push(`balance ${balance}`),
  });
}

const pendingTokens = () =>
  JSON.parse(localStorage.getItem(pendingKey) ?? "[]").map(
    ({ purchaseToken }: ShopPurchase) => purchaseToken,
  );

test("consumes a purchase only after the coins are credited", async () => {
  // The first verification is refused and the second succeeds.
  const answers = [refused, credited];
  const shop = await openShop(async () => answers.shift()!);
  await shop.buy("small");
  // No "consume" entry may appear here, because the coins were not credited.
  expect(events).toEqual(["verify t-small", "add_balance.bazaar_credit_failed"]);
  expect(pendingTokens()).toEqual(["t-small"]);

  events.length = 0;
  // Replaces the logging mock for one call, so "consume t-small" is missing below. The failure
  // must not hold back the balance.
  plugin.consumePurchase.mockRejectedValueOnce({ code: "consume_failed" });
  await shop.buy("small");
  expect(events).toEqual([
    "verify t-small",
    "add_balance.bazaar_consume_failed",
    "balance 700",
    "add_balance.bazaar_ok",
    "refresh",
  ]);
  // With the last purchase gone, the key itself is removed.
  expect(localStorage.getItem(pendingKey)).toBeNull();
});

// Two error codes have their own text. An error without a code gets the general one.
test.each([
  [{ code: "canceled" }, "add_balance.bazaar_canceled"],
  [{ code: "invalid_activity" }, "add_balance.bazaar_native_error"],
  [new Error("no code"), "add_balance.bazaar_purchase_fail"],
])("verifies nothing if the shop fails with %j", async (error, message) => {
  plugin.purchaseProduct.mockRejectedValue(error);
  await (await openShop(async () => credited)).buy("small");
  expect(events).toEqual([message]);
});

test("recovers each open purchase once, and stored purchases of the last 30 days", async () => {
  // The limit of 30 days is 720 hours, so the stored purchases of 719 and 721 hours lie one hour
  // on either side of it.
  const hour = 3_600_000;
  const stored = [
    { purchaseToken: "both", productId: "small", savedAt: Date.now() },
    { purchaseToken: "stored", productId: "small", savedAt: Date.now() - 719 * hour },
    { purchaseToken: "old", productId: "small", savedAt: Date.now() - 721 * hour },
    { purchaseToken: "broken" },
  ];
  localStorage.setItem(pendingKey, JSON.stringify(stored));
  // " both " has to match the stored "both" after trimming, and the empty token has to be dropped.
  const open = [" both ", "fails", "", "listed"].map((purchaseToken) => ({
    purchaseToken,
    productId: "small",
  }));
  plugin.getPurchasedProducts.mockResolvedValue({ purchases: open });
  const shop = await openShop(async ({ purchaseToken }) =>
    purchaseToken === "fails" ? refused : credited,
  );
  // Both calls share one recovery, otherwise the tokens would be verified twice.
  await Promise.all([shop.recover(), shop.recover()]);
  expect(events.filter((event) => event.startsWith("verify"))).toEqual([
    "verify both",
    "verify fails",
    "verify listed",
    "verify stored",
  ]);
  // Three purchases are credited: the first shows the normal message, the end shows the summary,
  // and the refused one stays silent.
  expect(events.filter((event) => event.startsWith("add_balance"))).toEqual([
    "add_balance.bazaar_ok",
    "add_balance.bazaar_recovered_many",
  ]);
  // The refused purchase is now stored, although only the shop had listed it. The expired and the
  // broken entry are gone.
  expect(pendingTokens()).toEqual(["fails"]);
});

test("does not recover a purchase that is being verified", async () => {
  let answer!: (result: PurchaseResult) => void;
  const shop = await openShop(() => new Promise((resolve) => (answer = resolve)));
  const buying = shop.buy("small");
  // The variable `answer` is set only when the verification starts, so the test has to wait for
  // that.
  await vi.waitFor(() => expect(events).toEqual(["verify t-small"]));
  const purchases = [{ purchaseToken: "t-small", productId: "small" }];
  plugin.getPurchasedProducts.mockResolvedValue({ purchases });
  // Returns without waiting for the open verification, because it skips the token in progress.
  await shop.recover();
  answer(credited);
  await buying;
  expect(events.filter((event) => event.startsWith("verify"))).toHaveLength(1);
});
