import { html, nothing } from "lit";
import { customElement } from "lit/decorators.js";
import { translate } from "../../foundation/text/translate";
import { NavBar } from "./NavBar";
import { renderNavIcon } from "./navIcons";
import "./HeaderWalletChip";

/** The menu of wide windows, across their top. */
@customElement("desktop-nav-bar")
export class DesktopNavBar extends NavBar {
  override render() {
    const { notifications } = this;
    return html`
      <nav class="desktop-nav" aria-label=${translate("main.menu")}>
        <div class="no-crazygames nav-group">
          ${this.renderItem({
            pageId: "page-item-store",
            labelKey: "main.store",
            icon: pictureOf("store"),
            dot: notifications.showStoreDot() && "red",
            onClick: notifications.onStoreClick,
          })}
          ${this.renderItem({
            pageId: "page-leaderboard",
            labelKey: "main.leaderboard",
            icon: pictureOf("leaderboard"),
            capability: "leaderboards",
          })}
          ${this.renderItem({
            pageId: "page-events",
            labelKey: "main.events",
            icon: pictureOf("events"),
            dot: this.eventsAttention && "amber",
            capability: "events",
          })}
          <header-wallet-chip></header-wallet-chip>
        </div>
        ${this.renderHome(html`<span id="game-version"></span>`)}
        <div class="no-crazygames nav-group justify-end">
          ${this.renderAccount()}
          ${this.renderItem({
            pageId: "page-settings",
            labelKey: "main.settings",
            icon: pictureOf("settings"),
          })}
          ${this.renderItem({
            pageId: "page-help",
            labelKey: "main.help",
            icon: pictureOf("help"),
            dot: notifications.showHelpDot() && "yellow",
            onClick: notifications.onHelpClick,
          })}
        </div>
      </nav>
    `;
  }

  /** Whoever knows the player fills its parts by their ids. */
  private renderAccount() {
    const isActive = this.activeClass("page-account") !== "";
    return html`
      <button
        type="button"
        id="nav-account-button"
        class="nav-menu-item nav-item nav-account"
        data-page="page-account"
        title=${translate("main.account")}
        aria-current=${isActive ? "page" : nothing}
      >
        <img
          id="nav-account-avatar"
          class="hidden size-9 rounded-full"
          alt=${translate("main.discord_avatar_alt")}
          referrerpolicy="no-referrer"
        />
        <span id="nav-account-person-icon">${renderNavIcon("account", "size-[2.35rem]", true)}</span>
        <span id="nav-account-email-badge" class="nav-email-badge hidden">
          ${renderNavIcon("mail", "size-[0.625rem]", true)}
        </span>
        <span id="nav-account-signin-text" .textContent=${translate("main.sign_in")}></span>
        ${this.duelBadgeCount > 0 ? this.renderDot("red") : nothing}
      </button>
    `;
  }
}

const pictureOf = (name: Parameters<typeof renderNavIcon>[0]) =>
  renderNavIcon(name, "size-[2.65rem]", true);

declare global {
  interface HTMLElementTagNameMap {
    "desktop-nav-bar": DesktopNavBar;
  }
}
