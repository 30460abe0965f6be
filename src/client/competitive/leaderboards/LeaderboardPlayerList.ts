/*
 * Shows one ranking, loads further pages as the player scrolls, and keeps the player's own entry
 * in view. The rows and the loading state live in a `LeaderboardPages` object, which is replaced
 * when the ranking changes. After each new page, and whenever the page is opened or the account
 * changes, `handleTabActivated` waits for the rendering, then loads more if the end is near and
 * updates the bar with the player's own entry. The account comes from an event or, after the first
 * page, from the cached request.
 */
import { html, LitElement, nothing, type PropertyValues } from "lit";
import { customElement, property, query, state } from "lit/decorators.js";
import { repeat } from "lit/directives/repeat.js";
import type { UserMeResponse } from "../../../protocol/services/account";
import { getUserMeCached } from "../../api/services/userMe";
import { hasParityCapability, isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { formatPercent, localizeDigits, localNumber } from "../../foundation/text/numberTexts";
import { textDirection } from "../../foundation/text/textDirection";
import { currentLanguage, translate } from "../../foundation/text/translate";
import { onDocument } from "../../kit/pageListeners";
import { openPlayerProfile } from "../openPlayerProfile";
import {
  entryOfPlayer,
  type LeaderboardEntry,
  LeaderboardPages,
  type LeaderboardSource,
  nameWithoutTag,
} from "./LeaderboardPages";
import { challengeToDuel, reportName } from "./playerActions";

/** In pixels. When the end of the list is this close, the next page is loaded. */
const preloadDistance = 192;
/**
 * In order of rank, and read with `medals[rank - 1]`: rank 1 gets the gold one, while rank 4 finds
 * nothing and shows its number.
 */
const medals = [
  { emoji: "👑", metal: "gold" },
  { emoji: "🥈", metal: "silver" },
  { emoji: "🥉", metal: "bronze" },
];

/** The list of a ranking, with buttons for reporting players and challenging them to duels. */
@customElement("leaderboard-player-list")
export class LeaderboardPlayerList extends LitElement {
  @property() leaderboardSource: LeaderboardSource = "public";

  @state() private showStickyUser = false;
  @state() private userMeForLeaderboard: UserMeResponse | false = false;
  @state() private reportedPlayerIds: ReadonlySet<string> = new Set();
  @query(".ranking-scroll") private readonly scrollContainer!: HTMLElement | null;

  /**
   * Starting again replaces this object, so a request that is still running fills the old one and
   * can't mix two rankings. Lit doesn't observe the field, so the loading code requests updates
   * itself.
   */
  private pages = new LeaderboardPages(this.leaderboardSource);

  override createRenderRoot(): this {
    // Renders without a shadow root, so the page's styles apply to the rows.
    return this;
  }

  @onDocument("userMeResponse")
  handleUserMe({ detail }: DocumentEventMap["userMeResponse"]): void {
    const publicId = detail ? detail.player.publicId : undefined;
    // Further events for the same account are ignored. Signing out gives undefined, which differs
    // from the former id and clears the player.
    if (publicId !== this.currentUserId) this.setPlayer(detail);
  }

  private setPlayer(userMe: UserMeResponse | false): void {
    this.userMeForLeaderboard = userMe;
    this.handleTabActivated();
  }

  private get currentUserId(): string | undefined {
    return this.userMeForLeaderboard ? this.userMeForLeaderboard.player.publicId : undefined;
  }

  // Loading the pages.

  override willUpdate(changed: PropertyValues<this>): void {
    // In the first update the old value is undefined. Nothing is loaded then, as `ensureLoaded`
    // does that when the page opens.
    const isFirst = changed.get("leaderboardSource") === undefined;
    if (changed.has("leaderboardSource") && !isFirst) void this.loadPlayerLeaderboard(true);
  }

  async ensureLoaded(): Promise<void> {
    // After a failed first request both are false, so opening the page again makes another try.
    const { hasLoadedPlayers, isLoading } = this.pages;
    if (!hasLoadedPlayers && !isLoading) await this.loadPlayerLeaderboard(true);
  }

  /** Loads the next page. With `reset`, starts again with the first one. */
  async loadPlayerLeaderboard(reset = false): Promise<void> {
    if (reset) this.pages = new LeaderboardPages(this.leaderboardSource);
    const { pages } = this;
    // `loadNext` sets `isLoading` before it first waits, so the update requested next already
    // shows the spinner. Awaiting it here would show the change only at the end.
    const loading = pages.loadNext();
    this.requestUpdate();
    const hasNewRows = await loading;
    // Meanwhile, the player may have opened the other ranking.
    if (pages !== this.pages) return;
    this.requestUpdate();
    // False after a failure, at the service's limit, or if a page was already loading. The update
    // above has then shown the new state.
    if (!hasNewRows) return;
    this.handleTabActivated();
    // `setPlayer` also checks the own entry again, which can appear or change its place once the
    // account is known.
    if (reset) this.setPlayer(await getUserMeCached());
  }

  /** Call this after the rows have become visible or have changed. */
  handleTabActivated(): void {
    // Heights are only right once the new rows are in the document. If they don't fill the box,
    // another page is loaded, whose end leads here again, until the list is long enough or has no
    // more pages.
    void this.updateComplete.then(() => {
      this.maybeLoadMorePlayers();
      requestAnimationFrame(() => this.updateStickyVisibility());
    });
  }

  private readonly handleScroll = (): void => {
    this.updateStickyVisibility();
    this.maybeLoadMorePlayers();
  };

  private isVisible(): boolean {
    // An element inside a hidden page has no boxes, and its measurements would all be zero.
    return this.getClientRects().length > 0;
  }

  private maybeLoadMorePlayers(): void {
    const { isLoading, playerHasMore, hasFailed, hasLoadedPlayers } = this.pages;
    // After a failure, scrolling doesn't send the request again; the button for another try does.
    // The first page isn't loaded from here either.
    if (isLoading || !playerHasMore || hasFailed || !hasLoadedPlayers) return;
    if (!this.scrollContainer || !this.isVisible()) return;
    const { scrollTop, clientHeight, scrollHeight } = this.scrollContainer;
    // With a height of 600 and a content of 2600 pixels, loading starts at a scroll position of
    // 1808, as 1808 + 600 = 2600 - 192. A height of 0 would make an unmeasured list look like one
    // scrolled to its end.
    if (clientHeight === 0 || scrollTop + clientHeight < scrollHeight - preloadDistance) return;
    void this.loadPlayerLeaderboard();
  }

  /** Shows the player's own entry at the bottom while its row isn't fully visible. */
  private updateStickyVisibility(): void {
    const box = this.scrollContainer?.getBoundingClientRect();
    if (!box || !this.isVisible() || !entryOfPlayer(this.pages, this.userMeForLeaderboard)) {
      this.showStickyUser = false;
      return;
    }
    const row = this.querySelector('[data-current-user="true"]')?.getBoundingClientRect();
    // Without a row, the player isn't on the loaded pages, so the bar is shown. In a box from 100
    // to 700, a row from 690 to 730 is cut off at the bottom and counts as not visible.
    this.showStickyUser = !row || row.top < box.top || row.bottom > box.bottom;
  }

  // Actions of the player.

  private canChallengePlayer(playerId: string): boolean {
    // Duels are offered in the 1v1 ranking only, and need a known account other than the one in
    // the row.
    return (
      this.leaderboardSource === "ranked" &&
      !isSelfHostFeatureOff("challengeDuels") &&
      hasParityCapability("challengeDuels") &&
      this.currentUserId !== undefined &&
      this.currentUserId !== playerId
    );
  }

  private async handleLeaderboardReport(entry: LeaderboardEntry): Promise<void> {
    if (!(await reportName(entry))) return;
    // A new set is needed, because Lit compares by identity and wouldn't render again after a
    // change inside the old one.
    this.reportedPlayerIds = new Set([...this.reportedPlayerIds, entry.playerId]);
  }

  // Rendering.

  override render() {
    const { playerData, hasFailed, isLoading } = this.pages;
    // The large spinner and the error page are for an empty list. If a later page is loading or
    // has failed, the rows stay and the foot of the table shows it.
    if (playerData.length === 0 && isLoading) return renderSpinner("size-12 min-h-60");
    if (playerData.length === 0 && hasFailed) {
      return html`
        <div class="ranking-notice" role="alert">
          <span class="text-4xl" aria-hidden="true">⚠️</span>
          <p>${translate("leaderboard_modal.error")}</p>
          ${this.renderRetry(true)}
        </div>
      `;
    }
    return this.renderTable();
  }

  /**
   * Without `reset`, the page that failed is requested again and the loaded rows are kept, since
   * the page number only rises after a success.
   */
  private renderRetry(reset: boolean) {
    return html`
      <button
        type="button"
        class="setting-small-button"
        @click=${() => this.loadPlayerLeaderboard(reset)}
      >
        ${translate("leaderboard_modal.try_again")}
      </button>
    `;
  }

  private renderTable() {
    const { playerData, hasLoadedPlayers } = this.pages;
    // May be an entry made from the account's data, which matches no row. Then no row is marked as
    // the player's own, and the bar at the bottom stands in for it.
    const own = entryOfPlayer(this.pages, this.userMeForLeaderboard);
    const headings = ["rank", "player", "report_player", "elo", "games", "win_loss_ratio"] as const;
    return html`
      <div
        class="ranking-scroll app-page-scroll ${this.showStickyUser ? "pb-24" : ""}"
        @scroll=${this.handleScroll}
      >
        <div class="ranking ${this.leaderboardSource}" role="table" aria-label=${translate("leaderboard_modal.title")}>
          <div class="ranking-row head" role="row">
            ${headings.map(
              (name) => html`
                <span role="columnheader">${translate(`leaderboard_modal.${name}`)}</span>
              `,
            )}
          </div>
          ${repeat(
            playerData,
            ({ playerId }) => playerId,
            (entry) => this.renderRow(entry, entry.playerId === own?.playerId),
          )}
        </div>
        ${
          hasLoadedPlayers && playerData.length === 0
            ? html`<p class="ranking-notice">${translate("leaderboard_modal.no_data_yet")}</p>`
            : this.renderFoot()
        }
      </div>
      ${own ? this.renderOwnStanding(own) : nothing}
    `;
  }

  private renderFoot() {
    if (this.pages.isLoading) return renderSpinner("size-6");
    return this.pages.hasFailed
      ? html`<div class="ranking-notice">${this.renderRetry(false)}</div>`
      : nothing;
  }

  private renderRow(entry: LeaderboardEntry, isOwn: boolean) {
    // A win rate of exactly 0.5 gets the "text-safe" colour. A player without games has a rate of
    // 0 and gets the other one.
    const { rank, playerId, clanTag, elo, games, winRate } = entry;
    const name = nameWithoutTag(entry);
    const medal = medals[rank - 1];
    return html`
      <div class="ranking-row" role="row" data-current-user=${isOwn}>
        <span role="cell">
          <span class="ranking-rank ${medal?.metal ?? ""}">${medal?.emoji ?? localNumber(rank)}</span>
        </span>
        <span role="cell">
          <span class="ranking-player" dir=${textDirection(clanTag ?? "", name)}>
            ${clanTag ? html`<bdi class="ranking-tag">${clanTag}</bdi>` : nothing}
            <button
              type="button"
              class="ranking-name"
              @click=${() => openPlayerProfile(playerId)}
            >
              ${name}
            </button>
          </span>
        </span>
        <span role="cell">${this.renderActions(entry, isOwn)}</span>
        <span role="cell" class="font-bold text-white">${localNumber(elo)}</span>
        <span role="cell">
          ${localNumber(games)}
          <small class="md:hidden">${translate("leaderboard_modal.games")}</small>
        </span>
        <span role="cell">
          <b class=${winRate >= 0.5 ? "text-safe" : "text-danger"}>
            ${localizeDigits(formatPercent(winRate), currentLanguage())}
          </b>
          <small>${translate("leaderboard_modal.ratio")}</small>
        </span>
      </div>
    `;
  }

  private renderActions(entry: LeaderboardEntry, isOwn: boolean) {
    const { playerId } = entry;
    const reportLabel = translate("leaderboard_modal.report_player");
    // Without a known account, or in the player's own row, a dash takes the place of the report
    // button.
    const canReport = this.currentUserId !== undefined && !isOwn;
    return html`
      ${
        this.canChallengePlayer(playerId)
          ? html`
            <button type="button" class="contest-button small main" @click=${() => challengeToDuel(entry)}>
              ${translate("duel_challenge.challenge_btn")}
            </button>
          `
          : nothing
      }
      ${
        canReport
          ? html`
            <button
              type="button"
              class="contest-button small"
              title=${reportLabel}
              ?disabled=${this.reportedPlayerIds.has(playerId)}
              @click=${() => this.handleLeaderboardReport(entry)}
            >
              ${reportLabel}
            </button>
          `
          : "—"
      }
    `;
  }

  /**
   * Stays in the document as long as there is an own entry; `showStickyUser` only switches its
   * class and whether screen readers skip it. Rank 0 means that the rank isn't known, so a dash is
   * shown.
   */
  private renderOwnStanding(own: LeaderboardEntry) {
    return html`
      <div class="ranking-own ${this.showStickyUser ? "shown" : ""}" aria-hidden=${!this.showStickyUser}>
        <span class="ranking-rank">${own.rank === 0 ? "–" : localNumber(own.rank)}</span>
        <span class="min-w-0 flex-1">
          <small>${translate("leaderboard_modal.your_ranking")}</small>
          <span class="block truncate font-bold text-white"><bdi>${nameWithoutTag(own)}</bdi></span>
        </span>
        <span class="text-end">
          <small>${translate("leaderboard_modal.elo")}</small>
          <span class="block font-bold text-white">${localNumber(own.elo)}</span>
        </span>
      </div>
    `;
  }
}

function renderSpinner(size: string) {
  return html`
    <div class="ranking-notice" role="status">
      <div class="animate-spin rounded-full border-4 border-white/20 border-t-white ${size}"></div>
      <p>${translate("leaderboard_modal.loading")}</p>
    </div>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "leaderboard-player-list": LeaderboardPlayerList;
  }
}
