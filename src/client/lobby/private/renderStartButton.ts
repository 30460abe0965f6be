import { html } from "lit";
import { translate } from "../../foundation/text/translate";

const minPlayers = 2;

/** For the host of the lobby. */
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
