/*
 * Draws one large button with two lines of text and turns a click into a bubbling "play-now"
 * event; joining is left to whoever listens. The properties decide whether the button works and
 * what both lines say.
 */
import { html } from "lit";
import { customElement, property } from "lit/decorators.js";
import { caseTrackingClass } from "../../../foundation/text/textStyles";
import { translate } from "../../../foundation/text/translate";
import { EventCard } from "./EventCard";
import { renderCrossedSwordsIcon } from "./icons";

/** The button for joining a match that counts for the event. */
@customElement("event-board-play-cta")
export class EventBoardPlayCta extends EventCard {
  @property({ type: Boolean }) disabled = false;
  /**
   * Shown in the second line only while the button is disabled. If it is empty, the usual join
   * text stays.
   */
  @property() disabledReason = "";
  /** Whether the event has yet to start. */
  @property({ type: Boolean }) scheduledPhase = false;

  private readonly play = (): void => {
    if (this.disabled) return;
    this.dispatchEvent(new CustomEvent("play-now", { bubbles: true, composed: true }));
  };

  override render() {
    const { disabled, disabledReason, scheduledPhase } = this;
    // Needs both flags: an enabled button reads "play_now" even in the scheduled phase, and so
    // does one that is disabled for another reason.
    const labelKey = disabled && scheduledPhase ? "play_disabled_scheduled" : "play_now";
    const casing = caseTrackingClass();
    return html`
      <button
        type="button"
        class="event-play"
        ?disabled=${disabled}
        aria-disabled=${disabled}
        @click=${this.play}
      >
        <span class="flex items-center gap-3 text-xl font-extrabold ${casing}">
          ${renderCrossedSwordsIcon(32)} ${translate(`events_board.${labelKey}`)}
        </span>
        <span class="text-xs font-semibold ${casing}">
          ${(disabled && disabledReason) || translate("events_board.join_lobby_cta")}
        </span>
      </button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "event-board-play-cta": EventBoardPlayCta;
  }
}
