/*
 * Renders one card per payment channel, with a button for each coin pack. The section supplies the
 * packs and the function that pays, and the buyer's state decides which buttons work. Nothing is
 * stored here, so the caller must update `busyPack` and render again when a payment starts or
 * ends.
 */
import { html, type TemplateResult } from "lit";
import type { CoinPack } from "../../api/services/payments";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { bazaarCompactCoins, bazaarTomanFromRial, inLocalDigits } from "./packTexts";

/** The ways to pay for coins. */
export type PaymentChannel = "web" | "bazaar" | "myket";

export interface PackSection {
  channel: PaymentChannel;
  /** The first part of the keys of the section's texts. */
  textKey: TextKeyPart<"add_balance.", "_title"> & TextKeyPart<"add_balance.", "_hint">;
  packs: readonly CoinPack[];
  /**
   * This is called without its object, so an implementation must not depend on `this`.
   */
  pay(packId: string): Promise<void>;
}

export interface Buyer {
  isSignedIn: boolean;
  /** The pack that is being paid for. */
  busyPack: { channel: PaymentChannel; id: string } | null;
}

export function renderPackSection(section: PackSection, buyer: Buyer): TemplateResult {
  const { channel, textKey, packs } = section;
  return html`
    <section class="app-section-card">
      <h2 class="wallet-heading">${translate(`add_balance.${textKey}_title`)}</h2>
      <p class="wallet-hint">${translate(`add_balance.${textKey}_hint`)}</p>
      <div class="coin-packs ${channel}">${packs.map((pack) => renderPack(pack, section, buyer))}</div>
    </section>
  `;
}

function renderPack(
  { id, coins, amountRial }: CoinPack,
  { channel, pay }: PackSection,
  { isSignedIn, busyPack }: Buyer,
) {
  const toman = `${bazaarTomanFromRial(amountRial)} ${translate("add_balance.toman_suffix")}`;
  // Both parts are compared, so a pack with the same id in another channel's section doesn't show
  // the loading text. The buttons of the other packs are still disabled, because a non-null
  // `busyPack` blocks them all.
  const isPaying = busyPack?.channel === channel && busyPack.id === id;
  return html`
    <button
      type="button"
      class="coin-pack"
      aria-label=${translate("add_balance.bazaar_pack_aria", {
        amount: inLocalDigits(String(coins)),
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
