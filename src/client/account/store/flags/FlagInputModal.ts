/*
 * Lets the player search, pick and buy flags on a page of its own. Opening it loads the account
 * and, with a linked account, the wallet; both decide what the grid offers and which chip stands
 * in the title. A pick stores the flag, announces it and closes the page. A purchase runs first
 * through the wallet, then loads the player again and ends in the same pick.
 */
import { html } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import type { UserMeResponse } from "../../../../protocol/services/account";
import { getUserMeCached, hasLinkedAccount } from "../../../api/services/userMe";
import { fetchWalletMeCached } from "../../../api/services/wallet";
import { showPage } from "../../../foundation/showPage";
import { translate } from "../../../foundation/text/translate";
import { BaseModal } from "../../../kit/modal/BaseModal";
import { renderBalanceChip, renderSignInChip } from "../accountChip";
import { buyWithCoins } from "../buyWithCoins";
import { renderFlagGrid, renderFlagSearch } from "./flagGrid";
import { selectFlag } from "./selectedFlag";

/** A page with flags only, for use without the store. */
@customElement("flag-input-modal")
export class FlagInputModal extends BaseModal {
  protected override readonly rendersOnlyWhenOpen = true;
  @query("#flag-input-modal") readonly modalRef!: HTMLElement | null;
  @state() private search = "";
  @state() private canSelectAllFlags = false;
  @state() private userMe: UserMeResponse | false = false;
  /**
   * Null without a linked account or after a failed wallet request. The balance chip is then left
   * out.
   */
  @state() private walletBalance: number | null = null;
  /**
   * The code of the flag being bought, or null. It locks buyFlag and disables the buy buttons in
   * the grid.
   */
  @state() private purchasing: string | null = null;

  protected override async onOpen(): Promise<void> {
    await this.loadPlayer();
  }

  private async loadPlayer(): Promise<void> {
    this.userMe = await getUserMeCached();
    this.canSelectAllFlags = hasLinkedAccount(this.userMe);
    // The wallet is requested only for a linked account, so this must follow the account request.
    const result = this.canSelectAllFlags ? await fetchWalletMeCached() : null;
    this.walletBalance = result?.ok ? result.wallet.balance : null;
  }

  private readonly handleSearch = ({ target }: Event): void => {
    this.search = (target as HTMLInputElement).value;
  };

  /**
   * Sends the event from this element, from which it bubbles up to listeners on the window.
   */
  setFlag(code: string): void {
    selectFlag(this, code);
  }

  private readonly pickFlag = (code: string): void => {
    this.setFlag(code);
    // A purchase can end after the player has closed the page. The flag is still selected then,
    // but there is nothing left to close.
    if (this.isModalOpen) this.close();
  };

  readonly buyFlag = async (code: string): Promise<void> => {
    // Set before the first await, the field stops a second click even if the buttons have not been
    // rendered as disabled yet.
    if (this.purchasing !== null) return;
    this.purchasing = code;
    try {
      const purchase = await buyWithCoins({ kind: "flag", flagCode: code });
      if (!purchase.ok) {
        alert(purchase.message);
        return;
      }
      // Updates the ownership and the balance shown here before the new flag is selected.
      await this.loadPlayer();
      this.pickFlag(code);
    } finally {
      // Runs after success, refusal and exceptions alike. Otherwise one failed purchase would
      // block all later ones until the element is replaced.
      this.purchasing = null;
    }
  };

  private readonly signIn = (): void => {
    this.close({ restorePlayPage: false });
    showPage("page-account");
  };

  override render() {
    return this.renderPage(
      { title: translate("flag_input.title"), rightContent: this.renderAccount() },
      html`
        <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-3 lg:p-6">
          ${renderFlagSearch(this.search, this.handleSearch)}
          ${renderFlagGrid({
            search: this.search,
            userMe: this.userMe,
            purchasing: this.purchasing,
            onPickFree: this.pickFlag,
            onBuy: this.buyFlag,
            onSignIn: this.signIn,
          })}
        </div>
      `,
      { id: "flag-input-modal" },
    );
  }

  private renderAccount() {
    return this.canSelectAllFlags
      ? renderBalanceChip(this.walletBalance)
      : renderSignInChip("flag_input.sign_in_first", this.signIn);
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "flag-input-modal": FlagInputModal;
  }
}
