/*
 * Holds what both menus share: the current page, the notification dots, and the templates for
 * items, home button and duel dot. Subclasses write render and place these pieces. A new page id
 * or an update requested by the notification controller draws the menu again. The home button
 * handles no click itself and just names its page in data-page.
 */
import { html, LitElement, nothing } from "lit";
import { state } from "lit/decorators.js";
import { staticAssetUrl } from "../../foundation/staticAssets";
import { translate } from "../../foundation/text/translate";
import { onWindow } from "../../kit/pageListeners";
import type { MenuPlace } from "../pages";
import { NavNotificationController } from "./NavNotificationController";
import { renderDot, renderNavItems } from "./navItems";

/** The shared base of the menus for wide and for narrow windows. */
export abstract class NavBar extends LitElement {
  @state() protected currentPageId = "page-play";
  /**
   * Registers itself with this element, so its document listeners come and go with the menu.
   */
  protected readonly notifications = new NavNotificationController(this);

  override createRenderRoot(): this {
    // Without a shadow root, the page's styles and element lookups reach the buttons.
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    // A page may have opened before this menu was attached, and its event would then have been
    // missed.
    this.currentPageId = window.currentPageId ?? "page-play";
  }

  @onWindow("showPage")
  handlePage({ detail }: WindowEventMap["showPage"]): void {
    this.currentPageId = detail;
  }

  protected renderItems(place: MenuPlace, iconSize: string, isLabelled = false) {
    const { notifications, currentPageId } = this;
    return renderNavItems(place, notifications, { iconSize, isLabelled, currentPageId });
  }

  protected renderDuelDot() {
    // The dot shows that challenges wait, not how many.
    return this.notifications.duelBadgeCount > 0 ? renderDot("red") : nothing;
  }

  protected renderHome() {
    return html`
      <button
        type="button"
        class="nav-menu-item nav-home ${this.currentPageId === "page-play" ? "active" : ""}"
        data-page="page-play"
        title=${translate("main.home")}
        aria-label=${translate("main.home")}
      >
        <img
          src=${staticAssetUrl("/resources/images/QuellmarkLogoWhite.webp")}
          alt="Quellmark"
          draggable="false"
        />
        <span class="game-version-display"></span>
      </button>
    `;
  }
}
