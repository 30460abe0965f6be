/*
 * Keeps paid but uncredited purchases in the browser's storage, and merges lists of purchases into
 * one without duplicates. Reading tolerates damaged data and skips old entries, but doesn't
 * rewrite what is stored.
 */
import { z } from "zod";
import { parseJson } from "../../api/http/parseJson";
import type { ShopPurchase } from "../../foundation/page/phoneBridge";
import { localStore } from "../../foundation/storage";

/** A purchase that is paid in an Android shop, but not credited by the service. */
export interface PendingPurchase extends ShopPurchase {
  /** When this browser has stored the purchase, in milliseconds since 1970. */
  savedAt: number;
}

/**
 * 720 hours, which is 30 days.
 */
export const PENDING_PURCHASE_MAX_AGE_MS = 720 * 3_600_000;

const PendingPurchaseSchema = z.object({
  purchaseToken: z.string(),
  productId: z.string(),
  savedAt: z.number(),
});
/**
 * The inner `catch` turns a damaged entry into null, so that the other entries survive. The outer
 * one replaces a value that isn't a list with an empty list.
 */
const StoredListSchema = z.array(PendingPurchaseSchema.nullable().catch(null)).catch([]);

export function loadStoredPendingPurchases(key: string, maxAgeMs: number): PendingPurchase[] {
  const stored = StoredListSchema.parse(parseJson(localStore.get(key) ?? ""));
  const oldest = Date.now() - maxAgeMs;
  return stored.filter((purchase) => purchase !== null).filter(({ savedAt }) => savedAt >= oldest);
}

export function saveStoredPendingPurchases(key: string, list: readonly PendingPurchase[]): void {
  // An empty list deletes the key instead of storing "[]".
  if (list.length === 0) localStore.remove(key);
  else localStore.set(key, JSON.stringify(list));
}

/** Removes duplicates, incomplete purchases, and spaces around the ids. */
export function mergePendingPurchases(
  ...lists: readonly (readonly ShopPurchase[])[]
): ShopPurchase[] {
  const merged = new Map<string, ShopPurchase>();
  for (const purchase of lists.flat().map(trimPurchase)) {
    const { purchaseToken, productId } = purchase;
    // The first purchase with a token wins. Trimming came first, so "a " and "a" count as the same
    // token.
    if (purchaseToken && productId && !merged.has(purchaseToken)) {
      merged.set(purchaseToken, purchase);
    }
  }
  return [...merged.values()];
}

export function trimPurchase({ purchaseToken, productId }: ShopPurchase): ShopPurchase {
  return { purchaseToken: purchaseToken.trim(), productId: productId.trim() };
}
