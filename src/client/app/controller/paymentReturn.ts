/*
 * Reads the outcome of a payment from the address in two forms. `handlePaymentReturn` acts on it
 * at once, while `parsePurchaseCompletedParams` only classifies it and leaves the acting to its
 * caller.
 */
import { replaceAddress } from "../../api/routing/pageAddress";
import { clearUserMeCache } from "../../api/session/accountCache";
import { showMessage } from "../../foundation/page/showMessage";
import { parseUrl } from "../../foundation/parseUrl";
import { translate } from "../../foundation/text/translate";
import { requestWalletRefresh } from "./pageParts";

const outcomes = {
  success: { text: "wallet.purchase_coins_ok", color: "green" },
  failed: { text: "wallet.zarinpal_payment_failed", color: "red" },
} as const;

/** Shows the outcome that a payment page has put into the address. False when there is none. */
export function handlePaymentReturn(url: string): boolean {
  const address = parseUrl(url, location.origin);
  const payment = address?.searchParams.get("payment");
  if (!address || (payment !== "success" && payment !== "failed")) return false;
  address.searchParams.delete("payment");
  // The other parameters and the hash survive: `/?payment=success&tab=2#x` becomes `/?tab=2#x`.
  // Without the parameter, a reload does not show the message again.
  replaceAddress(`${address.pathname}${address.search}${address.hash}`);
  clearUserMeCache();
  requestWalletRefresh();
  showMessage(translate(outcomes[payment].text), outcomes[payment].color, 5000);
  return true;
}

export type PurchaseCompletedResult =
  | { type: "failed" | "coins_success" | "invalid" }
  | {
      type: "cosmetic_success";
      patternName: string;
      colorPaletteName: string | null;
      /**
       * An empty token stays an empty string, whereas a blank palette becomes null.
       */
      loginToken: string | null;
    };

/**
 * The order decides: a status other than exactly `true` fails whatever else is given, and coins
 * win over a pattern named beside them.
 */
export function parsePurchaseCompletedParams(params: URLSearchParams): PurchaseCompletedResult {
  if (params.get("status") !== "true") return { type: "failed" };
  if (params.get("product") === "coins") return { type: "coins_success" };
  const patternName = params.get("pattern");
  if (!patternName) return { type: "invalid" };
  return {
    type: "cosmetic_success",
    patternName,
    colorPaletteName: params.get("palette")?.trim() || null,
    loginToken: params.get("login-token"),
  };
}
