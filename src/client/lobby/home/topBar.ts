/*
 * Renders the home screen's top bar as Lit templates: a menu button, then two groups of page
 * buttons with the logo between them. The page buttons carry their page in `data-page` and have no
 * click listener of their own, while the logo calls `showPage` directly. The news flags pass
 * through the groups and end as coloured dots on single buttons.
 */
import { html, nothing } from "lit";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { showPage } from "../../foundation/showPage";
import { staticAssetUrl } from "../../foundation/staticAssets";
import { translate } from "../../foundation/text/translate";
import { type IconName, icon } from "../../kit/icons";

/** What the player should look at. */
export interface TopBarNews {
  /**
   * Puts an amber dot on the events button, which has no effect while that feature is turned off.
   */
  events: boolean;
  /**
   * Puts a red dot on the account button.
   */
  duels: boolean;
}

interface NavButton {
  iconName: IconName;
  pageId: string;
  labelKey: string;
  /**
   * False is allowed so that callers can write `flag && "amber"`.
   */
  dot?: "red" | "amber" | false;
}

/** The way to every page on windows that are too narrow for the bar of a desktop. */
export function renderTopBar(news: TopBarNews) {
  return html`
    <header class="home-top-bar">
      ${renderMenuButton()} ${renderFirstGroup(news)} ${renderLogo()} ${renderSecondGroup(news)}
    </header>
  `;
}

/** The page's own script opens the menu. */
function renderMenuButton() {
  // Lit updates only bound values when it renders again, so the fixed `aria-expanded` keeps what a
  // script sets on the element later.
  return html`
    <button
      type="button"
      id="hamburger-btn"
      class="home-nav-button landscape:hidden"
      data-i18n-aria-label="main.menu"
      data-i18n-title="main.menu"
      aria-label=${translate("main.menu")}
      aria-controls="sidebar-menu"
      aria-haspopup="dialog"
      aria-expanded="false"
    >
      ${icon("menu", "size-6")}
    </button>
  `;
}

function renderFirstGroup(news: TopBarNews) {
  // A self-hosted site can turn off leaderboards and events, and their buttons are then left out
  // entirely.
  return html`
    ${renderNavButton({ iconName: "store", pageId: "page-item-store", labelKey: "main.store" })}
    ${
      isSelfHostFeatureOff("leaderboards")
        ? nothing
        : renderNavButton({
            iconName: "podium",
            pageId: "page-leaderboard",
            labelKey: "main.leaderboard",
          })
    }
    ${
      isSelfHostFeatureOff("events")
        ? nothing
        : renderNavButton({
            iconName: "events",
            pageId: "page-events",
            labelKey: "main.events",
            dot: news.events && "amber",
          })
    }
    <header-wallet-chip class="min-w-0"></header-wallet-chip>
  `;
}

function renderSecondGroup(news: TopBarNews) {
  return html`
    ${renderNavButton({
      iconName: "account",
      pageId: "page-account",
      labelKey: "main.account",
      dot: news.duels && "red",
    })}
    ${renderNavButton({ iconName: "settings", pageId: "page-settings", labelKey: "main.settings" })}
    ${renderNavButton({ iconName: "question", pageId: "page-help", labelKey: "main.help" })}
  `;
}

function renderNavButton({ iconName, pageId, labelKey, dot }: NavButton) {
  // The text key stays in the `data-i18n` attributes next to its translation. An amber dot also
  // marks the whole button as `calling`, but a red one does not.
  return html`
    <button
      type="button"
      class="nav-menu-item home-nav-button ${dot === "amber" ? "calling" : ""}"
      data-page=${pageId}
      data-i18n-aria-label=${labelKey}
      data-i18n-title=${labelKey}
      title=${translate(labelKey)}
      aria-label=${translate(labelKey)}
    >
      ${icon(iconName, "size-6")} ${dot ? html`<span class="home-nav-dot ${dot}"></span>` : nothing}
    </button>
  `;
}

function renderLogo() {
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
