/*
 * Takes coin pack purchases from the Android plugin to the wallet. New purchases and interrupted
 * ones go through the same steps in `complete`, which either stores a refused purchase in
 * localStorage or closes a credited one and reports the wallet. A set of tokens in progress keeps
 * a recovery away from a purchase that is still being handled.
 */
import type { WalletInfo } from "../../../protocol/services/account";
import type { PurchaseResult } from "../../api/services/purchases";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { type PhoneShop, phonePlugin, type ShopPurchase } from "../../foundation/page/phoneBridge";
import { showMessage } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import {
  loadStoredPendingPurchases,
  mergePendingPurchases,
  PENDING_PURCHASE_MAX_AGE_MS,
  saveStoredPendingPurchases,
  trimPurchase,
} from "./pendingPurchases";
import { nativePurchaseUserMessage, verifyUserMessage } from "./purchaseMessages";

interface ShopOptions {
  name: "Bazaar" | "Myket";
  /** The key in localStorage for purchases that are paid but not credited. */
  pendingKey: string;
  verify(purchase: ShopPurchase): Promise<PurchaseResult>;
  onCredited(wallet: WalletInfo): void;
}

/**
 * Both can be off, as for the later purchases of a recovery, which then run silently.
 */
interface Notices {
  notifySuccess: boolean;
  notifyFailure: boolean;
}

/**
 * Sells coin packs in the Android app. The player pays the shop. The service verifies the purchase
 * and credits the coins. Only then is the purchase consumed, which closes it in the shop. `recover`
 * completes purchases that were interrupted.
 */
export class CoinShop {
  private readonly activeTokens = new Set<string>();
  private recovery: Promise<void> | null = null;

  constructor(private readonly options: ShopOptions) {}

  async buy(packId: string): Promise<void> {
    try {
      const purchase = await this.shop().purchaseProduct({ productId: packId.trim() });
      await this.complete(purchase, { notifySuccess: true, notifyFailure: true });
    } catch (error) {
      showMessage(nativePurchaseUserMessage(error), "red", 5000);
    }
  }

  /** Completes purchases that are paid but not credited. */
  recover(): Promise<void> {
    // A call during a running recovery gets the same promise. The reset allows a new recovery
    // afterwards, even after a failure.
    this.recovery ??= this.recoverAll().finally(() => {
      this.recovery = null;
    });
    return this.recovery;
  }

  private async recoverAll(): Promise<void> {
    let count = 0;
    for (const purchase of mergePendingPurchases(await this.listUnconsumed(), this.loadPending())) {
      // The shop also lists a purchase that `buy` is still verifying, and verifying it here would
      // do the work twice.
      if (this.activeTokens.has(purchase.purchaseToken)) continue;
      // Failures are silent because the player did not start this. Three credited purchases give
      // one normal message and then a summary with the count 3, while a single one gives just the
      // normal message.
      const notices = { notifySuccess: count === 0, notifyFailure: false };
      if (await this.complete(purchase, notices)) count++;
    }
    if (count > 1) {
      showMessage(translate("add_balance.bazaar_recovered_many", { count }), "green", 4000);
    }
  }

  /** Returns whether the coins are in the wallet. */
  private async complete(purchase: ShopPurchase, notices: Notices): Promise<boolean> {
    const { purchaseToken, productId } = purchase;
    // Added before the first await and trimmed, so that the check in `recoverAll` finds it.
    this.activeTokens.add(purchaseToken.trim());
    try {
      const result = await this.options.verify({ purchaseToken, productId });
      if (!result.ok) {
        // Stored before the message, so a later recovery can verify it even if the shop's list is
        // unavailable.
        this.addPending(purchase);
        if (notices.notifyFailure) showMessage(verifyUserMessage(result), "red", 5500);
        return false;
      }
      // The coins are credited by now, so nothing is left to verify from storage. If consuming
      // fails, the purchase can still come back through the shop's own list.
      this.removePending(purchase);
      // Handles its own errors, so the balance and the refresh follow even if the shop can't close
      // the purchase.
      await this.consume(purchaseToken, notices);
      this.options.onCredited(result.wallet);
      if (notices.notifySuccess) showMessage(translate("add_balance.bazaar_ok"), "green", 3000);
      dispatchDocumentEvent("wallet-refresh-requested");
      return true;
    } finally {
      this.activeTokens.delete(purchaseToken.trim());
    }
  }

  /** The player already has the coins. If this fails, the next `recover` tries it again. */
  private async consume(
    purchaseToken: string,
    { notifySuccess, notifyFailure }: Notices,
  ): Promise<void> {
    try {
      await this.plugin()?.consumePurchase({ purchaseToken: purchaseToken.trim() });
    } catch (error) {
      if (!notifySuccess && !notifyFailure) return;
      showMessage(nativePurchaseUserMessage(error), "amber", 6500);
    }
  }

  private async listUnconsumed(): Promise<ShopPurchase[]> {
    try {
      return (await this.plugin()?.getPurchasedProducts())?.purchases ?? [];
    } catch {
      // A recovery then still works through the stored purchases.
      return [];
    }
  }

  private plugin(): PhoneShop | undefined {
    return phonePlugin(`${this.options.name}Purchase`);
  }

  /**
   * Buying can't go on without the plugin, so this throws and `buy` turns the error into a
   * message. Listing and consuming use `plugin` directly and go on without it.
   */
  private shop(): PhoneShop {
    const plugin = this.plugin();
    if (plugin) return plugin;
    throw new Error(`${this.options.name} in-app purchase is not available in the browser`);
  }

  private loadPending() {
    return loadStoredPendingPurchases(this.options.pendingKey, PENDING_PURCHASE_MAX_AGE_MS);
  }

  private addPending(paid: ShopPurchase): void {
    const purchase = trimPurchase(paid);
    // Without a token and a product, a later verification would have nothing to send.
    if (!purchase.purchaseToken || !purchase.productId) return;
    this.savePending(purchase, [{ ...purchase, savedAt: Date.now() }]);
  }

  private removePending(paid: ShopPurchase): void {
    this.savePending(trimPurchase(paid), []);
  }

  private savePending({ purchaseToken }: ShopPurchase, added: ReturnType<typeof this.loadPending>) {
    // Replacing the entry keeps one per token, and a repeated failure renews its savedAt. Entries
    // that loadPending leaves out, such as expired ones, disappear from storage with this write.
    const others = this.loadPending().filter((pending) => pending.purchaseToken !== purchaseToken);
    saveStoredPendingPurchases(this.options.pendingKey, [...others, ...added]);
  }
}
