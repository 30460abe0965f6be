/*
 * Keeps a coin balance up to date in a small button. Mounting, returning to the window, recovery
 * events, wallet events and the retry timer all lead to refresh, which asks for the wallet and
 * sets the balance, loading and error states. Those states decide the text and what a click does:
 * retry after an error, otherwise open the page for adding coins.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import { fetchWalletMeCached } from "../../api/services/wallet";
import { showPage } from "../../foundation/showPage";
import { localizeDigits } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { onDocument, onWindow } from "../../kit/pageListeners";
import { mayOpenPage } from "../navigation/leavePage";
import { renderNavIcon } from "./navIcons";

/** Players who switch between windows often would otherwise send a request each time. */
const minReturnRefreshMs = 2000;
const retryMs = 10_000;

/** Shows the player's coins. A click opens the page that sells more. */
@customElement("header-wallet-chip")
export class HeaderWalletChip extends LitElement {
  /**
   * Null means that no balance is known, either before the first answer or after a failed one.
   */
  @state() private balance: number | null = null;
  @state() private loading = true;
  /** The last request failed, and a retry may help. */
  @state() private error = false;
  /**
   * Counts only refreshes caused by a return to the window; the others are not held back by it.
   */
  private lastVisRefreshAt = 0;
  /**
   * Tells whether the latest recovery event was a failure, which makes a missing sign-in count as
   * an error.
   */
  private sessionRecoveryFailed = false;
  private retryTimer?: ReturnType<typeof setTimeout>;

  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    void this.refresh();
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    clearTimeout(this.retryTimer);
  }

  @onDocument("network-recovered", "session-recovered", "network-recovery-failed")
  refreshAfterRecovery({ type }: Event): void {
    this.sessionRecoveryFailed = type === "network-recovery-failed";
    void this.refresh();
  }

  @onDocument("visibilitychange")
  @onWindow("focus")
  refreshOnReturn(): void {
    const now = Date.now();
    // One return can fire both visibilitychange and focus, and the time check turns them into a
    // single refresh.
    if (document.hidden || now - this.lastVisRefreshAt < minReturnRefreshMs) return;
    this.lastVisRefreshAt = now;
    void this.refresh();
  }

  @onDocument("userMeResponse", "wallet-refresh-requested", "wallet-loaded")
  async refresh(): Promise<void> {
    if (!this.isConnected) return;
    this.loading = true;
    this.error = false;
    const result = await fetchWalletMeCached();
    // The element may have left the page during the request. Without this second check, a failure
    // would start a timer after disconnectedCallback had already done its clearing.
    if (!this.isConnected) return;
    this.loading = false;
    this.balance = result.ok ? result.wallet.balance : null;
    // A missing sign-in alone is no error: the chip keeps its waiting text and sets no timer.
    this.error = !result.ok && (result.reason !== "no_auth" || this.sessionRecoveryFailed);
    // Refreshes can overlap, so the old timer is cleared first and at most one stays pending.
    clearTimeout(this.retryTimer);
    if (this.error) this.retryTimer = setTimeout(() => void this.refresh(), retryMs);
  }

  private readonly handleClick = (): void => {
    if (this.error) void this.refresh();
    else if (mayOpenPage("page-add-balance")) showPage("page-add-balance");
  };

  /** During a refresh the old balance stays, so that the text does not flicker. */
  private get text(): string {
    // Compared with null because 0 is a real balance that has to be shown.
    if (this.balance !== null) {
      return localizeDigits(String(this.balance), document.documentElement.lang || "en");
    }
    return this.error ? "—" : translate("wallet.loading") || "…";
  }

  override render() {
    const isWaiting = this.balance === null && !this.error;
    return html`
      <button
        type="button"
        class="wallet-chip"
        title=${translate(this.error ? "wallet.retry" : "add_balance.open_panel")}
        aria-label=${translate("add_balance.open_panel")}
        aria-busy=${this.loading || nothing}
        @click=${this.handleClick}
      >
        ${renderNavIcon("coin", "size-4")}
        <span class="min-w-0 truncate ${isWaiting ? "wallet-chip-wait" : ""}">${this.text}</span>
      </button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "header-wallet-chip": HeaderWalletChip;
  }
}
