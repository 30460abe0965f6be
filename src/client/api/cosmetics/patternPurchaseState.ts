/*
 * Decides what the store can do with a pattern in one palette; ownership is tested first, so an
 * owned pattern stays "owned" even if it is archived or has no price.
 */
import type { PaletteRef, PatternInfo } from "../../../protocol/cosmetics/cosmetics";
import { selectedPatternKey } from "../../../protocol/cosmetics/patterns";
import type { UserMeResponse } from "../../../protocol/services/account";
import { isCheckoutAvailable } from "../../foundation/page/runtimeConfig";

/** `affiliateCode` is the code of the link that opened the store, if any. */
export function patternPurchaseState(
  pattern: PatternInfo,
  palette: PaletteRef | null | undefined,
  userMe: UserMeResponse | false,
  affiliateCode: string | null | undefined,
): "owned" | "purchasable" | "blocked" {
  const flares = userMe ? (userMe.player.flares ?? []) : [];
  if (flares.includes("pattern:*")) return "owned";
  if (flares.includes(selectedPatternKey(pattern.name, palette?.name))) return "owned";
  // The codes must match exactly, and a missing one counts as `null`: a pattern with a code is
  // blocked without that code, and one without a code is blocked under any.
  if (palette?.isArchived || pattern.affiliateCode !== (affiliateCode ?? null)) return "blocked";
  const hasCoinPrice = (pattern.coinPrice ?? 0) > 0;
  const hasCardPrice = pattern.product !== null && isCheckoutAvailable();
  return hasCoinPrice || hasCardPrice ? "purchasable" : "blocked";
}
