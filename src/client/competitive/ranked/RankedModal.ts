/*
 * Shows one card that leads to a ranked 1v1 search, beside disabled cards for planned modes. The
 * card's subtitle depends on the player's account, which is loaded on opening and replaced
 * whenever the document reports a new one; both paths store the account and then call `updateElo`.
 * A click runs the precheck and, if that succeeds, only dispatches `open-matchmaking`, so the
 * search itself is run elsewhere.
 */
import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { UserMeResponse } from "../../../protocol/services/account";
import { getUserMeCached, hasLinkedAccount } from "../../api/services/userMe";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { localNumber } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { BaseModal } from "../../kit/modal/BaseModal";
import { onDocument } from "../../kit/pageListeners";
import { rankedMatchmakingPrecheck } from "./rankedMatchmakingPrecheck";

/** The page with all kinds of ranked matches, including planned ones. */
@customElement("ranked-modal")
export class RankedModal extends BaseModal {
  @state() private elo = "...";
  /**
   * False means that there is no account to show, as before the first load and after a failed one.
   */
  @state() private userMeResponse: UserMeResponse | false = false;
  @state() private errorMessage?: string;

  protected override onOpen(): void {
    void this.load();
  }

  private async load(): Promise<void> {
    // The previous account is kept while loading, so a linked player who opens the page again sees
    // "..." in place of the rating until the answer arrives.
    this.elo = "...";
    this.errorMessage = undefined;
    try {
      this.userMeResponse = await getUserMeCached();
    } catch (error) {
      console.error("Failed to fetch user profile for ranked modal", error);
      // Drops the account of an earlier load, so that the page doesn't combine it with the error.
      this.userMeResponse = false;
      this.errorMessage = translate("map_component.error");
    }
    this.updateElo();
  }

  @onDocument("userMeResponse")
  handleUserMeResponse({ detail }: DocumentEventMap["userMeResponse"]): void {
    // Has to be cleared before `updateElo`, which would otherwise copy the old error into `elo`
    // despite the new account.
    this.errorMessage = undefined;
    this.userMeResponse = detail;
    this.updateElo();
  }

  updateElo(): void {
    const { userMeResponse, errorMessage } = this;
    // Without an error or a linked account, `elo` keeps its old value. That doesn't show, because
    // `standing` then uses the general title.
    if (errorMessage) {
      this.elo = errorMessage;
    } else if (userMeResponse && hasLinkedAccount(userMeResponse)) {
      const elo = userMeResponse.player.leaderboard?.oneVone?.elo;
      // A missing rating and a rating of 0 both give the text for no rating.
      this.elo = elo ? localNumber(elo) : translate("matchmaking_modal.no_elo");
    }
  }

  private readonly handleRanked = async (): Promise<void> => {
    // A refusal needs no handling here, because the precheck itself tells the player the reason.
    const { ok } = await rankedMatchmakingPrecheck();
    // Meanwhile, the player may have left this page.
    if (ok && this.isModalOpen) dispatchDocumentEvent("open-matchmaking");
  };

  override render() {
    const title = translate("mode_selector.ranked_title");
    const soon = translate("mode_selector.coming_soon");
    return this.renderPage(
      { title },
      html`
        <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
          <div class="mx-auto grid max-w-4xl gap-4 sm:grid-cols-2">
            ${this.renderCard(
              translate("mode_selector.ranked_1v1_title"),
              this.standing,
              this.handleRanked,
            )}
            ${this.renderDisabledCard(translate("mode_selector.ranked_2v2_title"), soon)}
            ${this.renderDisabledCard(soon)} ${this.renderDisabledCard(soon)}
          </div>
        </div>
      `,
    );
  }

  /**
   * The error comes first, since a failed load also leaves no linked account and would otherwise
   * look like a player without one.
   */
  private get standing(): string {
    if (this.errorMessage) return this.errorMessage;
    return hasLinkedAccount(this.userMeResponse)
      ? translate("matchmaking_modal.elo", { elo: this.elo })
      : translate("mode_selector.ranked_title");
  }

  private renderCard(title: string, subtitle: string, action: () => void) {
    return html`
      <button type="button" class="ranked-card" @click=${action}>
        ${renderCardTexts(title, subtitle)}
      </button>
    `;
  }

  /**
   * A plain `div` without a click handler, so it can't be focused or pressed like the button of an
   * available mode.
   */
  private renderDisabledCard(title: string, subtitle = "") {
    return html`<div class="ranked-card disabled">${renderCardTexts(title, subtitle)}</div>`;
  }
}

/**
 * An empty subtitle leaves out the second span entirely, as in the two cards whose title is
 * already the "coming soon" text.
 */
function renderCardTexts(title: string, subtitle: string) {
  return html`
    <span class="text-2xl font-bold text-white">${title}</span>
    ${subtitle ? html`<span class="whitespace-pre-line">${subtitle}</span>` : nothing}
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "ranked-modal": RankedModal;
  }
}
