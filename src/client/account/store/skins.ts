/*
 * Expands the catalog into a flat list of skins, each with its purchase state for this player, and
 * gives each skin a key made of names.
 */
import type {
  ColorPalette,
  CosmeticsCatalog,
  PatternInfo,
} from "../../../protocol/cosmetics/cosmetics";
import { findPalette, patternRequiresPalette } from "../../../protocol/cosmetics/patterns";
import type { UserMeResponse } from "../../../protocol/services/account";
import { patternPurchaseState } from "../../api/cosmetics/patternPurchaseState";

/** A pattern with one of its palettes, or without any. */
export interface Skin {
  pattern: PatternInfo;
  palette: ColorPalette | null;
  state: "owned" | "purchasable" | "blocked";
}

/** All skins of the catalog, in its order. */
export function listSkins(
  catalog: CosmeticsCatalog,
  userMe: UserMeResponse | false,
  affiliateCode: string | null,
): Skin[] {
  return Object.values(catalog.patterns).flatMap((pattern) => {
    const palettes = pattern.colorPalettes ?? [];
    // Two palettes give three skins, the last without a palette, or just two if the pattern
    // requires one. A pattern that requires a palette but lists none gives no skin.
    const variants = patternRequiresPalette(pattern) ? palettes : [...palettes, null];
    return variants.map((variant) => ({
      pattern,
      palette: findPalette(catalog, variant?.name) ?? null,
      state: patternPurchaseState(pattern, variant, userMe, affiliateCode),
    }));
  });
}

/**
 * Gives "stripes:ocean" with a palette and "stripes:" without one.
 */
export function skinKey(pattern: PatternInfo, palette: ColorPalette | null): string {
  return `${pattern.name}:${palette?.name ?? ""}`;
}
