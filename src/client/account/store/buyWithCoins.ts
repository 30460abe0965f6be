import { reloadUserMe } from "../../api/services/userMe";
import {
  type Cosmetic,
  type CosmeticPurchaseResult,
  purchaseCosmeticWithCoins,
} from "../../api/services/wallet";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { randomUuid } from "../../foundation/platform/randomUuid";
import { translateOrKeep } from "../../foundation/text/translate";

/** After the purchase, all elements of the page receive the new account and balance. */
export async function buyWithCoins(cosmetic: Cosmetic): Promise<CosmeticPurchaseResult> {
  const idempotencyKey = randomUuid();
  const purchase = await purchaseCosmeticWithCoins({ ...cosmetic, idempotencyKey });
  // Also after a failure: the player may have paid, and only the answer was lost.
  const reload = reloadUserMe();
  dispatchDocumentEvent("wallet-refresh-requested");
  // The service sends either the key of a text or the text itself.
  if (!purchase.ok) return { ok: false, message: translateOrKeep(purchase.message) };
  await reload;
  return purchase;
}
