import { reloadUserMe } from "../../api/services/userMe";
import {
  type Cosmetic,
  type CosmeticPurchaseResult,
  purchaseCosmeticWithCoins,
} from "../../api/services/wallet";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { randomUuid } from "../../foundation/platform/randomUuid";
import { translateOrKeep } from "../../foundation/text/translate";

/** Afterwards every screen knows what the player has now. */
export async function buyWithCoins(cosmetic: Cosmetic): Promise<CosmeticPurchaseResult> {
  const idempotencyKey = randomUuid();
  const purchase = await purchaseCosmeticWithCoins({ ...cosmetic, idempotencyKey });
  // The service names a text, or has one of its own.
  if (!purchase.ok) {
    return { ok: false, message: translateOrKeep(purchase.message) };
  }
  await reloadUserMe();
  dispatchDocumentEvent("wallet-refresh-requested");
  return purchase;
}
