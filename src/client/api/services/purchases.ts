/*
 * Confirms app shop purchases with the payment service and returns the player's new wallet. Both
 * shops use the same retry loop around `verify`, which turns each outcome, including exceptions,
 * into a `PurchaseResult`. Only two server error codes lead to another attempt.
 */
import { type WalletInfo, WalletInfoSchema } from "../../../protocol/services/account";
import type { ShopPurchase } from "../../foundation/page/phoneBridge";
import { getRuntimeAuthConfig } from "../../foundation/page/runtimeConfig";
import { jsonBody } from "../http/apiFetch";
import { parseJson } from "../http/parseJson";
import { parseErrorBody } from "../http/serviceError";
import { clearUserMeCache } from "../session/accountCache";
import { authPost } from "../session/authFetch";
import { retryWhile } from "./retryWhile";

export type PurchaseResult =
  | { ok: true; wallet: WalletInfo }
  | {
      ok: false;
      reason: "no_auth" | "parse" | "server" | "network";
      status?: number;
      code?: string;
      message?: string;
    };

export function verifyBazaarPurchase(purchase: ShopPurchase): Promise<PurchaseResult> {
  const { purchaseToken, productId } = purchase;
  return verifyWithRetries("bazaar", { purchaseToken, productId });
}

export function verifyMyketPurchase(purchase: ShopPurchase): Promise<PurchaseResult> {
  const { purchaseToken, productId } = purchase;
  // A missing or blank package ID becomes undefined instead of an empty string.
  const packageName = getRuntimeAuthConfig()?.apkPackageId?.trim() || undefined;
  return verifyWithRetries("myket", { purchaseToken, productId, packageName });
}

/** The shop's server may need a moment until it can confirm a purchase. */
async function verifyWithRetries(shop: "bazaar" | "myket", body: object): Promise<PurchaseResult> {
  const shouldRetry = (result: PurchaseResult) =>
    !result.ok &&
    result.reason === "server" &&
    (result.code === `${shop}_unavailable` || result.code === "invalid_purchase");
  let first: PurchaseResult | null = null;
  const last = await retryWhile(shouldRetry, [450, 900, 900], async () => {
    const result = await verify(`/payments/${shop}/verify`, body);
    first ??= result;
    return result;
  });
  // If the last attempt still fails in a retryable way, the first failure is returned. For
  // example, 404 "invalid_purchase" followed by three 503 answers gives the 404, after four calls
  // and 2250 ms of waiting.
  return (shouldRetry(last) && first) || last;
}

async function verify(path: string, purchase: object): Promise<PurchaseResult> {
  try {
    const response = await authPost(path, jsonBody(purchase));
    if (!response) return { ok: false, reason: "no_auth" };
    const { status } = response;
    const text = await response.text();
    // An empty body counts as {}, so a 503 without a body is still reported as "server" and keeps
    // its status, not as "parse".
    const body = text === "" ? {} : parseJson(text);
    if (body === undefined) return { ok: false, reason: "parse", status };
    if (status !== 200) return { ok: false, reason: "server", status, ...parseErrorBody(body) };
    const wallet = WalletInfoSchema.safeParse(body);
    if (!wallet.success) return { ok: false, reason: "parse", status };
    // The cached user was loaded before this purchase, so it is dropped once the wallet is
    // confirmed.
    clearUserMeCache();
    return { ok: true, wallet: wallet.data };
  } catch (error) {
    console.warn("A purchase could not be verified", error);
    return { ok: false, reason: "network" };
  }
}
