/*
 * Labels the score column for the current rank type. If related types share the column, each label
 * is a button that sends its type to the parent, which passes it back as `rankType`. The order of
 * the bomb and trade labels matches the order in which `PlayerRow` prints those amounts, so the
 * two must be changed together.
 */
import { html, nothing } from "lit";
import { customElement } from "lit/decorators.js";
import { join } from "lit/directives/join.js";
import { map } from "lit/directives/map.js";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { RankingChoice } from "./RankingChoice";
import type { RankType } from "./rankTypes";

/** The rank types that share a column of the ranking, with their labels. */
const columns: readonly (readonly [RankType, TextKeyPart<"game_info_modal.">][])[] = [
  [["Lifetime", "survival_time"]],
  [
    ["ConquestHumans", "num_of_conquests_humans"],
    ["ConquestBots", "num_of_conquests_bots"],
  ],
  [
    ["Atoms", "atoms"],
    ["Hydros", "hydros"],
    ["MIRV", "mirv"],
  ],
  [["TotalGold", "all_gold"]],
  [
    ["TrainTrade", "train_trade"],
    ["NavalTrade", "naval_trade"],
  ],
  [["ConqueredGold", "conquest_gold"]],
  [["StolenGold", "stolen_gold"]],
];

/** The header above the scores in the rows. */
@customElement("ranking-header")
export class RankingHeader extends RankingChoice {
  override render() {
    // Each rank type belongs to exactly one column, so the first match is the only one. For
    // "Hydros" this finds the column of "Atoms", "Hydros" and "MIRV".
    const column = columns.find((entries) => entries.some(([type]) => type === this.rankType));
    if (!column) {
      // A rank type added without an entry in `columns` ends up here and gets no header.
      console.warn("Unhandled RankType", this.rankType);
      return nothing;
    }
    // A column with a single type leaves nothing to choose, so plain text is enough.
    if (column.length === 1) return translate(`game_info_modal.${column[0][1]}`);
    return join(
      map(column, (entry) => this.renderChoice(...entry)),
      " / ",
    );
  }

  /**
   * The chosen label remains a button. Pressing it sends the same type again, and the parent sorts
   * to the same order.
   */
  private renderChoice(type: RankType, label: TextKeyPart<"game_info_modal.">) {
    const isChosen = type === this.rankType;
    return html`
      <button
        type="button"
        class="min-h-11 px-1 hover:text-white ${isChosen ? "text-white underline" : ""}"
        aria-pressed=${isChosen}
        @click=${() => this.choose(type)}
      >${translate(`game_info_modal.${label}`)}</button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "ranking-header": RankingHeader;
  }
}
