/*
 * Draws one of three things: a notice where ranked matchmaking is switched off, a button to the
 * account page, or a button that asks for the search by a document event. Which button appears
 * depends on the account data in the latest `userMeResponse` event. The element neither requests
 * that data nor opens the search itself.
 */
import { html, LitElement } from "lit";
import { customElement, state } from "lit/decorators.js";
import { hasLinkedAccount } from "../../api/services/userMe";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";
import { onDocument } from "../../kit/pageListeners";

/** Starts the search for a ranked opponent. */
@customElement("matchmaking-button")
export class MatchmakingButton extends LitElement {
  /**
   * Stays false until the first `userMeResponse` arrives, so a player with a linked account may
   * briefly see the button for signing in.
   */
  @state() private isLoggedIn = false;

  override createRenderRoot(): this {
    return this;
  }

  @onDocument("userMeResponse")
  handleUserMe({ detail }: DocumentEventMap["userMeResponse"]): void {
    this.isLoggedIn = hasLinkedAccount(detail);
  }

  private readonly handleLoggedInClick = (): void => dispatchDocumentEvent("open-matchmaking");

  private readonly handleLoggedOutClick = (): void => showPage("page-account");

  override render() {
    // Tested before the account, so that a signed-in player gets the notice instead of a button
    // too.
    if (isSelfHostFeatureOff("rankedMatchmaking")) {
      const refusal = translate("self_host_ui.matchmaking_button_unavailable");
      return html`
        <div class="no-crazygames app-section-card text-center opacity-60" title=${refusal}>
          ${refusal}
        </div>
      `;
    }
    if (!this.isLoggedIn) {
      return html`
        <button type="button" class="no-crazygames o-button wide" @click=${this.handleLoggedOutClick}>
          ${translate("matchmaking_button.login_required")}
        </button>
      `;
    }
    return html`
      <button
        type="button"
        class="no-crazygames o-button wide flex-col"
        title=${translate("matchmaking_modal.title")}
        @click=${this.handleLoggedInClick}
      >
        <span>${translate("matchmaking_button.play_ranked")}</span>
        <span class="text-sm opacity-80">${translate("matchmaking_button.description")}</span>
      </button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "matchmaking-button": MatchmakingButton;
  }
}
