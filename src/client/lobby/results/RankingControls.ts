/*
 * Offers the rank types as two levels of buttons. Both levels are drawn from tables whose entries
 * say which type a click selects and for which types the button looks active. A click only sends
 * the choice through `choose`; the buttons change once the parent passes the new `rankType` back.
 */
import { html } from "lit";
import { customElement } from "lit/decorators.js";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { RankingChoice } from "./RankingChoice";
import {
  isBombRankType,
  isConquestRankType,
  isEconomyRankType,
  isTradeRankType,
  isWarRankType,
  type RankType,
} from "./rankTypes";

interface RankButton {
  /**
   * The part of the translation key after "game_info_modal.".
   */
  label: TextKeyPart<"game_info_modal.">;
  selects: RankType;
  /**
   * Wider than `selects` for a group: "bombs" selects "MIRV" but stays active for "Atoms" and
   * "Hydros".
   */
  isActive: (current: RankType) => boolean;
}

/** A button that is active for a single rank type. */
const only = (label: TextKeyPart<"game_info_modal.">, selects: RankType): RankButton => ({
  label,
  selects,
  isActive: (current) => current === selects,
});

/**
 * Each group button selects a type inside its own group, so a click always opens the matching
 * second row with one button active there.
 */
const mainButtons: readonly RankButton[] = [
  only("duration", "Lifetime"),
  { label: "war", selects: "ConquestHumans", isActive: isWarRankType },
  { label: "economy", selects: "TotalGold", isActive: isEconomyRankType },
];
const warButtons: readonly RankButton[] = [
  { label: "bombs", selects: "MIRV", isActive: isBombRankType },
  { label: "conquests", selects: "ConquestHumans", isActive: isConquestRankType },
];
/**
 * "trade" covers two types, between which the viewer switches in the ranking's header.
 */
const economyButtons: readonly RankButton[] = [
  { label: "trade", selects: "NavalTrade", isActive: isTradeRankType },
  only("pirate", "StolenGold"),
  only("conquered", "ConqueredGold"),
  only("total_gold", "TotalGold"),
];

/** Buttons for groups of rank types. The buttons of the active group are in a second row. */
@customElement("ranking-controls")
export class RankingControls extends RankingChoice {
  /**
   * The war and economy groups share no type, so at most one second row appears. "Lifetime" has
   * none.
   */
  override render() {
    return html`
      ${this.renderButtons(mainButtons)}
      ${isWarRankType(this.rankType) ? this.renderButtons(warButtons) : null}
      ${isEconomyRankType(this.rankType) ? this.renderButtons(economyButtons) : null}
    `;
  }

  /**
   * Clicking a group that is already active still selects its starting type: with "Atoms" shown,
   * "war" leads to "ConquestHumans".
   */
  private renderButtons(buttons: readonly RankButton[]) {
    return html`
      <div class="flex flex-wrap justify-center gap-2">
        ${buttons.map(({ label, selects, isActive }) => {
          const isChosen = isActive(this.rankType);
          return html`
            <button
              type="button"
              class="option-tab ${isChosen ? "chosen" : ""}"
              aria-pressed=${isChosen}
              @click=${() => this.choose(selects)}
            >
              ${translate(`game_info_modal.${label}`)}
            </button>
          `;
        })}
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "ranking-controls": RankingControls;
  }
}
