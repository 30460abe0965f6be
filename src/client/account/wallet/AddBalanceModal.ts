/*
 * Shows a modal page with the coin balance, the daily gift, the referral code and the coin packs
 * of up to three payment channels. Opening it loads the player first and the packs second, because
 * recovering interrupted shop purchases depends on the sign-in. Web payments go to a gateway and
 * shop payments to a CoinShop, but all of them pass through one lock. Later balances come from the
 * shops, the daily claim and a document event, and changing a state field renders the page again.
 */
import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { UserMeResponse, WalletInfo } from "../../../protocol/services/account";
import { isBazaarChannel, isCpsaAllowed, isMyketChannel } from "../../api/config/paymentChannel";
import {
  type CoinPack,
  createCpsaPayment,
  createZarinpalPayment,
  fetchBazaarPacks,
  fetchCpsaPacks,
  fetchMyketPacks,
  fetchZarinpalPacks,
} from "../../api/services/payments";
import { verifyBazaarPurchase, verifyMyketPurchase } from "../../api/services/purchases";
import { fetchReferralMe, type ReferralInfo } from "../../api/services/referral";
import { getUserMeIfKnown, hasLinkedAccount } from "../../api/services/userMe";
import { claimDailyWalletCoins, fetchWalletMeCached } from "../../api/services/wallet";
import { clearUserMeCache } from "../../api/session/accountCache";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { copyText } from "../../foundation/platform/copyText";
import { formatCoins } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { BaseModal } from "../../kit/modal/BaseModal";
import { onDocument } from "../../kit/pageListeners";
import { CoinShop } from "./CoinShop";
import { type Buyer, type PackSection, type PaymentChannel, renderPackSection } from "./packsView";
import { renderInvitation, renderMissingInvitation } from "./referralView";

/** The wallet page: the player's coins, and ways to get more. */
@customElement("add-balance-modal")
export class AddBalanceModal extends BaseModal {
  @state() private isLoading = false;
  @state() private userMe: UserMeResponse | false = false;
  /**
   * Null while the balance is unknown. Then neither the balance nor the daily gift is shown.
   */
  @state() private wallet: WalletInfo | null = null;
  @state() private dailyClaimBusy = false;
  /**
   * False before loading, after a failure and for a signed-out player. The flag below tells a
   * failure from the other cases.
   */
  @state() private referral: ReferralInfo | false = false;
  @state() private referralLoadFailed = false;
  @state() private referralRetryBusy = false;

  @state() private packs: CoinPack[] = [];
  @state() private bazaarPacks: CoinPack[] = [];
  @state() private myketPacks: CoinPack[] = [];
  /** The payment gateway for `packs`. */
  @state() private coinPackGateway: "cpsa" | "zarinpal" = "zarinpal";
  @state() private paymentGatewayUnreachable = false;
  /** The pack that is being paid for. Only one payment can run at a time. */
  @state() private busyPack: Buyer["busyPack"] = null;

  /**
   * Each shop has its own storage key and its own verification, so a purchase stored for one shop
   * is not sent to the service call of the other.
   */
  private readonly bazaar = new CoinShop({
    name: "Bazaar",
    pendingKey: "duskward_pending_bazaar_purchases",
    verify: verifyBazaarPurchase,
    onCredited: (wallet) => this.showWallet(wallet),
  });
  private readonly myket = new CoinShop({
    name: "Myket",
    pendingKey: "duskward_pending_myket_purchases",
    verify: verifyMyketPurchase,
    onCredited: (wallet) => this.showWallet(wallet),
  });

  private get isSignedIn(): boolean {
    return hasLinkedAccount(this.userMe);
  }

  private showWallet(wallet: WalletInfo | null): void {
    this.wallet = wallet;
  }

  /**
   * Keeps the page in step when the wallet is loaded by other code.
   */
  @onDocument("wallet-loaded")
  handleWallet({ detail }: DocumentEventMap["wallet-loaded"]): void {
    this.showWallet(detail);
  }

  protected override async onOpen(): Promise<void> {
    this.isLoading = true;
    try {
      // Has to finish before the packs are loaded, because loadPacks reads isSignedIn, which is
      // derived from the account set here.
      await this.loadPlayer();
      await this.loadPacks();
    } finally {
      this.isLoading = false;
    }
  }

  private async loadPlayer(): Promise<void> {
    // Null or undefined keeps the account from the last time. False is an answer and replaces it.
    this.userMe = (await getUserMeIfKnown()) ?? this.userMe;
    this.referralLoadFailed = false;
    this.referralRetryBusy = false;
    // Clears what an earlier player may have left on the page, since this element can be opened
    // more than once.
    if (!this.isSignedIn) {
      this.wallet = null;
      this.referral = false;
      return;
    }
    const result = await fetchWalletMeCached();
    // A failed balance request does not stop the referral code from loading.
    this.wallet = result.ok ? result.wallet : null;
    await this.loadReferralMe();
  }

  private async loadPacks(): Promise<void> {
    // Starts from empty lists, so packs from the last opening do not stay if a request fails or a
    // channel no longer applies.
    this.packs = [];
    this.bazaarPacks = [];
    this.myketPacks = [];
    this.paymentGatewayUnreachable = false;
    this.coinPackGateway = "zarinpal";

    const cpsa = await fetchCpsaPacks();
    // Three cases: if CPSA answers that it is disabled, the packs come from Zarinpal. If it
    // answers with packs, those are used. If it does not answer properly, the gateway stays "cpsa"
    // with no packs, and the notice appears where CPSA is allowed.
    if (cpsa.ok && !cpsa.enabled) {
      this.packs = await fetchZarinpalPacks();
    } else {
      this.coinPackGateway = "cpsa";
      this.packs = cpsa.ok ? cpsa.packs : [];
      this.paymentGatewayUnreachable = !cpsa.ok && isCpsaAllowed();
    }
    if (isBazaarChannel()) {
      this.bazaarPacks = await fetchBazaarPacks();
      // The packs are set before this step, so they can be shown while old purchases are still
      // being verified.
      if (this.isSignedIn) await this.bazaar.recover();
    }
    if (isMyketChannel()) {
      this.myketPacks = await fetchMyketPacks();
      if (this.isSignedIn) await this.myket.recover();
    }
  }

  readonly onDailyClaim = async (): Promise<void> => {
    if (this.dailyClaimBusy) return;
    this.dailyClaimBusy = true;
    try {
      const claim = await claimDailyWalletCoins();
      // Also after a failure, because only the answer may have been lost.
      dispatchDocumentEvent("wallet-refresh-requested");
      if (!claim.ok) {
        const isClaimed = claim.reason === "already_claimed";
        showMessage(
          translate(isClaimed ? "add_balance.daily_claim_already" : "wallet.daily_claim_fail"),
        );
        return;
      }
      // Shows the balance from the answer at once, without waiting for the refresh requested
      // above.
      this.showWallet(claim.wallet);
      showMessage(translate("wallet.daily_claim_ok"), "green", 3000);
    } finally {
      this.dailyClaimBusy = false;
    }
  };

  async loadReferralMe(): Promise<void> {
    this.referral = await fetchReferralMe();
    // Set only after the answer, so during a retry the flag stays true and the retry button stays
    // on the page.
    this.referralLoadFailed = this.referral === false;
  }

  readonly retryReferralLoad = async (): Promise<void> => {
    if (this.referralRetryBusy) return;
    this.referralRetryBusy = true;
    try {
      await this.loadReferralMe();
    } finally {
      this.referralRetryBusy = false;
    }
  };

  readonly copyReferralCode = async (): Promise<void> => {
    if (!this.referral) return;
    try {
      await copyText(this.referral.code);
      showMessage(translate("common.copied"), "", 2000);
    } catch {
      showMessage(translate("add_balance.copy_failed"), "red", 3000);
    }
  };

  readonly payWebCoinPack = async (packId: string): Promise<void> => {
    // Covers both web gateways. renderPacks hides the web packs under the same condition.
    if (!isCpsaAllowed()) return;
    await this.pay("web", packId, async () => {
      const isCpsa = this.coinPackGateway === "cpsa";
      const payment = await (isCpsa ? createCpsaPayment(packId) : createZarinpalPayment(packId));
      // Three outcomes: no payment could be created, the player has to pay at a URL, or the answer
      // has no URL because the payment is already complete.
      if (!payment) showMessage(translate("add_balance.pack_start_fail"));
      else if ("payUrl" in payment) location.assign(payment.payUrl);
      else await this.showPaidCoins();
    });
  };

  /** Called if the gateway had already received the money. */
  private async showPaidCoins(): Promise<void> {
    clearUserMeCache();
    // Has to come first: this event clears the cached balance.
    dispatchDocumentEvent("wallet-refresh-requested");
    const result = await fetchWalletMeCached();
    // If the balance can't be loaded, the old one stays, and the success message still follows
    // because the money has arrived.
    if (result.ok) this.showWallet(result.wallet);
    showMessage(translate("wallet.purchase_coins_ok"), "green", 5000);
  }

  readonly payBazaarPack = async (packId: string): Promise<void> => {
    if (isBazaarChannel()) await this.pay("bazaar", packId, () => this.bazaar.buy(packId));
  };

  readonly payMyketPack = async (packId: string): Promise<void> => {
    if (isMyketChannel()) await this.pay("myket", packId, () => this.myket.buy(packId));
  };

  private async pay(
    channel: PaymentChannel,
    id: string,
    payment: () => Promise<void>,
  ): Promise<void> {
    // Nothing is awaited between this check and the assignment, so two quick clicks can't both
    // pass. The lock spans the channels: while a web pack is being paid, a Bazaar pack is ignored.
    if (this.busyPack) return;
    this.busyPack = { channel, id };
    try {
      await payment();
    } finally {
      // Also runs if the payment throws, otherwise no pack could be bought until the page is
      // reloaded.
      this.busyPack = null;
    }
  }

  override render() {
    return this.renderPage(
      { title: translate("add_balance.title") },
      html`
        <div class="wallet app-page-scroll">
          <div class="wallet-coins">
            ${this.renderBalance()} ${this.renderDailyClaimSection(this.isSignedIn)}
          </div>
          <div class="wallet-offers">
            ${this.renderReferral()} ${this.renderGatewayNotice()} ${this.renderPacks()}
          </div>
        </div>
      `,
    );
  }

  private renderBalance() {
    // Only while no account is known. When the page is opened again, the known balance stays
    // visible during loading.
    if (this.isLoading && !this.userMe) {
      return html`<p class="wallet-balance" role="status">${translate("wallet.loading")}</p>`;
    }
    if (!this.isSignedIn) {
      return html`<p class="wallet-balance">${translate("add_balance.sign_in_hint")}</p>`;
    }
    if (!this.wallet) return nothing;
    return html`
      <p class="wallet-balance known">
        ${translate("wallet.balance")}: <bdi>${formatCoins(this.wallet.balance)}</bdi>
      </p>
    `;
  }

  private renderDailyClaimSection(isSignedIn: boolean) {
    // The section disappears when a wallet arrives whose dailyClaimAvailable is false, such as the
    // one after a claim.
    if (!isSignedIn || !this.wallet?.dailyClaimAvailable) return nothing;
    return html`
      <section class="app-section-card wallet-gift">
        <div class="grow basis-40">
          <h2 class="wallet-heading">${translate("add_balance.daily_claim_title")}</h2>
          <p class="wallet-hint">${translate("add_balance.daily_claim_hint")}</p>
        </div>
        <button
          type="button"
          class="wallet-button gold"
          ?disabled=${this.dailyClaimBusy}
          @click=${this.onDailyClaim}
        >
          ${translate(this.dailyClaimBusy ? "wallet.loading" : "wallet.daily_claim")}
        </button>
      </section>
    `;
  }

  private renderReferral() {
    return html`
      <section class="app-section-card">
        <h2 class="wallet-heading">${translate("add_balance.referral_title")}</h2>
        <p class="wallet-hint">${translate("add_balance.referral_hint")}</p>
        ${this.isSignedIn ? this.renderReferralCode() : nothing}
      </section>
    `;
  }

  private renderReferralCode() {
    if (this.referral) return renderInvitation(this.referral, this.copyReferralCode);
    // No code and no failure means the request is still running, so there is nothing to offer yet.
    if (!this.referralLoadFailed) return nothing;
    return renderMissingInvitation(this.referralRetryBusy, this.retryReferralLoad);
  }

  private renderGatewayNotice() {
    if (!this.paymentGatewayUnreachable) return nothing;
    return html`
      <section class="app-section-card" role="status">
        <h2 class="wallet-heading">${translate("add_balance.cpsa_title")}</h2>
        <p class="mt-2 text-warn">${translate("add_balance.cpsa_unavailable")}</p>
        <p class="wallet-hint">${translate("add_balance.payment_gateway_unavailable")}</p>
      </section>
    `;
  }

  private renderPacks() {
    const { isSignedIn, busyPack } = this;
    const isCpsa = this.coinPackGateway === "cpsa";
    // The order here is the order on the page. Each entry joins a pack list to the method that
    // pays for it.
    const sections: PackSection[] = [
      {
        channel: "web",
        textKey: isCpsa ? "cpsa" : "cpsa_zarinpal_fallback",
        packs: isCpsaAllowed() ? this.packs : [],
        pay: this.payWebCoinPack,
      },
      { channel: "bazaar", textKey: "bazaar", packs: this.bazaarPacks, pay: this.payBazaarPack },
      { channel: "myket", textKey: "myket", packs: this.myketPacks, pay: this.payMyketPack },
    ];
    // With four web packs and empty lists for both shops, one section remains.
    return sections
      .filter(({ packs }) => packs.length > 0)
      .map((section) => renderPackSection(section, { isSignedIn, busyPack }));
  }
}

/**
 * Gives createElement and querySelector the right element type for this tag name.
 */
declare global {
  interface HTMLElementTagNameMap {
    "add-balance-modal": AddBalanceModal;
  }
}
