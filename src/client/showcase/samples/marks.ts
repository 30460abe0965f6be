/*
 * Renders a list of players, a highlighted tutorial target and a lobby field as plain markup.
 * Nothing listens to the elements, so the button for removal has no effect here.
 */
import { html } from "lit";
import { localText, sample } from "./sample";

/** Elements with styles that only one part of the game uses. */
export function marks() {
  // The players' names are the same in both languages, while the host badge, the target's text and
  // the field's label have an English and a Persian form.
  return sample(
    localText("Small things", "چیزهای کوچک"),
    html`
      <div class="players-list">
        <span class="player-tag">Arash</span>
        <span class="player-tag">
          Mina <span class="host-badge ms-1">${localText("(host)", "(میزبان)")}</span>
        </span>
        <span class="player-tag">
          Bot 7 <button type="button" class="remove-player-btn" aria-label="Remove">✕</button>
        </span>
      </div>
      <div class="flex flex-wrap items-center gap-6">
        <span class="tutorial-target-active p-2" data-tutorial-target>
          ${localText("Look here", "اینجا را ببین")}
        </span>
        <input
          id="lobbyIdInput"
          class="setting-field"
          placeholder="fR7kQ2zA"
          aria-label=${localText("Lobby", "لابی")}
        />
      </div>
    `,
  );
}
