/*
 * Opens a window for the first announcement in the queue whenever that is allowed. The feed fills
 * the queue through events, and each closing starts a timer that tries the next one. Dismissing
 * marks the announcement as seen, so the feed sends a queue without it. Closing for a match marks
 * nothing, so the announcement stays in the queue and comes back later.
 */
import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { Announcement } from "../../../protocol/services/announcements";
import { isOfficialChannelUrl, openAnnouncedUrl } from "../../foundation/page/officialChannels";
import { translate } from "../../foundation/text/translate";
import { BaseModal } from "../../kit/modal/BaseModal";
import { renderModalHeader } from "../../kit/modal/renderModalHeader";
import { onDocument, onWindow } from "../../kit/pageListeners";
import {
  canShowAnnouncementModal,
  currentModalQueue,
  markAnnouncementSeen,
} from "./announcementFeed";
import { isPersianUi, localizedAnnouncementText } from "./announcementTexts";
import "./OfficialChannelLinks";

/** The time between two announcements. */
const pauseMs = 300;

/** Shows all unread announcements, one after the other, but never during a match or before it. */
@customElement("announcement-modal")
export class AnnouncementModal extends BaseModal {
  @state() private queue: readonly Announcement[] = [];
  @state() private current: Announcement | null = null;
  private nextTimer?: ReturnType<typeof setTimeout>;
  private readonly matchObserver = new MutationObserver(() => this.closeForMatch());

  override connectedCallback(): void {
    super.connectedCallback();
    // Every change of the body's classes leads to a check whether the window may stay open.
    // Observing starts here and not in the constructor, so that it also resumes when the element
    // is put back into the page.
    this.matchObserver.observe(document.body, { attributeFilter: ["class"] });
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.matchObserver.disconnect();
    // Otherwise the timer could open a window on an element that has left the page.
    clearTimeout(this.nextTimer);
  }

  /** The feed may have been loaded before this element existed. */
  override firstUpdated(): void {
    super.firstUpdated();
    this.queue = currentModalQueue();
    // Lit sets `hasUpdated` before it calls `firstUpdated`, so this call passes the check in
    // `tryShowNext`.
    this.tryShowNext();
  }

  @onDocument("announcement-feed-update")
  handleFeed({ detail }: DocumentEventMap["announcement-feed-update"]): void {
    // While a window is open, only the queue changes. The announcement on screen stays, since it
    // is kept in `current`.
    this.queue = detail.modalQueue;
    this.tryShowNext();
  }

  /**
   * Can be called at any time: it does nothing if the queue is empty, a window is open, the
   * element hasn't rendered yet, or the player is busy. The announcement isn't taken out of the
   * queue here; it leaves only when the feed sends a new one.
   */
  @onDocument("announcement-bootstrap-ready")
  tryShowNext(): void {
    const next = this.queue.at(0);
    if (!next || this.isModalOpen || !this.hasUpdated || !canShowAnnouncementModal()) return;
    this.current = next;
    this.open();
  }

  protected override onClose(): void {
    this.current = null;
    // Leaves one timer at most, even if the window closes again within the pause.
    clearTimeout(this.nextTimer);
    this.nextTimer = setTimeout(() => this.tryShowNext(), pauseMs);
  }

  /** An announcement that the player hasn't dismissed is shown again after the match. */
  @onWindow("showPage")
  closeForMatch(): void {
    if (this.isModalOpen && !canShowAnnouncementModal()) this.close();
  }

  /**
   * A field with an arrow function, so that `this` is kept when the function is passed on as a
   * handler.
   */
  private readonly dismiss = (): void => {
    // Must come before `close`, since `onClose` clears `current`. The feed answers with a new
    // queue while the window is still open, so the next announcement waits for the pause after
    // closing.
    if (this.current) markAnnouncementSeen(this.current.id);
    this.close();
  };

  override render() {
    return html`
      <o-modal .title=${translate("announcements.title")} maxWidth="36rem" hideHeader hideCloseButton>
        ${this.current ? this.renderAnnouncement(this.current) : nothing}
      </o-modal>
    `;
  }

  private renderAnnouncement(announcement: Announcement) {
    const { title, body, ctaLabel } = localizedAnnouncementText(announcement);
    // `official-channel-links` already has buttons for these links.
    const link = isOfficialChannelUrl(announcement.ctaUrl) ? undefined : announcement.ctaUrl;
    // A missing title arrives as an empty string and gives way to the general heading, and without
    // a body the paragraph is left out. The body is set through `textContent`, so markup in it
    // appears as plain text, while `whitespace-pre-wrap` keeps its line breaks.
    return html`
      <div class="flex flex-col">
        ${renderModalHeader({
          title: title || translate("announcements.title"),
          onBack: this.dismiss,
          ariaLabel: translate("announcements.dismiss"),
        })}
        <div class="flex flex-col gap-5 p-4 lg:p-6">
          ${
            body
              ? html`
                <p
                  class="text-start leading-relaxed break-words whitespace-pre-wrap"
                  dir=${isPersianUi() ? "rtl" : "ltr"}
                  .textContent=${body}
                ></p>
              `
              : nothing
          }
          <official-channel-links class="flex flex-col gap-2" compact></official-channel-links>
          <div class="flex flex-wrap gap-3">
            ${
              link
                ? html`
                  <button type="button" class="o-button flex-1" @click=${() => openAnnouncedUrl(link)}>
                    ${ctaLabel || translate("announcements.learn_more")}
                  </button>
                `
                : nothing
            }
            <button type="button" class="o-button secondary flex-1" @click=${this.dismiss}>
              ${translate("announcements.dismiss")}
            </button>
          </div>
        </div>
      </div>
    `;
  }
}

/**
 * Gives calls such as `document.querySelector("announcement-modal")` the right type.
 */
declare global {
  interface HTMLElementTagNameMap {
    "announcement-modal": AnnouncementModal;
  }
}
