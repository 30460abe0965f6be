import { html, LitElement, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import { fetchWalletMeCached } from "../../api/services/wallet";
import { showPage } from "../../foundation/showPage";
import { localizeDigits } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { renderNavIcon } from "./navIcons";

/** A player who switches between windows comes back more often than coins do. */
const restMs = 2000;

/** How many coins the player has, and the way to more. */
@customElement("header-wallet-chip")
export class HeaderWalletChip extends LitElement {
  @state() private balance: number | null = null;
  @state() private loading = true;
  /** The last attempt failed, and another one may help. */
  @state() private error = false;
  private lastVisRefreshAt = 0;
  private sessionRecoveryFailed = false;
  private listeners?: AbortController;

  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    this.listeners = new AbortController();
    const options = { signal: this.listeners.signal };
    const refresh = () => void this.refresh();
    const refreshAfterRecovery = ({ type }: Event) => {
      this.sessionRecoveryFailed = type === "network-recovery-failed";
      refresh();
    };
    for (const name of ["userMeResponse", "wallet-refresh-requested"]) {
      document.addEventListener(name, refresh, options);
    }
    for (const name of ["network-recovered", "session-recovered", "network-recovery-failed"]) {
      document.addEventListener(name, refreshAfterRecovery, options);
    }
    document.addEventListener("visibilitychange", this.refreshOnReturn, options);
    window.addEventListener("focus", this.refreshOnReturn, options);
    refresh();
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.listeners?.abort();
  }

  private readonly refreshOnReturn = (): void => {
    const now = Date.now();
    if (document.hidden || now - this.lastVisRefreshAt < restMs) return;
    this.lastVisRefreshAt = now;
    void this.refresh();
  };

  async refresh(): Promise<void> {
    if (!this.isConnected) return;
    this.loading = true;
    this.error = false;
    const result = await fetchWalletMeCached();
    if (!this.isConnected) return;
    this.loading = false;
    this.balance = result.ok ? result.wallet.balance : null;
    this.error = !result.ok && (result.reason !== "no_auth" || this.sessionRecoveryFailed);
  }

  private readonly handleClick = (): void => {
    if (this.error) void this.refresh();
    else showPage("page-add-balance");
  };

  /** A balance that is known stays, so that nothing flickers whenever the player comes back. */
  private get text(): string {
    if (this.balance !== null) {
      return localizeDigits(String(this.balance), document.documentElement.lang || "en");
    }
    return this.error ? "—" : translate("wallet.loading") || "…";
  }

  override render() {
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
        <span class="min-w-0 truncate">${this.text}</span>
      </button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "header-wallet-chip": HeaderWalletChip;
  }
}
