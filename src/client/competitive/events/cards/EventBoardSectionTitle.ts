/*
 * Draws a heading between two decorative lines that are hidden from screen readers, and falls back
 * to the translated general event title if the label is missing or empty.
 */
import { html } from "lit";
import { customElement, property } from "lit/decorators.js";
import { eyebrowTextClass } from "../../../foundation/text/textStyles";
import { translate } from "../../../foundation/text/translate";
import { EventCard } from "./EventCard";

@customElement("event-board-section-title")
export class EventBoardSectionTitle extends EventCard {
  @property() label = "";

  override render() {
    return html`
      <div class="event-section-title">
        <i class="event-rule" aria-hidden="true"></i>
        <h2 dir="auto" class=${eyebrowTextClass()}>${this.label || translate("events_board.title")}</h2>
        <i class="event-rule mirrored" aria-hidden="true"></i>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "event-board-section-title": EventBoardSectionTitle;
  }
}
