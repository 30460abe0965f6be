import { html, nothing } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import type { ClientInfo, LobbyInfo, PublicLobbyInfo } from "../../../protocol/connection/lobby";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { GameMode, GameType } from "../../../protocol/vocabulary";
import { chosenNationCount } from "../../../simulation/match/nationRoster";
import { getGameSessionLastTurn } from "../../api/routing/gameSessionPins";
import { resolveJoinSlot } from "../../api/routing/resolveJoinSlot";
import type { EventBus } from "../../foundation/EventBus";
import { findElement } from "../../foundation/page/findElement";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isAppMode, isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { crazyGames } from "../../foundation/platform/crazyGames";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { BaseModal } from "../../kit/modal/BaseModal";
import { onDocument } from "../../kit/pageListeners";
import { acquireScreenWakeLock, releaseScreenWakeLock } from "../../session/device/screenWakeLock";
import type { JoinLobbyDetail } from "../../session/JoinLobbyDetail";
import { companions } from "../../session/joining/companions";
import { LobbyInfoEvent } from "../../session/match/LobbyInfoEvent";
import { cachedMapLoader } from "../../session/stores/cachedMapLoader";
import { isTouchLayout } from "../../session/UiState";
import { findArchivedGame } from "./findArchivedGame";
import { extractLobbyIdFromUrl, normalizeLobbyId } from "./lobbyIds";
import { createPrivateGame, startPrivateGame } from "./privateGames";
import { renderGameConfig } from "./renderGameConfig";
import { renderIdForm } from "./renderIdForm";
import { renderLobbyStatus } from "./renderLobbyStatus";
import { renderStartButton } from "./renderStartButton";
import { hasJoinAckTimedOut, isTrackedLobbyEvent, toPublicGameInfo } from "./waitingState";
import "../../kit/widgets/CopyButton";
import "../../kit/widgets/OButton";
import "./LobbyPlayerView";

const tickMs = 1000;
const archiveMessages = {
  not_found: "private_lobby.not_found",
  version_mismatch: "private_lobby.version_mismatch",
  error: "private_lobby.error",
} as const;

/** Leads into a lobby that somebody named, and shows every lobby until its match begins. */
@customElement("join-lobby-modal")
export class JoinLobbyModal extends BaseModal {
  /** Brings the news of the lobby. */
  eventBus?: EventBus;

  @query("#lobbyIdInput") private readonly lobbyIdInput!: HTMLInputElement | null;

  /** The lobby on screen. Empty shows the form that asks for one. */
  @state() private currentLobbyId = "";
  @state() private currentClientID = "";
  /** The server has not let the player in yet. */
  @state() private isConnecting = true;
  @state() gameConfig?: GameConfig;
  @state() players: readonly ClientInfo[] = [];
  /** As many as the map has by itself. */
  @state() private nationCount = 0;
  /** By the clock of this device, in milliseconds since the epoch. */
  @state() lobbyStartAt?: number;
  @state() private lobbyCreatorClientID?: string;

  private isGreeted = false;
  joinedAt?: number;
  lastPublicLobbyInfo?: PublicLobbyInfo;
  /** How far the server's clock is ahead. */
  private clockOffset = 0;
  private leaveLobbyOnClose = true;
  /** The page stays as it is until the match covers it. */
  private isMatchComing = false;
  private isOnScreen = false;
  /** From the moment a lobby is on screen until another one is, or none. */
  private tracking = new AbortController();
  private countdownTimerId?: ReturnType<typeof setInterval>;
  private joinAckWatchdogId?: ReturnType<typeof setInterval>;

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.stopWatching();
  }

  /** Without an id it asks for one. The router opens it like that, also with a lobby on screen. */
  override open(lobbyId = "", publicLobbyInfo?: PublicLobbyInfo): void {
    if (lobbyId) this.startTrackingLobby(lobbyId, publicLobbyInfo);
    super.open();
    if (!this.currentLobbyId) void this.awaitId();
    else if (lobbyId && !publicLobbyInfo) void this.handleUrlJoin(lobbyId);
  }

  /** There is nothing else to do here. On a phone, the keyboard would cover the page. */
  private async awaitId(): Promise<void> {
    await this.updateComplete;
    if (!isTouchLayout()) this.lobbyIdInput?.focus();
  }

  protected override shouldUpdate(): boolean {
    return !this.isMatchComing;
  }

  protected override onOpen(): void {
    this.isMatchComing = false;
    if (this.isOnScreen) return;
    this.isOnScreen = true;
    this.leaveLobbyOnClose = true;
    void acquireScreenWakeLock();
  }

  protected override onClose(): void {
    if (!this.isOnScreen) return;
    this.isOnScreen = false;
    releaseScreenWakeLock();
    const lobby = this.currentLobbyId;
    this.resetTrackingState();
    if (this.leaveLobbyOnClose) {
      if (lobby) this.raise("leave-lobby", { lobby });
      this.updateHistory("/");
    }
    if (this.lobbyIdInput) this.lobbyIdInput.value = "";
    this.forgetLobby();
    this.isConnecting = true;
  }

  /** The player gives the lobby up. */
  closeAndLeave(): void {
    if (this.currentLobbyId) this.leaveLobby();
    this.updateHistory("/");
    this.leaveLobbyOnClose = false;
    this.close();
  }

  /** The match begins, and the player is in it. */
  closeWithoutLeaving(): void {
    this.isMatchComing = true;
    this.leaveLobbyOnClose = false;
    this.close({ restorePlayPage: false });
  }

  /** Back from the form leads home. */
  leaveLobby(): void {
    if (this.currentLobbyId) this.raise("leave-lobby", { lobby: this.currentLobbyId });
    else if (this.isOnScreen) this.close();
  }

  @onDocument("leave-lobby")
  handleLeaveLobby({ detail }: DocumentEventMap["leave-lobby"]): void {
    if (!this.currentLobbyId || (detail?.lobby && detail.lobby !== this.currentLobbyId)) return;
    this.leaveLobbyOnClose = false;
    this.resetTrackingState();
    this.close();
  }

  /** To go on with after the player has signed in. */
  getPendingPublicJoin(): { gameID: string; publicLobbyInfo: PublicLobbyInfo } | null {
    const { currentLobbyId: gameID, lastPublicLobbyInfo: publicLobbyInfo } = this;
    return gameID && publicLobbyInfo ? { gameID, publicLobbyInfo } : null;
  }

  isPrivateLobby(): boolean {
    return this.gameConfig?.gameType === GameType.Private;
  }

  private raise(name: string, detail: object): void {
    this.dispatchEvent(new CustomEvent(name, { detail, bubbles: true, composed: true }));
  }

  private updateHistory(url: string): void {
    if (!crazyGames.isOnCrazyGames() && !isAppMode()) history.replaceState(history.state, "", url);
  }

  // The way to a lobby.

  private readonly joinLobbyFromInput = (event: Event): void => {
    event.preventDefault();
    const id = normalizeLobbyId(this.lobbyIdInput?.value ?? "");
    if (!id) {
      this.say("private_lobby.not_found", "red");
      return;
    }
    this.setLobbyId(id);
    console.log(`Joining lobby with ID: ${id}`);
    this.startTrackingLobby(id);
    void this.handleUrlJoin(id);
  };

  private setLobbyId(text: string): void {
    const id = extractLobbyIdFromUrl(text.trim());
    // Writing back what is there would move the caret.
    if (this.lobbyIdInput && this.lobbyIdInput.value !== id) this.lobbyIdInput.value = id;
  }

  private readonly paste = async (): Promise<void> => {
    try {
      this.setLobbyId(await navigator.clipboard.readText());
    } catch (error) {
      console.error("Failed to read clipboard contents: ", error);
    }
  };

  /** A lobby that still gathers, or a match that can be watched again. */
  private async handleUrlJoin(lobbyId: string): Promise<void> {
    const { signal } = this.tracking;
    try {
      if (await this.checkActiveLobby(lobbyId, signal)) return;
      if (isSelfHostFeatureOff("archivedReplays")) {
        this.refuse("self_host_ui.archived_replay_unavailable");
        return;
      }
      const archived = await findArchivedGame(lobbyId, signal);
      signal.throwIfAborted();
      if (archived.result !== "success") {
        this.refuse(archiveMessages[archived.result]);
        return;
      }
      // Nobody has to let the player into a match that is over.
      clearInterval(this.joinAckWatchdogId);
      this.join({ gameID: lobbyId, gameRecord: archived.gameRecord, source: "private" });
    } catch (error) {
      if (signal.aborted) return;
      console.error("Error checking lobby:", error);
      this.refuse("private_lobby.error");
    }
  }

  /** False when there is no such lobby. */
  private async checkActiveLobby(lobbyId: string, signal: AbortSignal): Promise<boolean> {
    const found = await resolveJoinSlot(lobbyId, signal, { allowAlternateAfterMisses: true });
    signal.throwIfAborted();
    if (!found.ok) {
      if (found.reason === "game_missing") return false;
      this.refuse("error_modal.connection_error");
      return true;
    }
    // Nobody waits for the server while the player is asked, or plays the tutorial.
    clearInterval(this.joinAckWatchdogId);
    const isPassed = await companions.tutorial.ensureTutorialBeforeMultiplayer({
      source: "private",
    });
    // The player may have gone on to another lobby.
    if (this.currentLobbyId && this.currentLobbyId !== lobbyId) return true;
    if (!isPassed) {
      this.resetTrackingState();
      this.close();
      return true;
    }
    if (this.currentLobbyId) {
      this.startJoinAckWatchdog();
    } else {
      this.startTrackingLobby(lobbyId);
      super.open();
    }
    this.join({ gameID: lobbyId, source: "private" });
    return true;
  }

  private join(detail: JoinLobbyDetail): void {
    this.raise("join-lobby", detail);
  }

  /** Back to the form, where the id can be mended. */
  private refuse(messageKey: TextKey): void {
    const id = this.currentLobbyId;
    this.resetTrackingState();
    this.say(messageKey, "red");
    void this.updateComplete.then(() => this.setLobbyId(id));
  }

  private say(messageKey: TextKey, color: string): void {
    showMessage(translate(messageKey), color, 3000);
  }

  // The lobby on screen.

  private startTrackingLobby(lobbyId: string, lobby?: LobbyInfo | PublicLobbyInfo): void {
    this.resetTrackingState();
    this.forgetLobby();
    this.tracking = new AbortController();
    this.currentLobbyId = lobbyId;
    this.isConnecting = true;
    this.startLobbyUpdates();
    this.startJoinAckWatchdog();
    if (!lobby) return;
    this.updateFromLobby(lobby);
    // Whoever sees the others is let in already.
    if ("clients" in lobby && lobby.clients) this.isConnecting = false;
  }

  private resetTrackingState(): void {
    this.tracking.abort();
    this.stopWatching();
    this.currentLobbyId = "";
    this.currentClientID = "";
    this.isConnecting = false;
  }

  private stopWatching(): void {
    this.eventBus?.off(LobbyInfoEvent, this.handleLobbyInfo);
    clearInterval(this.countdownTimerId);
    clearInterval(this.joinAckWatchdogId);
    this.countdownTimerId = undefined;
  }

  private forgetLobby(): void {
    this.gameConfig = undefined;
    this.players = [];
    this.nationCount = 0;
    this.lobbyStartAt = undefined;
    this.lobbyCreatorClientID = undefined;
    this.lastPublicLobbyInfo = undefined;
    this.joinedAt = undefined;
    this.isGreeted = false;
    this.clockOffset = 0;
  }

  private startLobbyUpdates(): void {
    if (!this.eventBus) {
      console.warn("JoinLobbyModal: eventBus not set, cannot subscribe to lobby updates");
      return;
    }
    this.eventBus.off(LobbyInfoEvent, this.handleLobbyInfo);
    this.eventBus.on(LobbyInfoEvent, this.handleLobbyInfo);
  }

  @onDocument("network-recovered", "session-recovered")
  resumeLobbyUpdates(): void {
    if (this.currentLobbyId) this.startLobbyUpdates();
  }

  private readonly handleLobbyInfo = ({ lobby, myClientID }: LobbyInfoEvent): void => {
    const trackingLobbyId = this.currentLobbyId;
    if (!isTrackedLobbyEvent({ trackingLobbyId, eventGameId: lobby.gameID })) return;
    this.currentClientID = myClientID;
    if (myClientID) this.isConnecting = false;
    this.clockOffset = lobby.serverTime - Date.now();
    this.updateFromLobby(lobby);
    this.greet();
  };

  /** Says what there is to wait for. Only a private lobby has a host, and only others wait. */
  private greet(): void {
    if (this.isConnecting || this.isGreeted || !this.gameConfig) return;
    this.isGreeted = true;
    if (this.gameConfig.entryFee) dispatchDocumentEvent("wallet-refresh-requested");
    if (!this.isPrivateLobby()) return;
    if (this.isHost) void this.openHostPage();
    else this.say("private_lobby.joined_waiting", "green");
  }

  /** Whoever has made the lobby and reloads the page sets it up again. */
  private async openHostPage(): Promise<void> {
    const { signal } = this.tracking;
    try {
      // The server refuses whoever only stands in for a host who has left.
      await createPrivateGame(this.currentLobbyId);
      await import("./HostLobbyModal");
    } catch {
      return;
    }
    const { currentLobbyId: gameID, gameConfig, players: clients, currentClientID } = this;
    if (signal.aborted || !gameConfig) return;
    this.leaveLobbyOnClose = false;
    this.close({ restorePlayPage: false });
    findElement("host-lobby-modal")?.openAgain({
      gameID,
      gameConfig,
      clients,
      lobbyCreatorClientID: currentClientID,
    });
  }

  private get isHost(): boolean {
    return this.currentClientID !== "" && this.currentClientID === this.lobbyCreatorClientID;
  }

  private updateFromLobby(lobby: LobbyInfo | PublicLobbyInfo): void {
    this.players = ("clients" in lobby && lobby.clients) || [];
    this.lastPublicLobbyInfo = toPublicGameInfo(lobby);
    const { startsAt, gameConfig } = lobby;
    this.lobbyStartAt = startsAt === undefined ? undefined : startsAt - this.clockOffset;
    this.syncCountdownTimer();
    if (gameConfig) {
      const isNewMap = gameConfig.gameMap !== this.gameConfig?.gameMap;
      this.gameConfig = gameConfig;
      if (isNewMap) void this.loadNationCount(gameConfig);
    }
    this.lobbyCreatorClientID =
      "lobbyCreatorClientID" in lobby ? lobby.lobbyCreatorClientID : undefined;
  }

  private async loadNationCount({ gameMap }: GameConfig): Promise<void> {
    let count = 0;
    try {
      count = (await cachedMapLoader.getMapData(gameMap).manifest()).nations.length;
    } catch (error) {
      console.warn("Failed to load nation count", error);
    }
    if (this.gameConfig?.gameMap === gameMap) this.nationCount = count;
  }

  private syncCountdownTimer(): void {
    if (this.lobbyStartAt === undefined) {
      clearInterval(this.countdownTimerId);
      this.countdownTimerId = undefined;
    } else {
      this.countdownTimerId ??= setInterval(() => this.safeRequestUpdate(), tickMs);
    }
  }

  private startJoinAckWatchdog(): void {
    clearInterval(this.joinAckWatchdogId);
    this.joinedAt = Date.now();
    this.joinAckWatchdogId = setInterval(() => this.checkForJoinAckTimeout(), tickMs);
  }

  private checkForJoinAckTimeout(): void {
    const { isConnecting, joinedAt } = this;
    if (!hasJoinAckTimedOut({ isConnecting, joinedAt, now: Date.now() })) return;
    clearInterval(this.joinAckWatchdogId);
    showMessage(translate("public_lobby.join_timeout"), "red", 3500);
    this.closeAndLeave();
  }

  override render() {
    return this.renderPage(
      {
        title: translate(this.titleKey),
        onBack: () => this.closeAndLeave(),
        ariaLabel: translate("common.close"),
        rightContent: this.isPrivateLobby()
          ? html`<copy-button dir="ltr" .lobbyId=${this.currentLobbyId}></copy-button>`
          : undefined,
      },
      this.currentLobbyId
        ? this.renderLobby()
        : renderIdForm({
            onSubmit: this.joinLobbyFromInput,
            onType: (text) => this.setLobbyId(text),
            onPaste: this.paste,
          }),
    );
  }

  private get titleKey(): TextKey {
    if (!this.currentLobbyId) return "private_lobby.title";
    // Nobody comes by a link into a lobby that the home screen offers.
    const isPublic = this.gameConfig ? !this.isPrivateLobby() : this.lastPublicLobbyInfo;
    return isPublic ? "public_lobby.title" : "host_modal.title";
  }

  private renderLobby() {
    // Of a match that runs, the server tells no lobby.
    const isBack = !this.gameConfig && getGameSessionLastTurn(this.currentLobbyId) > 0;
    const connectingKey = isBack ? "connection_overlay.reconnecting" : "public_lobby.connecting";
    return html`
      <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
        <div class="mx-auto flex max-w-5xl flex-col gap-6">
          ${
            this.isConnecting || isBack
              ? this.renderLoadingSpinner(translate(connectingKey))
              : html`
                ${this.gameConfig ? renderGameConfig(this.gameConfig) : nothing}
                ${this.players.length > 0 ? this.renderPlayers() : nothing}
              `
          }
        </div>
      </div>
      ${isBack ? nothing : this.renderFooter()}
    `;
  }

  private renderFooter() {
    return html`
      <footer class="app-sticky-action-footer border-t border-white/10 bg-page/60">
        <div class="mx-auto max-w-5xl px-4 pt-4 lg:px-6">
          ${this.isPrivateLobby() ? this.renderPrivateFooter() : renderLobbyStatus(this)}
        </div>
      </footer>
    `;
  }

  private renderPlayers() {
    const { gameConfig, nationCount, players } = this;
    const { gameMode, playerTeams } = gameConfig ?? {};
    const nations = gameConfig && chosenNationCount(gameConfig, nationCount, players.length);
    const creator = this.isPrivateLobby() ? this.lobbyCreatorClientID : undefined;
    return html`
      <lobby-player-view
        .gameMode=${gameMode ?? GameMode.FFA}
        .clients=${players}
        .lobbyCreatorClientID=${creator ?? ""}
        .currentClientID=${this.currentClientID}
        .teamCount=${playerTeams ?? 2}
        .nationCount=${nations ?? nationCount}
      ></lobby-player-view>
    `;
  }

  /** Whom the server has made the host, because the first has left, can begin the match. */
  private renderPrivateFooter() {
    if (this.isHost) {
      const start = () => void startPrivateGame(this.currentLobbyId);
      return renderStartButton(this.players.length, start);
    }
    // The host may have left.
    const isHosted = this.players.some(({ clientID }) => clientID === this.lobbyCreatorClientID);
    const textKey = isHosted ? "private_lobby.joined_waiting" : "host_modal.waiting";
    return html`<o-button block disable .translationKey=${textKey}></o-button>`;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "join-lobby-modal": JoinLobbyModal;
  }
}
