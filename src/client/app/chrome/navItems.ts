import { html, nothing } from "lit";
import { classMap } from "lit/directives/class-map.js";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { translate } from "../../foundation/text/translate";
import { type MenuPlace, pages } from "../pages";
import type { NavNotificationController } from "./NavNotificationController";
import { type NavPictureName, renderNavIcon } from "./navIcons";

type DotColor = "red" | "amber" | "yellow";

/** When a menu item gets a dot, and how a click on the item removes the dot. */
interface DotRule {
  dot(notifications: NavNotificationController): DotColor | false;
  onClick?(notifications: NavNotificationController): void;
}

const dotRules: Partial<Record<NavPictureName, DotRule>> = {
  store: {
    dot: (notifications) => notifications.showStoreDot() && "red",
    onClick: (notifications) => void notifications.onStoreClick(),
  },
  events: { dot: (notifications) => notifications.eventsAttention && "amber" },
  account: { dot: (notifications) => notifications.duelBadgeCount > 0 && "red" },
  help: {
    dot: (notifications) => notifications.showHelpDot() && "yellow",
    onClick: (notifications) => notifications.onHelpClick(),
  },
};

export interface NavItemLook {
  iconSize: string;
  /** Shows the label beside the icon. */
  isLabelled?: boolean;
  /** The open page, for menus that highlight its item. */
  currentPageId?: string;
}

/** The menu items of all pages that have this place in the menus. */
export function renderNavItems(
  place: MenuPlace,
  notifications: NavNotificationController,
  look: NavItemLook,
) {
  return Object.values(pages).map(({ id, menu, needs }) => {
    if (!id || menu?.place !== place) return nothing;
    if (needs && isSelfHostFeatureOff(needs.capability)) return nothing;
    return renderNavItem(id, menu.name, notifications, look);
  });
}

/** On a click, the page router opens the page named in `data-page`. */
function renderNavItem(
  pageId: string,
  name: NavPictureName,
  notifications: NavNotificationController,
  { iconSize, isLabelled, currentPageId }: NavItemLook,
) {
  const label = translate(`main.${name}`);
  const rule = dotRules[name];
  const color = rule?.dot(notifications);
  const isActive = pageId === currentPageId;
  return html`
    <button
      type="button"
      class="nav-menu-item nav-item ${classMap({ calling: color === "amber", active: isActive })}"
      data-page=${pageId}
      title=${label}
      aria-label=${label}
      aria-current=${isActive ? "page" : nothing}
      @click=${() => rule?.onClick?.(notifications)}
    >
      ${renderNavIcon(name, iconSize, true)} ${isLabelled ? html`<span>${label}</span>` : nothing}
      ${color ? renderDot(color) : nothing}
    </button>
  `;
}

export function renderDot(color: DotColor) {
  return html`<span class="nav-dot ${color}"></span>`;
}
