import { html, nothing } from "lit";
import { classMap } from "lit/directives/class-map.js";
import type { ParityCapability } from "../../../protocol/site/runtimeAuthConfig";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { translate } from "../../foundation/text/translate";
import type { NavNotificationController } from "./NavNotificationController";
import { renderNavIcon } from "./navIcons";

type DotColor = "red" | "amber" | "yellow";

interface NavItem {
  pageId: string;
  /** The server has to offer it. */
  capability?: ParityCapability;
  /** The player should look at it. */
  dot?(news: NavNotificationController): DotColor | false;
  onClick?(news: NavNotificationController): void;
}

/** What every menu of the page leads to. The names are those of the icons and of the labels. */
const items = {
  store: {
    pageId: "page-item-store",
    dot: (news) => news.showStoreDot() && "red",
    onClick: (news) => void news.onStoreClick(),
  },
  leaderboard: { pageId: "page-leaderboard", capability: "leaderboards" },
  events: {
    pageId: "page-events",
    capability: "events",
    dot: (news) => news.eventsAttention && "amber",
  },
  account: { pageId: "page-account", dot: (news) => news.duelBadgeCount > 0 && "red" },
  settings: { pageId: "page-settings" },
  help: {
    pageId: "page-help",
    dot: (news) => news.showHelpDot() && "yellow",
    onClick: (news) => news.onHelpClick(),
  },
} satisfies Record<string, NavItem>;

export type NavItemName = keyof typeof items;

export interface NavItemLook {
  iconSize: string;
  /** The label stands beside the icon. */
  isLabelled?: boolean;
  /** Where the player is, in a menu that shows it. */
  currentPageId?: string;
}

/** The page router follows a click on it by `data-page`. */
export function renderNavItem(
  name: NavItemName,
  news: NavNotificationController,
  { iconSize, isLabelled, currentPageId }: NavItemLook,
) {
  const { pageId, capability, dot, onClick }: NavItem = items[name];
  if (capability && isSelfHostFeatureOff(capability)) return nothing;
  const label = translate(`main.${name}`);
  const color = dot?.(news);
  const isActive = pageId === currentPageId;
  return html`
    <button
      type="button"
      class="nav-menu-item nav-item ${classMap({ calling: color === "amber", active: isActive })}"
      data-page=${pageId}
      title=${label}
      aria-label=${label}
      aria-current=${isActive ? "page" : nothing}
      @click=${() => onClick?.(news)}
    >
      ${renderNavIcon(name, iconSize, true)} ${isLabelled ? html`<span>${label}</span>` : nothing}
      ${color ? renderDot(color) : nothing}
    </button>
  `;
}

export function renderDot(color: DotColor) {
  return html`<span class="nav-dot ${color}"></span>`;
}
