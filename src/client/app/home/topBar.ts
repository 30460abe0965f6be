/*
 * Lays out the top bar in a fixed order: menu button, start items, wallet, logo, account items and
 * end items. The items come from `renderNavItems`, which gets the notification controller along
 * with the place.
 */
import { html } from "lit";
import { showPage } from "../../foundation/showPage";
import { staticAssetUrl } from "../../foundation/staticAssets";
import { translate } from "../../foundation/text/translate";
import type { NavNotificationController } from "../chrome/NavNotificationController";
import { renderNavIcon } from "../chrome/navIcons";
import { renderNavItems } from "../chrome/navItems";
import type { MenuPlace } from "../pages";
import "../chrome/HeaderWalletChip";

/** The menu at the top of the home screen, in windows too narrow for `DesktopNavBar`. */
export function renderTopBar(notifications: NavNotificationController) {
  // Start and end items use the default icon size, while the account items ask for 2.55rem instead
  // of 2.35rem.
  const items = (place: MenuPlace, iconSize = "size-[2.35rem]") =>
    renderNavItems(place, notifications, { iconSize });
  return html`
    <header class="home-top-bar">
      ${renderMenuButton()} ${items("start")}
      <header-wallet-chip class="min-w-0"></header-wallet-chip>
      ${renderLogo()} ${items("account", "size-[2.55rem]")} ${items("end")}
    </header>
  `;
}

/** A script in `index.html` handles the click and opens the menu. */
function renderMenuButton() {
  // Lit writes attributes without expressions only when it creates the button, so a later change
  // to `aria-expanded` by a script survives a redraw.
  return html`
    <button
      type="button"
      id="hamburger-btn"
      class="nav-item landscape:hidden"
      title=${translate("main.menu")}
      aria-label=${translate("main.menu")}
      aria-controls="sidebar-menu"
      aria-haspopup="dialog"
      aria-expanded="false"
    >
      ${renderNavIcon("menu", "size-[2.5rem]", true)}
    </button>
  `;
}

function renderLogo() {
  // The label of the button takes precedence over the `alt` text of the image, so screen readers
  // announce the destination.
  return html`
    <button
      type="button"
      class="home-logo"
      aria-label=${translate("main.home")}
      @click=${() => showPage("page-play")}
    >
      <img
        src=${staticAssetUrl("/resources/images/QuellmarkLogoWhite.webp")}
        alt="Quellmark"
        draggable="false"
      />
    </button>
  `;
}
