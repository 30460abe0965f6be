/*
 * Renders the table of players, with sortable columns and a switch between the top five and the
 * full list. `leaderboardRows` computes the ranked rows for each render from the game and the
 * player's `ranking`. Of these, only a window around the scroll position becomes table rows, while
 * two spacer rows stand in for the height of the rest. Scrolling, sorting and the switch each
 * change reactive state, which leads to a new render. A click on a row asks over the event bus to
 * go to that player.
 */
import { html, type PropertyValues, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import { repeat } from "lit/directives/repeat.js";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { GoToPlayerEvent } from "../../session/events/screenEvents";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import { Board, suppressMenu } from "./Board";
import {
  type LeaderboardRow,
  leaderboardRows,
  type Ranking,
  type SortKey,
} from "./leaderboardRows";

/**
 * The order here sets the order of the titles. The cells in `renderRow` are written out by hand,
 * so a new or moved column has to be changed there, too.
 */
const columns: readonly { key: SortKey; title: TextKey }[] = [
  { key: "tiles", title: "leaderboard.owned" },
  { key: "gold", title: "leaderboard.gold" },
  { key: "maxtroops", title: "leaderboard.maxtroops" },
];

/** U+FE0E keeps browsers from showing the arrows as emojis. */
const sortMarks = { asc: "⬆\uFE0E", desc: "⬇\uFE0E" };

/** The height of a row. Must be the same as in `board.css`. */
const ROW_PX = 30;

/** Ranks the players by land, gold or maximum troops. */
@customElement("leader-board")
export class LeaderBoard extends Board {
  /** The player's choice, which is kept for the next match. */
  @state() private ranking: Ranking = { key: "tiles", order: "desc", showTopFive: true };
  /** The first visible row. There can be hundreds of rows, so only visible ones are rendered. */
  @state() private firstRow = 0;

  /**
   * Showing or hiding the table starts the window at the top again. State that is set in
   * `willUpdate` is part of the update under way and causes no second one.
   */
  override willUpdate(changed: PropertyValues<this>): void {
    if (changed.has("visible")) this.firstRow = 0;
  }

  /**
   * Rounds down, so a row that is partly scrolled out still counts as visible: at 95 pixels, 95 /
   * 30 gives row 3.
   */
  private readonly handleScroll = ({ target }: Event): void => {
    if (target instanceof Element) this.firstRow = Math.floor(target.scrollTop / ROW_PX);
  };

  /**
   * A press on the active column reverses it, and a press on another column starts in descending
   * order. From gold descending, gold leads to ascending, and a further press back to descending.
   */
  private setSort(key: SortKey): void {
    const isReversed = key === this.ranking.key && this.ranking.order === "desc";
    this.ranking = { ...this.ranking, key, order: isReversed ? "asc" : "desc" };
  }

  private readonly toggleTopFive = (): void => {
    // A new object is needed, because Lit compares the old and new value by identity and wouldn't
    // notice a change inside the same object.
    this.ranking = { ...this.ranking, showTopFive: !this.ranking.showTopFive };
  };

  private handleRowClickPlayer(player: PlayerView): void {
    this.match?.eventBus.emit(new GoToPlayerEvent(player));
  }

  protected override renderBoard(game: GameView): TemplateResult {
    const rows = leaderboardRows(game, this.ranking);
    // Half the window height matches the larger of the two `max-h` limits below. The extra row
    // fills the gap when the top row is cut off. With a window of 900 pixels, this gives 15 + 1 =
    // 16 rows.
    const numVisibleRows = Math.ceil(innerHeight / 2 / ROW_PX) + 1;
    // The list may have become shorter since the player scrolled down.
    const firstRow = Math.min(this.firstRow, Math.max(0, rows.length - numVisibleRows));
    // May lie past the end of a short list. `slice` tolerates that, and `below` is kept from going
    // under zero. With 100 rows and 16 visible, the first row is at most 84, which puts 84 * 30 =
    // 2520 pixels above the window and nothing below it.
    const lastRow = firstRow + numVisibleRows;
    const below = Math.max(0, rows.length - lastRow);
    return html`
      <div
        class="board hud-panel rtl-lang max-h-[35vh] md:max-h-[50vh]"
        @scroll=${this.handleScroll}
        @contextmenu=${suppressMenu}
      >
        <table>
          <thead>
            <tr>
              <th>#</th>
              <th class="name">${translate("leaderboard.player")}</th>
              ${columns.map((column) => this.renderTitle(column))}
            </tr>
          </thead>
          <tbody>
            <tr style="height: ${firstRow * ROW_PX}px"></tr>
            ${repeat(
              rows.slice(firstRow, lastRow),
              ({ player }) => player.id(),
              (row) => this.renderRow(row),
            )}
            <tr style="height: ${below * ROW_PX}px"></tr>
          </tbody>
        </table>
        <button type="button" class="hud-button mx-auto flex px-3 text-sm" @click=${this.toggleTopFive}>
          ${this.ranking.showTopFive ? "+" : "-"}
        </button>
      </div>
    `;
  }

  /**
   * The sort direction is given to screen readers through `aria-sort` and to the eye through the
   * arrow. Inactive columns get "none" and no arrow.
   */
  private renderTitle({ key, title }: (typeof columns)[number]): TemplateResult {
    const isActive = key === this.ranking.key;
    const isAscending = this.ranking.order === "asc";
    return html`
      <th aria-sort=${isActive ? (isAscending ? "ascending" : "descending") : "none"}>
        <button type="button" @click=${() => this.setSort(key)}>
          ${translate(title)} ${isActive ? sortMarks[this.ranking.order] : ""}
        </button>
      </th>
    `;
  }

  /**
   * `row.position` is the rank in the whole list, so it stays correct for rows in the middle of
   * the window and for the player's own row below the top five.
   */
  private renderRow(row: LeaderboardRow): TemplateResult {
    return html`
      <tr
        class="cursor-pointer ${row.isOnSameTeam ? "own" : ""}"
        @click=${() => this.handleRowClickPlayer(row.player)}
      >
        <td>${row.position}</td>
        <td class="name"><span dir="auto">${row.name}</span></td>
        <td>${row.score}</td>
        <td>${row.gold}</td>
        <td>${row.maxTroops}</td>
      </tr>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "leader-board": LeaderBoard;
  }
}
