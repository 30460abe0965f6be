/*
 * Draws a short standings card: a title row, then either placeholder rows, a "no data" message or
 * the first entries. The data comes in through properties, and a change to one of them makes Lit
 * render again. Clicks leave in two ways: the button in the title row sends a bubbling "view-full"
 * event for an ancestor to handle, while a player's name opens that player's profile directly.
 */
import { html, nothing } from "lit";
import { customElement, property } from "lit/decorators.js";
import type { EventLeaderboardEntry } from "../../../../protocol/services/events";
import { localNumber } from "../../../foundation/text/numberTexts";
import { caseTrackingClass } from "../../../foundation/text/textStyles";
import { translate } from "../../../foundation/text/translate";
import { openPlayerProfile } from "../../openPlayerProfile";
import { EventCard } from "./EventCard";
import { renderStarIcon } from "./icons";
import { renderRankBadge } from "./medal";
import "./EventBoardSectionTitle";

const maxEntries = 5;

/** The top of the leaderboard, with a button that shows all of it. */
@customElement("event-board-leaderboard-preview")
export class EventBoardLeaderboardPreview extends EventCard {
  /**
   * Has to arrive in display order, because nothing here sorts by rank. Lit compares by identity,
   * so assign a new array; pushing into the old one does not render again.
   */
  @property({ attribute: false }) entries: readonly EventLeaderboardEntry[] = [];
  /**
   * An attribute that was never there leaves the default of true, so hide the button by setting
   * the property to false.
   */
  @property({ type: Boolean }) showViewFull = true;
  @property({ type: Boolean }) loading = false;

  override render() {
    return html`
      <section class="event-card">
        <div class="flex items-center gap-2">
          <event-board-section-title
            class="min-w-0 flex-1"
            .label=${translate("events_board.leaderboard")}
          ></event-board-section-title>
          ${this.showViewFull && !this.loading ? this.renderViewFull() : nothing}
        </div>
        ${this.renderBody()}
      </section>
    `;
  }

  private renderViewFull() {
    const viewFull = () =>
      this.dispatchEvent(new CustomEvent("view-full", { bubbles: true, composed: true }));
    return html`
      <button type="button" class="event-small-button ${caseTrackingClass()}" @click=${viewFull}>
        ${translate("events_board.view_full")}
      </button>
    `;
  }

  /**
   * Loading wins over the entries, so old rows disappear during a reload and the empty message
   * waits until loading is over.
   */
  private renderBody() {
    if (this.loading) return this.skeletonRows();
    if (this.entries.length === 0) {
      return html`
        <p class="px-2 py-6 text-center text-sm text-white/60">
          ${translate("events_board.no_data_yet")}
        </p>
      `;
    }
    return html`
      <ol class="flex flex-col gap-1">
        ${this.entries.slice(0, maxEntries).map((entry) => this.renderEntry(entry))}
      </ol>
    `;
  }

  private skeletonRows() {
    // One template used three times; Lit builds separate elements for each use.
    const row = html`
      <li class="event-standing animate-pulse">
        <span class="size-6 rounded-full bg-white/10"></span>
        <span class="h-3 flex-1 rounded-full bg-white/10"></span>
        <span class="h-3 w-10 rounded-full bg-white/10"></span>
      </li>
    `;
    return html`<ol class="flex flex-col gap-1" aria-busy="true">${[row, row, row]}</ol>`;
  }

  private renderEntry({ rank, username, public_id, points }: EventLeaderboardEntry) {
    // Goes by the entry's rank and not by its position, so tied entries look alike. Rank 1 gives
    // "first", 2 and 3 give "podium", and 4 gives no extra class.
    const emphasis = rank === 1 ? "first" : rank <= 3 ? "podium" : "";
    return html`
      <li class="event-standing ${emphasis}">
        ${renderRankBadge(rank, localNumber(rank))}
        <button
          type="button"
          class="event-player"
          dir="auto"
          @click=${() => openPlayerProfile(public_id)}
        >
          ${username}
        </button>
        <span class="event-points">${localNumber(points)} ${renderStarIcon()}</span>
      </li>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "event-board-leaderboard-preview": EventBoardLeaderboardPreview;
  }
}
