import { html } from "lit";
import { translate } from "../../foundation/text/translate";

const fewestPlayers = 2;

/** For whoever has made the lobby. */
export function renderStartButton(playerCount: number, onStart: () => void) {
  return html`
    <button
      type="button"
      class="o-button wide"
      ?disabled=${playerCount < fewestPlayers}
      @click=${onStart}
    >
      ${translate(playerCount === 1 ? "host_modal.waiting" : "host_modal.start")}
    </button>
  `;
}
