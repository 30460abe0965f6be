/*
 * Chooses the translated message for a purchase that failed, either when the service was asked to
 * credit it or earlier in the shop's window. Each case has its own table, and codes that aren't
 * listed get a general message.
 */
import type { PurchaseResult } from "../../api/services/purchases";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";

const reasonTexts: Partial<Record<string, TextKey>> = {
  no_auth: "add_balance.bazaar_need_sign_in",
  network: "add_balance.bazaar_network",
};

const serviceCodeTexts: ReadonlyMap<string, TextKey> = new Map([
  ["verified_required", "add_balance.bazaar_need_verified"],
  ["invalid_purchase", "add_balance.bazaar_invalid_purchase"],
  ["bazaar_not_configured", "add_balance.bazaar_server_misconfigured"],
  ["myket_not_configured", "add_balance.myket_server_misconfigured"],
  ["bazaar_unavailable", "add_balance.bazaar_store_unavailable"],
  ["myket_unavailable", "add_balance.bazaar_store_unavailable"],
  ["unknown_product", "add_balance.bazaar_unknown_product"],
  ["credit_failed", "add_balance.bazaar_credit_failed"],
]);

/** The reason why the service has not credited the coins. */
export function verifyUserMessage(failure: Extract<PurchaseResult, { ok: false }>): string {
  // The reason is looked up before the code, so "network" wins whatever code comes with it. A
  // failure without a code looks up "", which has no entry, and ends at the general text.
  const text = reasonTexts[failure.reason] ?? serviceCodeTexts.get(failure.code ?? "");
  return translate(text ?? "add_balance.bazaar_verify_fail");
}

/**
 * The keys are typed as unknown because a thrown error can carry a code of any type.
 */
const shopCodeTexts: ReadonlyMap<unknown, TextKey> = new Map([
  ["canceled", "add_balance.bazaar_canceled"],
  ["connect_failed", "add_balance.bazaar_connect_failed"],
  ["consume_failed", "add_balance.bazaar_consume_failed"],
  ["invalid_activity", "add_balance.bazaar_native_error"],
]);

/** The reason why a purchase failed in the shop's own window. */
export function nativePurchaseUserMessage(error: unknown): string {
  // Anything can be thrown, so a string, null or an object without a code gives undefined and then
  // the general text.
  const code = error instanceof Object && "code" in error ? error.code : undefined;
  return translate(shopCodeTexts.get(code) ?? "add_balance.bazaar_purchase_fail");
}
