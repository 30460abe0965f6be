import { html } from "lit";
import { localText, sample } from "./sample";

/** Elements with styles that only one part of the game uses. */
export function marks() {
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
        <news-button class="active">
          <button type="button" class="icon-button rounded-lg" aria-label=${localText("News", "خبرها")}>
            <img class="size-5" src="/images/Megaphone.svg" alt="" />
          </button>
        </news-button>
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
      <input
        id="bots-count"
        type="range"
        style="--progress: 40%"
        value="40"
        aria-label=${localText("Bots", "ربات‌ها")}
      />
    `,
  );
}
