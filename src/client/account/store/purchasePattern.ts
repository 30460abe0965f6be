import type { ColorPalette, PatternInfo } from "../../../protocol/cosmetics/cosmetics";
import { createCheckoutSession } from "../../api/services/payments";
import { reloadUserMe } from "../../api/services/userMe";
import { purchaseCosmeticWithCoins } from "../../api/services/wallet";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isCheckoutAvailable } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { randomUuid } from "../../foundation/platform/randomUuid";
import { translate } from "../../foundation/text/translate";
import { skinName } from "./skinNames";

/** Answers whether the skin is bought, or its buyer on the way to pay for it. */
export async function purchasePattern(
  pattern: PatternInfo,
  palette: ColorPalette | null,
): Promise<boolean> {
  if ((pattern.coinPrice ?? 0) > 0) return payWithCoins(pattern.name, palette?.name ?? null);
  if (!isCheckoutAvailable()) return refuse("self_host_ui.purchases_unavailable");
  if (!pattern.product) return refuse("territory_patterns.purchase_unavailable");
  const { priceId } = pattern.product;
  const url = await createCheckoutSession(priceId, pattern.name, palette?.name ?? null);
  if (!url) return refuse("territory_patterns.checkout_failed");
  location.assign(url);
  return true;
}

async function payWithCoins(
  patternName: string,
  colorPaletteName: string | null,
): Promise<boolean> {
  const purchase = await purchaseCosmeticWithCoins({
    kind: "pattern",
    patternName,
    colorPaletteName,
    idempotencyKey: randomUuid(),
  });
  // The service names a text, or has one of its own.
  if (!purchase.ok) return refuse(purchase.message);
  await reloadUserMe();
  dispatchDocumentEvent("wallet-refresh-requested");
  const message = purchase.alreadyOwned
    ? translate("territory_patterns.already_owned")
    : translate("territory_patterns.purchase_success", {
        name: skinName(patternName, colorPaletteName),
      });
  showMessage(message, "green", 3500);
  return true;
}

function refuse(textKey: string): false {
  showMessage(translate(textKey));
  return false;
}
