import { html, nothing } from "lit";
import { classMap } from "lit/directives/class-map.js";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { translate } from "../../foundation/text/translate";
import { type MenuPlace, pages } from "../pages";
import type { NavNotificationController } from "./NavNotificationController";
import { type NavPictureName, renderNavIcon } from "./navIcons";

type DotColor = "red" | "amber" | "yellow";

/** Why the player should look at a page, and what is to happen when they do. */
interface Call {
  dot(news: NavNotificationController): DotColor | false;
  onClick?(news: NavNotificationController): void;
}

const calls: Partial<Record<NavPictureName, Call>> = {
  store: {
    dot: (news) => news.showStoreDot() && "red",
    onClick: (news) => void news.onStoreClick(),
  },
  events: { dot: (news) => news.eventsAttention && "amber" },
  account: { dot: (news) => news.duelBadgeCount > 0 && "red" },
  help: {
    dot: (news) => news.showHelpDot() && "yellow",
    onClick: (news) => news.onHelpClick(),
  },
};

export interface NavItemLook {
  iconSize: string;
  /** The label stands beside the icon. */
  isLabelled?: boolean;
  /** Where the player is, in a menu that shows it. */
  currentPageId?: string;
}

/** The ways to all pages that have this place in a menu. */
export function renderNavItems(
  place: MenuPlace,
  news: NavNotificationController,
  look: NavItemLook,
) {
  return Object.values(pages).map(({ id, menu, needs }) => {
    if (!id || menu?.place !== place) return nothing;
    if (needs && isSelfHostFeatureOff(needs.capability)) return nothing;
    return renderNavItem(id, menu.name, news, look);
  });
}

/** The page router follows a click on it by `data-page`. */
function renderNavItem(
  pageId: string,
  name: NavPictureName,
  news: NavNotificationController,
  { iconSize, isLabelled, currentPageId }: NavItemLook,
) {
  const label = translate(`main.${name}`);
  const call = calls[name];
  const color = call?.dot(news);
  const isActive = pageId === currentPageId;
  return html`
    <button
      type="button"
      class="nav-menu-item nav-item ${classMap({ calling: color === "amber", active: isActive })}"
      data-page=${pageId}
      title=${label}
      aria-label=${label}
      aria-current=${isActive ? "page" : nothing}
      @click=${() => call?.onClick?.(news)}
    >
      ${renderNavIcon(name, iconSize, true)} ${isLabelled ? html`<span>${label}</span>` : nothing}
      ${color ? renderDot(color) : nothing}
    </button>
  `;
}

export function renderDot(color: DotColor) {
  return html`<span class="nav-dot ${color}"></span>`;
}
