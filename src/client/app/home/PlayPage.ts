/*
 * Draws the home screen: the top bar, an optional announcement banner and the choice of game
 * modes. A document event brings the current banner into reactive state, and this redraws the
 * page. The notification controller belongs to this element and is passed to the top bar for its
 * menu items.
 */
import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { Announcement } from "../../../protocol/services/announcements";
import { isCheckoutAvailable } from "../../foundation/page/runtimeConfig";
import { onDocument } from "../../kit/pageListeners";
import { HomeElement } from "../../lobby/home/HomeElement";
import { NavNotificationController } from "../chrome/NavNotificationController";
import { renderAnnouncementBanner } from "./announcementBanner";
import { renderTopBar } from "./topBar";
import "../../account/name/UsernameInput";
import "../../lobby/home/GameModeSelector";

/** The home screen. */
@customElement("play-page")
export class PlayPage extends HomeElement {
  protected override readonly renderRootClass = "play-page-render-root";

  private readonly notifications = new NavNotificationController(this);
  /**
   * `undefined` until the first event arrives. Like `null`, it draws no banner.
   */
  @state() private bannerAnnouncement?: Announcement | null;

  @onDocument("announcement-feed-update")
  handleAnnouncements({ detail }: DocumentEventMap["announcement-feed-update"]): void {
    this.bannerAnnouncement = detail.banner;
  }

  override render() {
    // `token-login` is hidden by an attribute rather than left out, so it stays in the document
    // without a checkout. The name input stays there too, but `inert` keeps it out of the focus
    // order.
    return html`
      <token-login class="absolute z-10" ?hidden=${!isCheckoutAvailable()}></token-login>
      ${renderTopBar(this.notifications)}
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
