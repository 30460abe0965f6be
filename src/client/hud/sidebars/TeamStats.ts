/*
 * Renders the table of teams with one of two sets of columns, and a button that switches between
 * the sets. Each column pairs a title with a function that reads its text from a row, so the
 * header and the cells come from the same list and can't get out of step. The rows are computed by
 * `teamStatsRows` at each render and already hold the values for both sets. Switching therefore
 * changes just the choice of columns.
 */
import { html, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import type { GameView } from "../../session/view/GameView";
import { Board, suppressMenu } from "./Board";
import { type TeamStatsRow, teamStatsRows } from "./teamStatsRows";

/**
 * The values are finished texts. Formatting belongs to `teamStatsRows`, not to the columns.
 */
type Columns = readonly (readonly [title: TextKey, value: (row: TeamStatsRow) => string])[];

/**
 * The set that is shown first, since `showUnits` starts as false.
 */
const control: Columns = [
  ["leaderboard.owned", (row) => row.totalScoreStr],
  ["leaderboard.gold", (row) => row.totalGold],
  ["leaderboard.maxtroops", (row) => row.totalMaxTroops],
];

/**
 * To add a column, it is enough to add an entry here, as long as `TeamStatsRow` has the field.
 */
const units: Columns = [
  ["leaderboard.launchers", (row) => row.totalLaunchers],
  ["leaderboard.sams", (row) => row.totalSAMs],
  ["leaderboard.warships", (row) => row.totalWarShips],
  ["leaderboard.cities", (row) => row.totalCities],
];

/** Compares the teams by land, gold and troops, or by the units that they have built. */
@customElement("team-stats")
export class TeamStats extends Board {
  /** The player's choice, which is kept for the next match. */
  @state() private showUnits = false;

  /**
   * There is no reset for a new match, which is what lets the choice outlast the current one.
   */
  private readonly toggleUnits = (): void => {
    this.showUnits = !this.showUnits;
  };

  protected override renderBoard(game: GameView): TemplateResult {
    // The button at the bottom is labelled with the set that a press leads to, not with the one on
    // show.
    const columns = this.showUnits ? units : control;
    return html`
      <div class="board hud-panel rtl-lang max-h-[30vh]" @contextmenu=${suppressMenu}>
        <table>
          <thead>
            <tr>
              <th class="name">${translate("leaderboard.team")}</th>
              ${columns.map(([title]) => html`<th>${translate(title)}</th>`)}
            </tr>
          </thead>
          <tbody>
            ${teamStatsRows(game).map(
              (row) => html`
                <tr class=${row.isMyTeam ? "own" : ""}>
                  <td class="name">${row.teamName}</td>
                  ${columns.map(([, value]) => html`<td>${value(row)}</td>`)}
                </tr>
              `,
            )}
          </tbody>
        </table>
        <button
          type="button"
          class="hud-button mx-auto flex px-3 text-sm"
          aria-pressed=${this.showUnits}
          @click=${this.toggleUnits}
        >
          ${translate(this.showUnits ? "leaderboard.show_control" : "leaderboard.show_units")}
        </button>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "team-stats": TeamStats;
  }
}
