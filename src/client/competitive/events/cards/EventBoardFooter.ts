/*
 * Renders the translated disclaimer of the event page next to an inline info icon. It takes no
 * properties and keeps no state of its own, and the text is looked up on each render.
 */
import { html } from "lit";
import { customElement } from "lit/decorators.js";
import { translate } from "../../../foundation/text/translate";
import { EventCard } from "./EventCard";

@customElement("event-board-footer")
export class EventBoardFooter extends EventCard {
  override render() {
    return html`
      <p class="flex items-center justify-center gap-2 px-2 text-center text-xs text-white/50">
        <svg class="size-4 shrink-0" viewBox="0 0 16 16" fill="currentColor" aria-hidden="true">
          <path
            fill-rule="evenodd"
            d="M8 1a7 7 0 1 0 0 14A7 7 0 0 0 8 1zM7 4h2v2H7zM7 7h2v5H7z"
          />
        </svg>
        <span dir="auto">${translate("events_board.footer_disclaimer")}</span>
      </p>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "event-board-footer": EventBoardFooter;
  }
}
