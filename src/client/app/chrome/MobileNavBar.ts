/*
 * Arranges the shared menu pieces as a column for the drawer. Unlike the wide bar, it passes the
 * label flag for the start items, and its account button is plain text without the ids that
 * outside code looks up. The end items sit in one row, with a size of their own and without that
 * flag.
 */
import { html } from "lit";
import { customElement } from "lit/decorators.js";
import { translate } from "../../foundation/text/translate";
import { NavBar } from "./NavBar";
import "./HeaderWalletChip";

const iconSize = "size-[2.9rem]";

/** The menu of narrow windows, in the drawer at the side. */
@customElement("mobile-nav-bar")
export class MobileNavBar extends NavBar {
  override render() {
    return html`
      <nav class="app-mobile-nav-drawer" aria-label=${translate("main.menu")}>
        ${this.renderHome()}
        <div class="no-crazygames flex flex-col gap-1">
          ${this.renderItems("start", iconSize, true)}
          <header-wallet-chip class="mt-2"></header-wallet-chip>
        </div>
        <button type="button" class="nav-menu-item nav-item nav-account" data-page="page-account">
          ${translate("main.account")} ${this.renderDuelDot()}
        </button>
        <div class="flex justify-center gap-6">${this.renderItems("end", "size-12")}</div>
        <official-channel-links></official-channel-links>
      </nav>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "mobile-nav-bar": MobileNavBar;
  }
}
