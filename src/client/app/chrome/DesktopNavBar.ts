/*
 * Lays out the wide menu: start items and coins on one side, home in the middle, account and end
 * items on the other. The base class supplies the items, the current page and the dots, so this
 * class decides just their arrangement and size. The account button differs, because code outside
 * the component fills it in.
 */
import { html } from "lit";
import { customElement } from "lit/decorators.js";
import { translate } from "../../foundation/text/translate";
import { NavBar } from "./NavBar";
import { renderNavIcon } from "./navIcons";
import "./HeaderWalletChip";

const iconSize = "size-[2.65rem]";

/** The menu across the top of wide windows. */
@customElement("desktop-nav-bar")
export class DesktopNavBar extends NavBar {
  override render() {
    return html`
      <nav class="desktop-nav" aria-label=${translate("main.menu")}>
        <div class="no-crazygames nav-group">
          ${this.renderItems("start", iconSize)}
          <header-wallet-chip></header-wallet-chip>
        </div>
        ${this.renderHome()}
        <div class="no-crazygames nav-group justify-end">
          ${this.renderAccount()} ${this.renderItems("end", iconSize)}
        </div>
      </nav>
    `;
  }

  /** `updateNavAccountButton` finds these elements by their ids, then fills and shows them. */
  private renderAccount() {
    // Until that code runs, the avatar and the mail badge are hidden and the person icon shows.
    // The classes it changes are fixed text in this template, not bindings, so a later render by
    // Lit does not reset them. The lookup by id works because the base class renders without a
    // shadow root.
    return html`
      <button
        type="button"
        id="nav-account-button"
        class="nav-menu-item nav-item nav-account"
        data-page="page-account"
        title=${translate("main.account")}
      >
        <img
          id="nav-account-avatar"
          class="hidden size-[2.35rem] rounded-full"
          alt=${translate("main.discord_avatar_alt")}
          referrerpolicy="no-referrer"
        />
        <span id="nav-account-person-icon">${renderNavIcon("account", "size-[2.35rem]", true)}</span>
        <span id="nav-account-email-badge" class="nav-email-badge hidden">
          ${renderNavIcon("mail", "size-[0.625rem]", true)}
        </span>
        <span id="nav-account-signin-text" data-i18n="main.sign_in"></span>
        ${this.renderDuelDot()}
      </button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "desktop-nav-bar": DesktopNavBar;
  }
}
