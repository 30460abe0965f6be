/*
 * Displays the ranking of a finished match in a dialog. A record comes in through `loadGame` or
 * directly through `showRecord`, which builds one `GameRankingSummary` and keeps it for as long as
 * that match is shown. The controls and the header send "sort" events, which change `rankType` and
 * order the same summary again without another fetch. The rows take their order from
 * `rankedPlayers` and their scores from the summary, so both must come from the same record.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, property, query, state } from "lit/decorators.js";
import { repeat } from "lit/directives/repeat.js";
import type { GameMapType } from "../../../protocol/maps";
import type { GameRecord, GameRecordInfo } from "../../../protocol/match/gameRecordSchema";
import { findUsernameInput } from "../../account/name/guestName";
import { fetchGameById } from "../../api/services/archive";
import { formatDurationShort } from "../../foundation/text/timeTexts";
import { translate } from "../../foundation/text/translate";
import type { OModal } from "../../kit/modal/OModal";
import { cachedMapLoader } from "../../session/stores/cachedMapLoader";
import { GameRankingSummary, type PlayerSummary } from "./GameRankingSummary";
import type { RankType } from "./rankTypes";
import "../../kit/modal/OModal";
import "./PlayerRow";
import "./RankingControls";
import "./RankingHeader";

/**
 * Shows the result of a match. Callers set the match by `loadGame`, which fetches its record, or by
 * `showRecord`, and then call `open`.
 */
@customElement("game-info-modal")
export class GameInfoModal extends LitElement {
  @property() rankType: RankType = "Lifetime";

  @state() private mapImage?: string;
  @state() private gameInfo?: GameRecordInfo;
  @state() private rankedPlayers: readonly PlayerSummary[] = [];
  /** The name of the viewer, whose row is highlighted. */
  @state() private username?: string;
  /**
   * Starts as true so that a dialog opened before its record arrives shows the spinner and not the
   * text for an empty ranking.
   */
  @state() private isLoadingGame = true;
  @query("o-modal") private readonly modalEl!: OModal | null;

  /**
   * Not reactive. A redraw comes from `updateRanking`, which assigns a new array to
   * `rankedPlayers`.
   */
  private ranking?: GameRankingSummary;
  /**
   * The id of the latest match asked for, by either entry point. An answer for another id is
   * dropped.
   */
  private wantedGameId?: string;

  /**
   * Renders into the element itself, without a shadow root, so that the page's style sheet reaches
   * the classes used below.
   */
  override createRenderRoot(): this {
    return this;
  }

  /**
   * False before the first render, when the query finds no `o-modal` yet.
   */
  get isModalOpen(): boolean {
    return this.modalEl?.isModalOpen ?? false;
  }

  open(): void {
    this.modalEl?.open();
  }

  close(): void {
    this.modalEl?.close();
  }

  private readonly handleKeyDown = (event: KeyboardEvent): void => {
    if (event.key !== "Escape") return;
    // Otherwise, the match below would react to the key, too.
    event.stopPropagation();
    this.close();
  };

  /** If the game cannot be loaded, the previous one stays on screen. */
  async loadGame(gameId: string): Promise<void> {
    // Must be set before the wait below, because the check after it compares against the newest
    // request.
    this.wantedGameId = gameId;
    this.isLoadingGame = true;
    const record = await fetchGameById(gameId);
    // The viewer may have opened another game meanwhile.
    if (this.wantedGameId !== gameId) return;
    // Without a record only the spinner goes away. If no match was shown before, the ranked list
    // is still empty and its fallback text appears.
    if (record) this.showRecord(record);
    else this.isLoadingGame = false;
  }

  showRecord(record: GameRecord): void {
    // Takes over from a `loadGame` still under way for another match, whose late answer would
    // otherwise replace this record.
    this.wantedGameId = record.info.gameID;
    this.isLoadingGame = false;
    // Read again for each record, as the name can change between matches. The earlier name stays
    // if the input is absent or gives none.
    this.username = findUsernameInput()?.getCurrentUsername() ?? this.username;
    this.gameInfo = record.info;
    // Has to precede `updateRanking`, which would otherwise sort the players of the previous
    // match.
    this.ranking = new GameRankingSummary(record);
    this.updateRanking();
    this.loadMapImage(record.info.config.gameMap);
  }

  private loadMapImage(map: GameMapType): void {
    // A lookup that throws is logged and goes no further, so the ranking still appears.
    try {
      this.mapImage = cachedMapLoader.getMapData(map).webpPath;
    } catch (error) {
      console.error("Failed to load map image:", error);
    }
  }

  /**
   * Handles both the controls and the header. Their "sort" event does not bubble, so the listener
   * has to sit on each of the two elements.
   */
  private readonly sort = ({ detail }: CustomEvent<RankType>): void => {
    this.rankType = detail;
    this.updateRanking();
  };

  private updateRanking(): void {
    // `sortedBy` returns a new array each time, which Lit needs to notice the change.
    if (this.ranking) this.rankedPlayers = this.ranking.sortedBy(this.rankType);
  }

  override render() {
    return html`
      <o-modal
        id="gameInfoModal"
        .title=${translate("game_info_modal.title")}
        @keydown=${this.handleKeyDown}
      >
        ${this.renderContent()}
      </o-modal>
    `;
  }

  private renderContent() {
    if (this.isLoadingGame) {
      return html`
        <div class="flex flex-col items-center gap-4 p-8" role="status">
          ${translate("game_info_modal.loading_game_info")}
          <span class="size-10 animate-spin rounded-full border-4 border-white/20 border-t-white"></span>
        </div>
      `;
    }
    // Happens when no player of the record has stats. Returning here also guarantees that
    // `renderPlayers` finds a first player.
    if (this.rankedPlayers.length === 0) {
      return html`<p class="p-8 text-center">❌ ${translate("game_info_modal.no_winner")}</p>`;
    }
    const { rankType } = this;
    return html`
      <div class="flex flex-col gap-4 p-4 lg:p-0">
        ${this.gameInfo ? this.renderGame(this.gameInfo) : nothing}
        <ranking-controls
          class="flex flex-col gap-2"
          .rankType=${rankType}
          @sort=${this.sort}
        ></ranking-controls>
        <div>
          <ranking-header
            class="flex min-h-11 items-center justify-end gap-1 text-sm text-ink-quiet"
            .rankType=${rankType}
            @sort=${this.sort}
          ></ranking-header>
          ${this.renderPlayers()}
        </div>
      </div>
    `;
  }

  private renderGame({ config, duration, players }: GameRecordInfo) {
    return html`
      <div class="result-game">
        ${this.mapImage ? html`<img src=${this.mapImage} alt="" />` : nothing}
        <span>${config.gameMode}</span>
        <strong class="text-2xl">${config.gameMap}</strong>
        <span>
          ${formatDurationShort(duration)} ·
          ${translate("game_info_modal.player_count", { count: players.length })}
        </span>
      </div>
    `;
  }

  private renderPlayers() {
    const { rankedPlayers, rankType, ranking } = this;
    const score = (player: PlayerSummary) => ranking?.score(player, rankType) ?? 0;
    // The list is sorted by the current type, so the first score fills the bar. A winner gets 0.1
    // extra in the sorting only: with "Lifetime", a winner at 50.00 precedes a player at 50.05,
    // and the second bar exceeds 100% until `PlayerRow` caps it.
    const bestScore = score(rankedPlayers[0]);
    // Keyed by player id, so that a new order moves the existing rows instead of rewriting each
    // one. The summary holds each id once, as the keys require.
    return repeat(
      rankedPlayers,
      ({ id }) => id,
      (player, index) => html`
        <player-row
          .player=${player}
          .rankType=${rankType}
          .bestScore=${bestScore}
          .rank=${index + 1}
          .score=${score(player)}
          .currentPlayer=${this.username === player.rawUsername}
        ></player-row>
      `,
    );
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "game-info-modal": GameInfoModal;
  }
}
