import { html, LitElement, nothing, type TemplateResult } from "lit";
import { state } from "lit/decorators.js";
import type { ParityCapability } from "../../../protocol/site/runtimeAuthConfig";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { staticAssetUrl } from "../../foundation/staticAssets";
import { translate } from "../../foundation/text/translate";
import { NavNotificationController } from "./NavNotificationController";

export interface NavItem {
  pageId: string;
  labelKey: string;
  icon: TemplateResult;
  /** The player should look at it. */
  dot?: DotColor | false;
  onClick?: () => void;
  /** The server has to offer it. */
  capability?: ParityCapability;
  /** The label stands beside the icon. */
  isLabelled?: boolean;
}

type DotColor = "red" | "amber" | "yellow";

/** What both menus have in common. The page router follows their items by `data-page`. */
export abstract class NavBar extends LitElement {
  @state() protected eventsAttention = false;
  @state() protected duelBadgeCount = 0;
  @state() private currentPageId = "page-play";
  protected readonly notifications = new NavNotificationController(this);

  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    this.currentPageId = window.currentPageId ?? "page-play";
    window.addEventListener("showPage", this.handlePage);
    document.addEventListener("events-nav-attention", this.handleEvents);
    document.addEventListener("duel-inbox-badge", this.handleDuels);
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    window.removeEventListener("showPage", this.handlePage);
    document.removeEventListener("events-nav-attention", this.handleEvents);
    document.removeEventListener("duel-inbox-badge", this.handleDuels);
  }

  private readonly handlePage = ({ detail }: WindowEventMap["showPage"]): void => {
    this.currentPageId = detail;
  };

  private readonly handleEvents = ({ detail }: DocumentEventMap["events-nav-attention"]): void => {
    this.eventsAttention = Boolean(detail?.active);
  };

  private readonly handleDuels = ({ detail }: DocumentEventMap["duel-inbox-badge"]): void => {
    this.duelBadgeCount = detail?.count ?? 0;
  };

  protected renderItem(item: NavItem) {
    const { pageId, labelKey, icon, dot, onClick, capability, isLabelled } = item;
    if (capability && isSelfHostFeatureOff(capability)) return nothing;
    const label = translate(labelKey);
    return html`
      <button
        type="button"
        class="nav-menu-item nav-item ${dot === "amber" ? "calling" : ""} ${this.activeClass(pageId)}"
        data-page=${pageId}
        title=${label}
        aria-label=${label}
        aria-current=${this.activeClass(pageId) ? "page" : nothing}
        @click=${onClick}
      >
        ${icon} ${isLabelled ? html`<span>${label}</span>` : nothing} ${dot ? this.renderDot(dot) : nothing}
      </button>
    `;
  }

  protected activeClass(pageId: string): string {
    return pageId === this.currentPageId ? "active" : "";
  }

  protected renderDot(color: DotColor) {
    return html`<span class="nav-dot ${color}"></span>`;
  }

  protected renderHome(version: TemplateResult) {
    return html`
      <button
        type="button"
        class="nav-menu-item nav-home ${this.activeClass("page-play")}"
        data-page="page-play"
        title=${translate("main.home")}
        aria-label=${translate("main.home")}
        aria-current=${this.activeClass("page-play") ? "page" : nothing}
      >
        <img
          src=${staticAssetUrl("/resources/images/QuellmarkLogoWhite.webp")}
          alt="Quellmark"
          draggable="false"
        />
        ${version}
      </button>
    `;
  }
}
