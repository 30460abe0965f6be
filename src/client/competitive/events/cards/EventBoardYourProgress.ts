/*
 * Shows the player's own rank and points, what is missing for the next rank, and a progress bar
 * below. Without an entry, the rank is a dash, the text invites the player to play and the bar is
 * left out. The text and the bar test their conditions separately, so with some progress but no
 * missing points the bar appears without the text.
 */
import { html, nothing } from "lit";
import { customElement, property } from "lit/decorators.js";
import { localNumber } from "../../../foundation/text/numberTexts";
import type { TextKeyPart } from "../../../foundation/text/textKeys";
import { captionTextClass } from "../../../foundation/text/textStyles";
import { translate } from "../../../foundation/text/translate";
import { EventCard } from "./EventCard";
import { renderShieldBadgeIcon, renderStarIcon } from "./icons";

/** The player's rank and points, with the progress to the next rank. */
@customElement("event-board-your-progress")
export class EventBoardYourProgress extends EventCard {
  /**
   * 0 stands for no rank and is shown as a dash.
   */
  @property({ type: Number }) userRank = 0;
  @property({ type: Number }) userPoints = 0;
  @property({ type: Number }) pointsToNextRank = 0;
  /** From 0 to 1. */
  @property({ type: Number }) progressToNextRank = 0;
  @property({ type: Boolean }) hasEntry = false;

  /**
   * Rank 1 has nobody above it and rank 0 is no rank, so both fail the test for more than 1.
   * Either sign of a next rank is enough: with no progress but 40 points missing, an empty track
   * is drawn.
   */
  private get hasNextRank(): boolean {
    const { hasEntry, userRank, progressToNextRank, pointsToNextRank } = this;
    return hasEntry && userRank > 1 && (progressToNextRank > 0 || pointsToNextRank > 0);
  }

  /** In percent. From 8 to 92 if there is any progress, to keep both parts of the bar visible. */
  private progressBarWidth(): number {
    // Has to come before the clamping, which would otherwise turn 0 into 8. Then 0.02 gives 2 and
    // is raised to 8, 0.5 gives 50, and 0.99 gives 99 and is lowered to 92. Values above 1 also
    // end at 92.
    if (this.progressToNextRank <= 0) return 0;
    return Math.min(92, Math.max(8, Math.round(this.progressToNextRank * 100)));
  }

  override render() {
    const { hasEntry, userRank, userPoints } = this;
    const caption = (key: TextKeyPart<"events_board.">) =>
      html`<span class=${captionTextClass()}>${translate(`events_board.${key}`)}</span>`;
    return html`
      <section class="event-card" aria-label=${translate("events_board.your_progress")}>
        <div class="flex items-center gap-3">
          <span class="event-progress-badge">${renderShieldBadgeIcon(56)}</span>
          <div class="event-progress">
            <div>
              ${caption("your_rank")}
              <b class="text-white">${hasEntry && userRank > 0 ? `#${localNumber(userRank)}` : "—"}</b>
            </div>
            <div>
              ${caption("event_points")}
              <b class="text-amber-300">${localNumber(userPoints)} ${renderStarIcon(16)}</b>
            </div>
            <div>${caption("next_rank_reward")} ${this.renderNextRank()}</div>
          </div>
        </div>
        ${
          this.hasNextRank
            ? html`
              <div class="event-progress-track">
                <div class="event-progress-fill" style="width: ${this.progressBarWidth()}%"></div>
              </div>
            `
            : nothing
        }
      </section>
    `;
  }

  /**
   * The order of the checks matters. A missing entry comes first, because the numbers may then be
   * mere defaults. Rank 1 comes before the points, so the leader gets the "top_rank" text even
   * with 0 points missing.
   */
  private renderNextRank() {
    const { hasEntry, userRank, pointsToNextRank } = this;
    const text = (color: string, key: TextKeyPart<"events_board.">, params = {}) =>
      html`<span class="text-sm font-bold ${color}">${translate(`events_board.${key}`, params)}</span>`;
    if (!hasEntry) return text("text-white/50", "play_to_rank");
    if (userRank === 1) return text("text-green-400", "top_rank");
    // Leaves the caption standing alone, since "0 points away" would tell the player nothing.
    if (pointsToNextRank <= 0) return nothing;
    return text("text-sky-300", "pts_away", { n: localNumber(pointsToNextRank) });
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "event-board-your-progress": EventBoardYourProgress;
  }
}
