/*
 * Builds an offer of skins in two steps: `chooseSkins` joins the player's account data with the
 * cosmetics catalog and draws a random few, and `renderSkinOffer` turns that list into a Lit
 * template. The two share nothing but the list, so the caller has to keep it between renders.
 * Choosing again would change the offer.
 */
import { html, nothing, type TemplateResult } from "lit";
import type { ColorPalette, PatternInfo } from "../../../protocol/cosmetics/cosmetics";
import { getCosmetics } from "../../api/cosmetics/catalogCache";
import { patternPurchaseState } from "../../api/cosmetics/patternPurchaseState";
import { getUserMeCached } from "../../api/services/userMe";
import { translate } from "../../foundation/text/translate";
import { isMobileLayout } from "../../session/device/deviceProfile";

export interface OfferedSkin {
  readonly pattern: PatternInfo;
  readonly colorPalette: ColorPalette;
}

/** Sells a skin to the player. Resolves to whether the player owns it now. */
export type PurchasePattern = (pattern: PatternInfo, palette: ColorPalette) => Promise<boolean>;

/** A random choice of one to three skins that the player can buy. */
export async function chooseSkins(): Promise<OfferedSkin[]> {
  const [user, cosmetics] = await Promise.all([getUserMeCached(), getCosmetics()]);
  // The pool holds one entry for each pair of pattern and palette, so one pattern can be offered
  // twice in different colors. A palette whose name isn't in the catalog is dropped.
  const skins = Object.values(cosmetics?.patterns ?? {}).flatMap((pattern) =>
    (pattern.colorPalettes ?? []).flatMap((palette) => {
      const colorPalette = cosmetics?.colorPalettes?.[palette.name];
      const state = patternPurchaseState(pattern, palette, user, null);
      return colorPalette && state === "purchasable" ? [{ pattern, colorPalette }] : [];
    }),
  );
  const count = isMobileLayout() ? 1 : 3;
  const chosen: OfferedSkin[] = [];
  // Draws without replacement, because `splice` takes the chosen entry out of the pool. With 5
  // skins and a random 0.5, index 2 goes and 4 remain. An empty pool gives an empty list, for
  // which `renderSkinOffer` draws nothing.
  while (skins.length > 0 && chosen.length < count) {
    chosen.push(...skins.splice(Math.floor(Math.random() * skins.length), 1));
  }
  return chosen;
}

export function renderSkinOffer(
  skins: readonly OfferedSkin[],
  buy: (skin: OfferedSkin) => void,
): TemplateResult | typeof nothing {
  if (skins.length === 0) return nothing;
  return html`
    <section class="text-center">
      <h3 class="font-bold text-white">${translate("win_modal.skins_title")}</h3>
      <p class="text-sm">${translate("win_modal.territory_pattern")}</p>
      <div class="mt-3 flex flex-wrap justify-center gap-3">
        ${skins.map(
          (skin) => html`
            <pattern-button
              .pattern=${skin.pattern}
              .colorPalette=${skin.colorPalette}
              .requiresPurchase=${true}
              .onSelect=${() => {}}
              .onPurchase=${() => buy(skin)}
            ></pattern-button>
          `,
        )}
      </div>
    </section>
  `;
}
