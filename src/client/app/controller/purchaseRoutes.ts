/*
 * Carries out what the address asks for after a checkout or a sign-in by token. `routePurchase`
 * lets the parser classify the parameters, then shows a message or equips the bought pattern. If
 * the purchase came with a login token, it hands over to `routeTokenLogin`, which can also be
 * called by itself. The caller passes in `clearHash`, since these functions do not change the
 * address themselves.
 */
import { selectedPatternKey } from "../../../protocol/cosmetics/patterns";
import { skinName } from "../../account/store/skinNames";
import { reloadUserMe } from "../../api/services/userMe";
import { clearUserMeCache } from "../../api/session/accountCache";
import { findElement } from "../../foundation/page/findElement";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { isCheckoutAvailable } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { UserSettings } from "../../foundation/settings/UserSettings";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { loadElement } from "../loadElements";
import { refreshItemStore } from "./itemStore";
import { requestWalletRefresh } from "./pageParts";
import { parsePurchaseCompletedParams } from "./paymentReturn";

/** Handles the return from the checkout. `clearHash` removes the outcome from the address. */
export function routePurchase(params: URLSearchParams, clearHash: () => void): void {
  const result = parsePurchaseCompletedParams(params);
  switch (result.type) {
    case "failed":
      alertAndClear("wallet.purchase_failed", clearHash);
      break;
    case "coins_success":
      clearHash();
      // The cache goes first, so that a refresh cannot be answered with the account from before
      // the purchase.
      clearUserMeCache();
      requestWalletRefresh();
      showMessage(translate("wallet.purchase_coins_ok"), "green", 4000);
      break;
    case "invalid":
      alert(translate("wallet.purchase_unknown"));
      console.error("purchase-completed: missing pattern and not a coin pack");
      break;
    case "cosmetic_success":
      equipPurchase(result.patternName, result.colorPaletteName);
      if (result.loginToken) {
        // Until the sign-in reloads the page, the page may drop the pattern as not owned.
        if (isCheckoutAvailable()) {
          // `pagehide` fires as the page goes away, so this second write comes after whatever the
          // page has done to the choice in between.
          addEventListener("pagehide", () =>
            choosePattern(result.patternName, result.colorPaletteName),
          );
        }
        // Clears the address in each of its branches, so it is not cleared here as well.
        routeTokenLogin(result.loginToken, clearHash);
      } else {
        clearHash();
        showPurchaseSuccess(result.patternName, result.colorPaletteName);
      }
  }
}

/**
 * The choice is stored at once, while the account reloads in the background and the caller goes on
 * without it.
 */
function equipPurchase(patternName: string, paletteName: string | null): void {
  choosePattern(patternName, paletteName);
  void reloadUserMe();
}

function choosePattern(patternName: string, paletteName: string | null): void {
  const key = selectedPatternKey(patternName, paletteName ?? undefined);
  new UserSettings().setSelectedPatternName(key);
}

function showPurchaseSuccess(patternName: string, paletteName: string | null): void {
  const name = skinName(patternName, paletteName);
  showMessage(translate("territory_patterns.purchase_success", { name }), "green", 4000);
  dispatchWindowEvent("pattern-selected", null);
  refreshItemStore();
}

export function routeTokenLogin(token: string | null, clearHash: () => void): void {
  // An empty token counts as missing, too.
  if (!token) {
    alertAndClear("token_login_modal.no_token", clearHash);
  } else if (!isCheckoutAvailable()) {
    alertAndClear("self_host_ui.token_login_unavailable", clearHash);
  } else {
    // Cleared before the sign-in opens, so the token does not stay in the address meanwhile.
    clearHash();
    void openTokenLogin(token);
  }
}

async function openTokenLogin(token: string): Promise<void> {
  await loadElement("token-login");
  // Reuses the element if the page has one. A new one is created only after the load above, when
  // `openWithToken` exists.
  const login =
    findElement("token-login") ?? document.body.appendChild(document.createElement("token-login"));
  login.openWithToken(token);
}

function alertAndClear(textKey: TextKey, clearHash: () => void): void {
  // `alert` blocks, so the address changes only once the player has closed the message.
  alert(translate(textKey));
  clearHash();
}
