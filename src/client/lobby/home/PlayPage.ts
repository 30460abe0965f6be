/*
 * Draws the home screen from three pieces of reactive state that change only through events on the
 * document. While the element is connected, each handler copies the detail of its event into one
 * field, and Lit then renders again. The render turns these fields into the marks of the top bar
 * and into the announcement banner above the mode selector.
 */
import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { Announcement } from "../../../protocol/services/announcements";
import { isCheckoutAvailable } from "../../foundation/page/runtimeConfig";
import { renderAnnouncementBanner } from "./announcementBanner";
import { HomeElement } from "./HomeElement";
import { renderTopBar } from "./topBar";
import "../../account/name/UsernameInput";
import "./GameModeSelector";

declare global {
  interface DocumentEventMap {
    /** An event is on that the player has not looked at. */
    "events-nav-attention": CustomEvent<{ active: boolean }>;
    /** So many duels wait for an answer. */
    "duel-inbox-badge": CustomEvent<{ count?: number }>;
  }
}

/** The home screen. */
@customElement("play-page")
export class PlayPage extends HomeElement {
  protected override readonly renderRootClass = "play-page-render-root";

  @state() private eventsAttention = false;
  @state() private duelBadgeCount = 0;
  /**
   * Both null and undefined mean that no banner is shown. It is undefined until the first feed
   * event arrives.
   */
  @state() private bannerAnnouncement?: Announcement | null;

  override connectedCallback(): void {
    super.connectedCallback();
    // The handlers are arrow functions in fields, so `this` is the element and
    // disconnectedCallback can remove the very same functions.
    document.addEventListener("events-nav-attention", this.handleEventsAttention);
    document.addEventListener("duel-inbox-badge", this.handleDuelBadge);
    document.addEventListener("announcement-feed-update", this.handleAnnouncements);
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    // The document outlives this element, so a listener left on it would keep the element in
    // memory and go on changing it.
    document.removeEventListener("events-nav-attention", this.handleEventsAttention);
    document.removeEventListener("duel-inbox-badge", this.handleDuelBadge);
    document.removeEventListener("announcement-feed-update", this.handleAnnouncements);
  }

  private readonly handleEventsAttention = ({
    detail,
  }: DocumentEventMap["events-nav-attention"]): void => {
    this.eventsAttention = detail.active;
  };

  private readonly handleDuelBadge = ({ detail }: DocumentEventMap["duel-inbox-badge"]): void => {
    // An event without a count clears the mark, as a count of 0 does.
    this.duelBadgeCount = detail?.count ?? 0;
  };

  private readonly handleAnnouncements = ({
    detail,
  }: DocumentEventMap["announcement-feed-update"]): void => {
    this.bannerAnnouncement = detail.banner;
  };

  override render() {
    // The top bar learns only whether duels wait, not how many.
    return html`
      <token-login class="absolute z-10" ?hidden=${!isCheckoutAvailable()}></token-login>
      ${renderTopBar({ events: this.eventsAttention, duels: this.duelBadgeCount > 0 })}
      <div class="sr-only" aria-hidden="true" inert>
        <username-input id="guest-username-input"></username-input>
      </div>
      ${this.bannerAnnouncement ? renderAnnouncementBanner(this.bannerAnnouncement) : nothing}
      <game-mode-selector></game-mode-selector>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "play-page": PlayPage;
  }
}
