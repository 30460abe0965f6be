/*
 * Buys a skin by one of two routes. A pattern with a coin price is paid with coins at once, while
 * for the others a checkout session is created and the browser leaves for its URL. Both routes
 * report a refusal with a message and the result false.
 */
import type { ColorPalette, PatternInfo } from "../../../protocol/cosmetics/cosmetics";
import { createCheckoutSession } from "../../api/services/payments";
import { isCheckoutAvailable } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { buyWithCoins } from "./buyWithCoins";
import { skinName } from "./skinNames";

/**
 * Shared by all callers of this module. It is set before the first await, so a second click
 * already finds it.
 */
let isBuying = false;

/**
 * Returns true if the player has bought the skin or is being sent to the payment page. Does nothing
 * while another purchase is running.
 */
export async function purchasePattern(
  pattern: PatternInfo,
  palette: ColorPalette | null,
): Promise<boolean> {
  if (isBuying) return false;
  isBuying = true;
  try {
    // The await is needed: without it, the finally block would free the flag while the purchase is
    // still running.
    return await buy(pattern, palette);
  } finally {
    isBuying = false;
  }
}

async function buy(pattern: PatternInfo, palette: ColorPalette | null): Promise<boolean> {
  // A missing price counts as 0 and leads to the checkout. A price of 50 takes the coin route even
  // if the pattern has a product too.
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
  const purchase = await buyWithCoins({ kind: "pattern", patternName, colorPaletteName });
  if (!purchase.ok) {
    showMessage(purchase.message);
    return false;
  }
  // A skin that was already owned counts as a success, only with another text.
  const message = purchase.alreadyOwned
    ? translate("territory_patterns.already_owned")
    : translate("territory_patterns.purchase_success", {
        name: skinName(patternName, colorPaletteName),
      });
  showMessage(message, "green", 3500);
  return true;
}

function refuse(textKey: TextKey): false {
  showMessage(translate(textKey));
  return false;
}
