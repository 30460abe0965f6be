import { html, nothing } from "lit";
import { customElement } from "lit/decorators.js";
import { translate } from "../../foundation/text/translate";
import { NavBar } from "./NavBar";
import { type NavIconName, renderNavIcon } from "./navIcons";
import "./HeaderWalletChip";

/** The menu of narrow windows, in the drawer at their side. */
@customElement("mobile-nav-bar")
export class MobileNavBar extends NavBar {
  override render() {
    const { notifications } = this;
    return html`
      <nav class="app-mobile-nav-drawer" aria-label=${translate("main.menu")}>
        ${this.renderHome(html`<span class="game-version-display"></span>`)}
        <div class="no-crazygames flex flex-col gap-2">
          ${this.renderItem({
            pageId: "page-item-store",
            labelKey: "main.store",
            icon: pictureOf("store"),
            dot: notifications.showStoreDot() && "red",
            onClick: notifications.onStoreClick,
            isLabelled: true,
          })}
          ${this.renderItem({
            pageId: "page-leaderboard",
            labelKey: "main.leaderboard",
            icon: pictureOf("leaderboard"),
            capability: "leaderboards",
            isLabelled: true,
          })}
          ${this.renderItem({
            pageId: "page-events",
            labelKey: "main.events",
            icon: pictureOf("events"),
            dot: this.eventsAttention && "amber",
            capability: "events",
            isLabelled: true,
          })}
          <header-wallet-chip></header-wallet-chip>
        </div>
        <button
          type="button"
          class="nav-menu-item nav-item nav-account ${this.activeClass("page-account")}"
          data-page="page-account"
        >
          ${translate("main.account")} ${this.duelBadgeCount > 0 ? this.renderDot("red") : nothing}
        </button>
        <div class="flex justify-center gap-6">
          ${this.renderItem({
            pageId: "page-settings",
            labelKey: "main.settings",
            icon: pictureOf("settings", "size-12"),
          })}
          ${this.renderItem({
            pageId: "page-help",
            labelKey: "main.help",
            icon: pictureOf("help", "size-12"),
            dot: notifications.showHelpDot() && "yellow",
            onClick: notifications.onHelpClick,
          })}
        </div>
        <official-channel-links></official-channel-links>
      </nav>
    `;
  }
}

const pictureOf = (name: NavIconName, size = "size-[2.9rem]") => renderNavIcon(name, size, true);

declare global {
  interface HTMLElementTagNameMap {
    "mobile-nav-bar": MobileNavBar;
  }
}
