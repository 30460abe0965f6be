import { html } from "lit";
import { translate } from "../../foundation/text/translate";

const minPlayers = 2;

/** The button with which the host of a lobby starts the match. */
export function renderStartButton(playerCount: number, onStart: () => void, isStarting = false) {
  const textKey = playerCount === 1 ? "host_modal.waiting" : "host_modal.start";
  return html`
    <button
      type="button"
      class="o-button wide"
      aria-busy=${isStarting}
      ?disabled=${isStarting || playerCount < minPlayers}
      @click=${onStart}
    >
      ${translate(isStarting ? "public_lobby.starting_game" : textKey)}
    </button>
  `;
}
