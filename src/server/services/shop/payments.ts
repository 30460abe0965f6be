/*
 * Sells coin packs and skins for money in two ways. With a gateway, a payment is recorded here
 * first and the player is sent to the provider's page. With a phone shop, the purchase has already
 * happened on the phone, and its token is checked here before the coins are credited. Prices and
 * amounts come from the server's own lists, and the client names only what it wants.
 */
import { z } from "zod";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { originOf } from "../../http/sender";
import { coinPacks, findCoinPack } from "../../payments/coinPacks";
import { Quota } from "../../sharing/Quota";
import type { Backend } from "../Backend";
import { signedInAccount } from "../signedInAccount";
import { walletInfo } from "./walletInfo";

const packBody = z.object({ packId: z.string().max(100) });
const purchaseBody = z.object({
  purchaseToken: z.string().trim().min(1).max(1000),
  productId: z.string().trim().max(100),
});
const checkoutBody = z.object({
  priceId: z.string().max(200),
  patternName: z.string().max(100),
  colorPaletteName: z.string().max(100).nullish(),
});
const maxNewPayments = 120;

/** Sells coins, and skins without a price in coins, for money. */
export function addPayments(services: Services, backend: Backend): void {
  const { log, paymentProviders, payments, settings, shop } = backend;
  const { gateways, phoneShops } = paymentProviders;
  // One quota for the coin packs of both gateways and for Stripe, so an account's payments add up
  // across the providers.
  const newPayments = new Quota(maxNewPayments);

  services.get("/payments/cpsa/packs", () => ({
    enabled: gateways.cpsa !== undefined,
    packs: gateways.cpsa ? coinPacks : [],
  }));
  // Puts the gateway next to the phone shops, so that one loop can look up all three by name. A
  // provider that is not set up answers with an empty list and not with an error.
  const otherProviders = { zarinpal: gateways.zarinpal, ...phoneShops };
  for (const provider of ["zarinpal", "bazaar", "myket"] as const) {
    services.get(`/payments/${provider}/packs`, () => ({
      packs: otherProviders[provider] ? coinPacks : [],
    }));
  }

  for (const provider of ["cpsa", "zarinpal"] as const) {
    services.post(
      `/payments/${provider}/coin-pack/create`,
      { schema: { body: packBody } },
      async ({ body, raw }) => {
        const { id: accountId } = await signedInAccount(raw, backend);
        const gateway = gateways[provider];
        // Comes before the quota is charged, so a provider that is not set up costs the player
        // nothing.
        if (!gateway)
          throw new HttpError(
            503,
            `${provider}_not_configured`,
            "This payment provider is not set up.",
          );
        const { coins, amountRial } = packOf(body.packId);
        const price = `${amountRial} IRR`;
        // Charged once the pack is known to exist and before the payment is recorded. A request
        // over the limit therefore leaves no row behind.
        newPayments.spend(accountId);
        // The payment must exist before the page is requested, because the gateway gets its id.
        const id = await payments.begin({ accountId, road: provider, price, coins });
        return { payUrl: await gateway.pageFor(id, originOf(raw, settings)) };
      },
    );
  }

  for (const provider of ["bazaar", "myket"] as const) {
    services.post(
      `/payments/${provider}/verify`,
      { schema: { body: purchaseBody } },
      async ({ body: { productId, purchaseToken }, raw }) => {
        // Only the error for a missing account is turned into a 403 with its own code. Everything
        // else, such as a 401 for a bad token, passes through unchanged.
        const { id: accountId } = await signedInAccount(raw, backend).catch((error) => {
          if (!(error instanceof HttpError) || error.code !== "account_required") throw error;
          throw new HttpError(403, "verified_required", "Sign in to get the coins.");
        });
        const phoneShop = phoneShops[provider];
        if (!phoneShop) {
          throw new HttpError(503, `${provider}_not_configured`, "This shop is not set up.");
        }
        // An unknown product ends here with a 404, before the shop is asked.
        const pack = packOf(productId);
        // Keeps two cases apart: a shop that fails to answer is logged and gives a 503, while a
        // shop that denies the purchase gives a 400 below.
        const isPaid = await phoneShop.isPaid(productId, purchaseToken).catch((error) => {
          log.error("phone shop does not answer", { provider }, error);
          throw new HttpError(503, `${provider}_unavailable`, "The shop does not answer.");
        });
        // The short circuit matters: the purchase is credited only after the shop has confirmed
        // it.
        if (!isPaid || !(await payments.creditPurchase(accountId, provider, purchaseToken, pack))) {
          throw new HttpError(400, "invalid_purchase", "The shop does not know this purchase.");
        }
        return walletInfo(accountId, backend);
      },
    );
  }

  services.post(
    "/stripe/create-checkout-session",
    { schema: { body: checkoutBody } },
    async ({ body, headers, raw }) => {
      const { id: accountId } = await signedInAccount(raw, backend);
      // A palette that is missing from the request is looked up as null, like one that is sent as
      // null.
      const skin = shop.findSkin(body.patternName, body.colorPaletteName ?? null);
      const product = skin?.pattern.product;
      // The price id must match the one on sale now, so a page with an outdated price cannot start
      // a payment. A skin without a product fails here too, since undefined never equals the
      // string that was sent.
      if (!gateways.stripe || !skin || product?.priceId !== body.priceId) {
        throw new HttpError(404, "not_on_sale", "This is not on sale.");
      }
      newPayments.spend(accountId);
      const origin = originOf(raw, settings);
      // In the phone app, the page has a local origin.
      const isElsewhere = headers.origin !== undefined && headers.origin !== origin;
      // Skins are recorded with a flare, coin packs with a number of coins. The mark for another
      // origin is stored with the payment because it is needed when the payment is settled, in a
      // later request.
      const id = await payments.begin({
        accountId,
        road: "stripe",
        price: product.price,
        flare: skin.flare,
        ...(isElsewhere && { isElsewhere: 1 }),
      });
      return { url: await gateways.stripe.pageFor(id, origin) };
    },
  );
}

/**
 * Never returns undefined: an unknown id ends the request with a 404.
 */
function packOf(id: string) {
  const pack = findCoinPack(id);
  if (!pack) throw new HttpError(404, "unknown_product", "There is no such pack.");
  return pack;
}
