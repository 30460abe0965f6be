/*
 * Renders the head of the event page: a phase badge, the title between two swords, a hint about
 * the tier, and a countdown. The parent sets all properties and lowers secondsRemaining; this
 * element has no timer. The phase and the remaining seconds together decide between the live,
 * upcoming and ended appearance, because an ended event may already be followed by an announced
 * one.
 */
import { html, nothing } from "lit";
import { customElement, property } from "lit/decorators.js";
import { eventsTierHintKey, titleLanguage } from "../../../foundation/text/eventTexts";
import { localizeDigits } from "../../../foundation/text/numberTexts";
import { caseTrackingClass, headlineTextClass } from "../../../foundation/text/textStyles";
import { formatDurationLong, formatTehranDateTime } from "../../../foundation/text/timeTexts";
import { currentLanguage, translate } from "../../../foundation/text/translate";
import type { EventBoardPhase } from "../eventView";
import { EventCard } from "./EventCard";
import { renderClockIcon, renderCrossedSwordsIcon } from "./icons";

/** The title of the event, with the time until it ends or starts. */
@customElement("event-board-hero")
export class EventBoardHero extends EventCard {
  /**
   * Takes the place of the native title property of HTML elements, so that setting it triggers a
   * render.
   */
  @property() override title = "";
  @property() phase: EventBoardPhase = "live";
  /** Until the end of a live event, otherwise until the next event starts. */
  @property({ type: Number }) secondsRemaining = 0;
  @property() startsAt = "";
  @property() eventTier = "public_10";

  /**
   * An ended event with 3600 seconds left shows the next event as upcoming. With 0 seconds left
   * there is no next start to announce, and it appears as ended.
   */
  private showAsUpcoming(): boolean {
    return this.phase === "scheduled" || (this.phase === "ended" && this.secondsRemaining > 0);
  }

  private badgeLabel(): string {
    if (this.phase === "live") return translate("events_board.live_badge");
    return translate(this.showAsUpcoming() ? "events_board.upcoming" : "events_board.ended_badge");
  }

  private badgeBorderClass(): string {
    if (this.phase === "live") return "live";
    return this.showAsUpcoming() ? "upcoming" : "ended";
  }

  override render() {
    // Read on each render: the live dot doesn't pulse for players who prefer reduced motion.
    const isStill = matchMedia("(prefers-reduced-motion: reduce)").matches;
    const swords = html`<span class="text-amber-400">${renderCrossedSwordsIcon(20)}</span>`;
    // Without a title, the heading falls back to the general page title and has no lang attribute.
    return html`
      <section class="event-hero">
        <div class="event-hero-backdrop" aria-hidden="true"><i class="event-banner"></i><i class="event-banner mirrored"></i></div>
        <div class="event-phase ${this.badgeBorderClass()} ${caseTrackingClass()}">
          ${
            this.phase === "live"
              ? html`<span class="event-live-dot ${isStill ? "" : "animate-pulse"}"></span>`
              : nothing
          }
          ${this.badgeLabel()}
        </div>
        <div class="event-hero-title">
          <i class="event-rule" aria-hidden="true"></i>
          ${swords}
          <h2
            dir="auto"
            lang=${this.title ? titleLanguage(this.title) : nothing}
            class="${headlineTextClass()} text-balance"
          >
            ${this.title || translate("events_board.title")}
          </h2>
          ${swords}
          <i class="event-rule mirrored" aria-hidden="true"></i>
        </div>
        <p class="text-sm text-white/70">${translate(eventsTierHintKey(this.eventTier))}</p>
        ${this.renderTime()}
      </section>
    `;
  }

  /**
   * An ended event gets the locked notice, and also the countdown if a next start is known. A live
   * or scheduled event without remaining time shows nothing here.
   */
  private renderTime() {
    const isEnded = this.phase === "ended";
    const notice = isEnded
      ? html`<p class="text-sm text-white/80">${translate("events_board.locked_notice")}</p>`
      : nothing;
    if (this.secondsRemaining <= 0) return notice;

    const language = currentLanguage();
    const isUpcoming = this.showAsUpcoming();
    // The time is left empty because the countdown follows in its own bold element. The label
    // supplies only the words around it.
    const label = translate(isUpcoming ? "events_board.starts_in" : "events_board.ends_in", {
      time: "",
    });
    const countdown = localizeDigits(formatDurationLong(this.secondsRemaining), language);
    // The start date belongs to an upcoming event only. For a live one the countdown runs to its
    // end, so no date is shown.
    const date = isUpcoming && this.startsAt ? formatTehranDateTime(this.startsAt, language) : "";
    return html`
      <div class="flex flex-col items-center gap-2" aria-live="polite">
        ${notice}
        <div class="event-countdown">${renderClockIcon()} <span>${label}</span> <b>${countdown}</b></div>
        ${
          date
            ? html`<p class="text-xs text-white/60">${translate("events_board.start_date", { date })}</p>`
            : nothing
        }
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "event-board-hero": EventBoardHero;
  }
}
