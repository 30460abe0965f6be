/*
 * Shows one event as a set of cards or as its full leaderboard, and lets the player join a lobby
 * of the event's tier. A refresh runs every 15 seconds, even while the page is closed: refreshMeta
 * fetches the active events, applyActivePayload copies them into the state, and an open page then
 * loads the leaderboard preview. Two events can be involved at once, one that supplies the
 * leaderboard and one that supplies the title, start time and rewards. Answers can arrive late, so
 * both loads check after waiting whether their result still applies.
 */
import { html } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import { publicLobbyTiers } from "../../../protocol/lobby/tiers";
import type {
  ActiveEventsResponse,
  EventLeaderboardEntry,
  EventRewardConfig,
  EventSummary,
} from "../../../protocol/services/events";
import { fetchActiveEvent, fetchEventLeaderboard } from "../../api/services/events";
import { findElement } from "../../foundation/page/findElement";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showPage } from "../../foundation/showPage";
import { pickLocalizedTitle } from "../../foundation/text/eventTexts";
import { localizeDigits } from "../../foundation/text/numberTexts";
import { formatDurationLong } from "../../foundation/text/timeTexts";
import { currentLanguage, translate } from "../../foundation/text/translate";
import { icon } from "../../kit/icons";
import { BaseModal } from "../../kit/modal/BaseModal";
import { onDocument, onWindow } from "../../kit/pageListeners";
import type { EventLeaderboardList } from "./EventLeaderboardList";
import { type EventBoardPhase, viewEvents } from "./eventView";
import "./EventLeaderboardList";
import "./cards/EventBoardFooter";
import "./cards/EventBoardHero";
import "./cards/EventBoardLeaderboardPreview";
import "./cards/EventBoardPlayCta";
import "./cards/EventBoardScoring";
import "./cards/EventBoardTopRewards";
import "./cards/EventBoardYourProgress";

const EVENT_META_REFRESH_MS = 15_000;
/** Has an effect only while a refresh gets no answer: each answer restarts this timer. */
const EVENT_PREVIEW_POLL_MS = 45_000;
const maxPreviewEntries = 5;

/** The page of the current event, or of the last and the next one. */
@customElement("event-board-modal")
export class EventBoardModal extends BaseModal {
  /** The id of the event whose leaderboard is shown. Empty if there is no event. */
  @state() eventId = "";
  /**
   * Already in the player's language, so it must be picked again from titleRow when the language
   * changes.
   */
  @state() eventTitle = "";
  @state() eventTier = "public_10";
  @state() phase: EventBoardPhase = "live";
  @state() secondsRemaining = 0;
  @state() startsAt = "";
  @state() rewardConfig: EventRewardConfig | null = null;
  @state() userRank = 0;
  @state() userPoints = 0;
  @state() pointsToNextRank = 0;
  @state() progressToNextRank = 0;
  @state() hasUserEntry = false;
  @state() previewEntries: readonly EventLeaderboardEntry[] = [];
  @state() showFullLeaderboard = false;
  /** Whether there is an open lobby whose match counts for the event. */
  @state() lobbyAvailable = false;
  @state() loadingMeta = false;
  @state() loadError: string | null = null;

  @query("event-leaderboard-list") private readonly list!: EventLeaderboardList | null;
  /**
   * The event that supplies the title, start time and rewards. Its id differs from eventId when
   * the page shows the last event's leaderboard but announces the next event.
   */
  private titleRow: EventSummary | null = null;
  /** The last event's id if its prizes are paid, else empty. Undefined before the first answer. */
  private rewardedId?: string;
  /**
   * Numbers the refreshes in the order they were started, so that late answers can be recognized.
   */
  private refreshCount = 0;
  /** The number of the latest refresh with an answer. Answers to earlier ones are ignored. */
  private answeredRefresh = 0;
  private previewTimer?: ReturnType<typeof setInterval>;
  private timers: ReturnType<typeof setInterval>[] = [];

  override connectedCallback(): void {
    super.connectedCallback();
    // Both timers run from connecting to disconnecting, whether the page is open or not. The
    // preview timer is kept apart because it runs only while the page is open.
    this.timers = [
      setInterval(() => void this.refreshMeta(), EVENT_META_REFRESH_MS),
      setInterval(() => this.tickCountdown(), 1000),
    ];
    void this.refreshMeta();
    this.onLobbiesUpdate();
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.timers.forEach(clearInterval);
    clearInterval(this.previewTimer);
  }

  /**
   * Returns to the cards and refreshes at once, as the next regular refresh may be up to 15
   * seconds away.
   */
  protected override onOpen(): void {
    this.showFullLeaderboard = false;
    this.loadError = null;
    void this.refreshMeta();
  }

  protected override onClose(): void {
    clearInterval(this.previewTimer);
  }

  /** While the page is closed, it still loads data, but doesn't render. */
  override shouldUpdate(): boolean {
    // The first update passes even while the page is closed. After that, closed pages skip
    // rendering.
    return this.isModalOpen || !this.hasUpdated;
  }

  private tickCountdown(): void {
    // Counts down between refreshes and stops at 0. Each applied answer replaces the value, so a
    // drifting timer is corrected within a few ticks of the next refresh.
    if (this.isModalOpen && this.secondsRemaining > 0) this.secondsRemaining--;
  }

  async refreshMeta(): Promise<void> {
    const refresh = ++this.refreshCount;
    // Placeholders appear only when there is no event yet. Later refreshes leave the shown cards
    // in place.
    if (!this.eventId) this.loadingMeta = true;
    const reply = await fetchActiveEvent();
    // If refresh 3 was answered before refresh 2, the answer to 2 is dropped because 2 < 3. If 2
    // is answered first, it is applied and 3 replaces it later.
    if (refresh < this.answeredRefresh) return;
    this.answeredRefresh = refresh;
    this.loadingMeta = false;
    if (!reply) {
      this.handleFailedRefresh();
      return;
    }
    this.loadError = null;
    this.applyActivePayload(reply);
    // This is checked after the wait, since the page may have been opened or closed meanwhile. A
    // closed page needs only the event data, not the leaderboard.
    if (!this.isModalOpen) return;
    void this.loadPreview();
    // The list exists only in the full leaderboard view. There, this call repeats a first load
    // that failed and does nothing once the entries are loaded.
    void this.list?.ensureLoaded();
    this.setupPreviewPoll();
  }

  /**
   * An open page replaces its content with the error until a refresh succeeds, which also starts
   * the preview timer again. A closed page forgets its event instead, so the next refresh starts
   * with placeholders.
   */
  private handleFailedRefresh(): void {
    if (this.isModalOpen) {
      this.loadError = translate("events_board.error");
      clearInterval(this.previewTimer);
    } else {
      this.eventId = "";
    }
  }

  applyActivePayload(reply: ActiveEventsResponse): void {
    // Runs before the check for a view, so paid prizes are noticed even if there is no event to
    // show.
    this.updateWalletAfterPrizes(reply);
    const view = viewEvents(reply);
    this.titleRow = view?.titleRow ?? null;
    if (!view) {
      // An open page keeps showing the old event.
      if (!this.isModalOpen) this.eventId = "";
      return;
    }
    // row supplies the leaderboard, tier and the player's standing, while titleRow supplies what
    // is announced. They may be the same event.
    const { phase, row, titleRow, secondsRemaining } = view;
    this.eventId = row.id;
    this.eventTier = row.tier;
    this.phase = phase;
    this.eventTitle = pickLocalizedTitle(titleRow);
    this.rewardConfig = titleRow.rewardConfig ?? row.rewardConfig ?? null;
    this.secondsRemaining = secondsRemaining;
    this.startsAt = titleRow.startsAt;
    // A missing rank means that the player has no entry. The zeros below are then only
    // placeholders, and hasUserEntry tells the two cases apart.
    this.hasUserEntry = row.userRank !== undefined;
    this.userRank = row.userRank ?? 0;
    this.userPoints = row.userPoints ?? 0;
    this.pointsToNextRank = row.pointsToNextRank ?? 0;
    this.progressToNextRank = row.progressToNextRank ?? 0;
    // Must follow the assignment of eventTier, from which the lobby check takes its tier.
    this.onLobbiesUpdate();
  }

  /**
   * Requests a wallet refresh once for each newly rewarded event. The first answer only records
   * the state: undefined to "a" sends nothing, "" to "a" or "a" to "b" sends the request, and "a"
   * to "" sends nothing.
   */
  private updateWalletAfterPrizes({ recent }: ActiveEventsResponse): void {
    const rewardedId = recent?.status === "rewarded" ? recent.id : "";
    const isChanged = this.rewardedId !== undefined && rewardedId !== this.rewardedId;
    if (rewardedId && isChanged) dispatchDocumentEvent("wallet-refresh-requested");
    this.rewardedId = rewardedId;
  }

  /** Shows the old entries until the new ones are loaded. */
  async loadPreview(): Promise<void> {
    const { eventId } = this;
    if (!eventId) return;
    const reply = await fetchEventLeaderboard(eventId, 0, maxPreviewEntries);
    // The event may have changed during the wait. Entries of the old one must not appear under the
    // new one.
    if (!reply || eventId !== this.eventId) return;
    this.previewEntries = reply.entries;
    // After an event, the page shows its leaderboard, but the rewards of the next event.
    if (this.titleRow?.id === eventId) {
      this.rewardConfig = reply.event.rewardConfig ?? this.rewardConfig;
    }
    const own = reply.currentUserEntry;
    // Without an own entry in the reply, the values from the last refresh stay.
    if (!own) return;
    this.hasUserEntry = true;
    this.userRank = own.rank;
    this.userPoints = own.points;
    this.pointsToNextRank = own.pointsToNextRank ?? 0;
    this.progressToNextRank = own.progressToNextRank ?? 0;
  }

  private setupPreviewPoll(): void {
    // Clearing first keeps at most one preview timer, although this runs after every successful
    // refresh of an open page.
    clearInterval(this.previewTimer);
    if (!this.isModalOpen || !this.shouldPollPreview() || !this.eventId) return;
    this.previewTimer = setInterval(() => void this.loadPreview(), EVENT_PREVIEW_POLL_MS);
  }

  private shouldPollPreview(): boolean {
    // Live and ended events are polled, while a scheduled one is not.
    return this.phase !== "scheduled";
  }

  @onWindow("language-selected", "lang-translations-ready")
  onLanguageChange(): void {
    // The stored title is picked again here. The update is requested separately because the other
    // texts are translated during rendering and no state changes with them.
    if (this.titleRow) this.eventTitle = pickLocalizedTitle(this.titleRow);
    this.requestUpdate();
  }

  /**
   * The tier as one of the public lobby tiers, or undefined if it is none of them. Without a known
   * tier no lobby counts as available and the play button joins nothing.
   */
  private get knownTier() {
    return publicLobbyTiers.find((tier) => tier === this.eventTier);
  }

  @onDocument("public-lobbies-update")
  onLobbiesUpdate(event?: DocumentEventMap["public-lobbies-update"]): void {
    // Called without an event after connecting and after each applied answer; then only the mode
    // selector can tell whether a lobby is open. With an event, a lobby listed in its payload is
    // enough. The comparison with true turns a missing tier or selector into false.
    const tier = this.knownTier;
    const selector = findElement("game-mode-selector");
    const isListed = tier !== undefined && Boolean(event?.detail.payload.games[tier]?.length);
    this.lobbyAvailable = isListed || (tier && selector?.hasPublicTierLobby(tier)) === true;
  }

  private readonly onPlayNow = async (): Promise<void> => {
    // The join is awaited before closing. Closing doesn't restore the play page, because a
    // successful join may already have led elsewhere; only if this page is still the current one
    // is the play page shown.
    const tier = this.knownTier;
    if (tier) await findElement("game-mode-selector")?.joinPublicTier(tier);
    this.close({ restorePlayPage: false });
    // Returns to the home page if the join was refused or takes longer.
    if (window.currentPageId === this.id) showPage("page-play");
  };

  private readonly onViewFull = (): void => {
    this.showFullLeaderboard = true;
  };

  /**
   * True before a scheduled event and after an ended one whose successor has a countdown. An ended
   * phase with 3600 seconds left counts as announced, with 0 seconds it doesn't.
   */
  private get isNextAnnounced(): boolean {
    return this.phase === "scheduled" || (this.phase === "ended" && this.secondsRemaining > 0);
  }

  /** The text under a disabled play button. Empty if the button is enabled. */
  playDisabledReason(): string {
    if (this.isNextAnnounced) {
      // The local countdown can reach 0 before a refresh changes the phase, so a general text
      // replaces "starts in 0".
      if (this.secondsRemaining <= 0) return translate("events_board.upcoming");
      const time = localizeDigits(formatDurationLong(this.secondsRemaining), currentLanguage());
      return translate("events_board.starts_in", { time });
    }
    if (this.phase === "ended") return translate("events_board.locked_notice");
    return this.lobbyAvailable ? "" : translate("events_board.lobby_unavailable");
  }

  override render() {
    return this.renderPage(
      {
        title: translate("events_board.title"),
        ariaLabel: translate("common.close"),
      },
      html`
        <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-3 lg:p-4">
          ${this.renderContent()}
        </div>
      `,
      { id: "event-board-modal" },
    );
  }

  private renderContent() {
    // The order matters: an error hides everything else, and the notice about a missing event
    // waits until loading is over. During the first load the cards appear with placeholders.
    if (this.loadError) return html`<p class="p-8 text-center text-red-400">${this.loadError}</p>`;
    if (!this.eventId && !this.loadingMeta) {
      return html`<p class="p-8 text-center text-white/60">${translate("events_board.no_event")}</p>`;
    }
    return this.showFullLeaderboard ? this.renderFullLeaderboard() : this.renderCards();
  }

  /**
   * Going back removes the list element, which ends its polling. If the event changes while the
   * list is shown, the new eventId makes it load again.
   */
  private renderFullLeaderboard() {
    const goBack = () => {
      this.showFullLeaderboard = false;
    };
    return html`
      <div class="flex h-full flex-col gap-3">
        <button type="button" class="event-small-button self-start" @click=${goBack}>
          ${icon("back", "size-4 rtl:-scale-x-100")} ${translate("common.back")}
        </button>
        <event-leaderboard-list .eventId=${this.eventId}></event-leaderboard-list>
      </div>
    `;
  }

  /**
   * Only the hero and the rewards have placeholders. The other cards show their current values
   * during loading. The play button needs both a live phase and an open lobby.
   */
  private renderCards() {
    return html`
      <div class="event-cards">
        <div>
          ${this.loadingMeta ? this.heroSkeleton() : this.renderHero()}
          <event-board-your-progress
            .userRank=${this.userRank}
            .userPoints=${this.userPoints}
            .pointsToNextRank=${this.pointsToNextRank}
            .progressToNextRank=${this.progressToNextRank}
            .hasEntry=${this.hasUserEntry}
          ></event-board-your-progress>
          <event-board-scoring></event-board-scoring>
        </div>
        <div>
          ${this.loadingMeta ? this.rewardsSkeleton() : this.renderRewards()}
          <event-board-leaderboard-preview
            .entries=${this.previewEntries}
            .showViewFull=${this.previewEntries.length > 0}
            @view-full=${this.onViewFull}
          ></event-board-leaderboard-preview>
          <event-board-play-cta
            .disabled=${this.phase !== "live" || !this.lobbyAvailable}
            .disabledReason=${this.playDisabledReason()}
            .scheduledPhase=${this.isNextAnnounced}
            @play-now=${this.onPlayNow}
          ></event-board-play-cta>
        </div>
        <event-board-footer></event-board-footer>
      </div>
    `;
  }

  private renderHero() {
    return html`
      <event-board-hero
        .title=${this.eventTitle}
        .phase=${this.phase}
        .secondsRemaining=${this.secondsRemaining}
        .startsAt=${this.startsAt}
        .eventTier=${this.eventTier}
      ></event-board-hero>
    `;
  }

  private renderRewards() {
    return html`
      <event-board-top-rewards .rewardConfig=${this.rewardConfig}></event-board-top-rewards>
    `;
  }

  private heroSkeleton() {
    return html`
      <div class="event-card event-hero-skeleton animate-pulse items-center py-8" aria-busy="true">
        <span class="h-5 w-24 rounded-full bg-white/10"></span>
        <span class="h-7 w-2/3 rounded-full bg-white/10"></span>
        <span class="h-4 w-1/2 rounded-full bg-white/10"></span>
      </div>
    `;
  }

  private rewardsSkeleton() {
    return html`
      <div class="event-card event-rewards-skeleton animate-pulse" aria-busy="true">
        <span class="mx-auto h-4 w-1/2 rounded-full bg-white/10"></span>
        <div class="grid grid-cols-4 gap-2">
          ${[1, 2, 3, 4].map(() => html`<span class="h-24 rounded-xl bg-white/10"></span>`)}
        </div>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "event-board-modal": EventBoardModal;
  }
}
