/*
 * Renders the referral part of the wallet: either the code with its rewards, or a message with a
 * retry button if there is no code to show. Both functions only build templates, while copying and
 * loading are left to the callbacks of the caller.
 */
import { html, nothing, type TemplateResult } from "lit";
import type { ReferralInfo } from "../../api/services/referral";
import { translate } from "../../foundation/text/translate";
import { inLocalDigits } from "./packTexts";

/** The player's referral code with its rewards, and a button to copy it. */
export function renderInvitation(
  { code, inviterReward, inviteeReward }: ReferralInfo,
  copy: () => void,
): TemplateResult {
  const rewards = translate("add_balance.referral_rewards_line", {
    inviter_reward: inLocalDigits(String(inviterReward)),
    invitee_reward: inLocalDigits(String(inviteeReward)),
  });
  // One positive reward is enough to show the line, so rewards of 50 and 0 appear together,
  // including the 0. If both are 0, the line is left out.
  return html`
    ${
      inviterReward > 0 || inviteeReward > 0
        ? html`<p class="mt-2 font-bold text-gold">${rewards}</p>`
        : nothing
    }
    <div class="wallet-code">
      <span class="wallet-hint">${translate("add_balance.code_label")}</span>
      <code dir="ltr">${code}</code>
      <button type="button" class="wallet-button" @click=${copy}>
        ${translate("add_balance.copy_code")}
      </button>
    </div>
  `;
}

/** Shown if the referral code could not be loaded. */
export function renderMissingInvitation(isLoading: boolean, retry: () => void): TemplateResult {
  // While a new attempt runs, the button is disabled and shows the loading text, so it can't start
  // a second one.
  return html`
    <p class="mt-3 text-warn">${translate("add_balance.referral_load_failed")}</p>
    <p class="wallet-hint">${translate("add_balance.referral_load_failed_hint")}</p>
    <button type="button" class="wallet-button mt-3" ?disabled=${isLoading} @click=${retry}>
      ${translate(isLoading ? "wallet.loading" : "add_balance.referral_retry")}
    </button>
  `;
}
