import { html, type TemplateResult } from "lit";
import type { CoinPack } from "../../api/services/payments";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { bazaarCompactCoins, bazaarTomanFromRial, inOwnDigits } from "./packTexts";

/** The ways to pay for coins. */
export type PaymentRoad = "web" | "bazaar" | "myket";

export interface PackSection {
  road: PaymentRoad;
  /** Where its texts begin. */
  textKey: TextKeyPart<"add_balance.", "_title"> & TextKeyPart<"add_balance.", "_hint">;
  packs: readonly CoinPack[];
  pay(packId: string): Promise<void>;
}

export interface Buyer {
  isSignedIn: boolean;
  /** What is being paid for. */
  busyPack: { road: PaymentRoad; id: string } | null;
}

export function renderPackSection(section: PackSection, buyer: Buyer): TemplateResult {
  const { road, textKey, packs } = section;
  return html`
    <section class="app-section-card">
      <h2 class="wallet-heading">${translate(`add_balance.${textKey}_title`)}</h2>
      <p class="wallet-hint">${translate(`add_balance.${textKey}_hint`)}</p>
      <div class="coin-packs ${road}">${packs.map((pack) => renderPack(pack, section, buyer))}</div>
    </section>
  `;
}

function renderPack(
  { id, coins, amountRial }: CoinPack,
  { road, pay }: PackSection,
  { isSignedIn, busyPack }: Buyer,
) {
  const toman = `${bazaarTomanFromRial(amountRial)} ${translate("add_balance.toman_suffix")}`;
  const isPaying = busyPack?.road === road && busyPack.id === id;
  return html`
    <button
      type="button"
      class="coin-pack"
      aria-label=${translate("add_balance.bazaar_pack_aria", {
        amount: inOwnDigits(String(coins)),
        toman,
      })}
      ?disabled=${!isSignedIn || busyPack !== null}
      @click=${() => pay(id)}
    >
      <bdi class="coin-count">🪙 ${bazaarCompactCoins(coins)}</bdi>
      <span class="coin-price">${isPaying ? translate("wallet.loading") : toman}</span>
    </button>
  `;
}
