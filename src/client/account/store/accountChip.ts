import { html, type TemplateResult } from "lit";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";

/** The number of coins that the player can spend, at the top of the store. */
export function renderBalanceChip(balance: number | null): TemplateResult | undefined {
  if (balance === null) return undefined;
  const text = translate("flag_input.wallet_balance", { amount: balance });
  return html`<span class="store-chip" title=${text}>${text}</span>`;
}

/** Replaces the balance for players without an account. */
export function renderSignInChip(textKey: TextKey, onSignIn: () => void): TemplateResult {
  return html`
    <button type="button" class="store-chip calling" @click=${onSignIn}>
      ${translate(textKey)}
    </button>
  `;
}
