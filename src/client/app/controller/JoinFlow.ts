import type { ServerConfig } from "../../../protocol/site/serverConfig";
import { findUsernameInput } from "../../account/name/guestName";
import {
  getGameSessionLastTurn,
  setGameSessionSource,
  unpinAllGameSessions,
} from "../../api/routing/gameSessionPins";
import { gameAddress, replaceAddress } from "../../api/routing/pageAddress";
import type { EventBus } from "../../foundation/EventBus";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isMatchOn, setPlayerStatus } from "../../foundation/page/playerStatus";
import { showMessage } from "../../foundation/page/showMessage";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { incrementGamesPlayed } from "../../foundation/settings/gamesPlayed";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";
import { forgetLastLobby, rememberLobby } from "../../lobby/private/lastLobby";
import type { JoinLobbyDetail } from "../../session/JoinLobbyDetail";
import {
  hideGameStartingModal,
  showGameStartingModal,
} from "../../session/joining/gameStartingModal";
import { joinAttemptTracker } from "../../session/joining/joinAttemptTracker";
import { joinHooks } from "../../session/joining/joinHooks";
import { isMultiplayerJoinSource, isQueueSource } from "../../session/joining/joinKind";
import type { LeaveMatch } from "../../session/match/joinLobby";
import {
  notifyCatchUpStarted,
  notifyConnectionFatal,
  notifyResyncing,
} from "../../session/overlay/connectionOverlay";
import { showErrorModal } from "../errorModal";
import { findServer } from "./joining/findServer";
import { type Join, JoinAdmission, type JoinInvalidation } from "./joining/JoinAdmission";
import { prepareMatch } from "./joining/prepareMatch";
import { closeJoinView } from "./lobbyPages";
import { forgetLocalMatch, rememberLocalMatch } from "./localMatch";
import {
  clearLastMatch,
  closePagesForMatch,
  leaveClosedPage,
  refreshHome,
  requestWalletRefresh,
  stopLobbyFeed,
} from "./pageParts";
import { hasResyncBudget } from "./resyncBudget";
import { TurnstileTokens } from "./TurnstileTokens";

/** After this time, the server has refunded the entry fee of a lobby that the player left. */
const refundDelayMs = 1500;

/** Joins and leaves matches. The player is in one match at a time. */
export class JoinFlow {
  readonly turnstile = new TurnstileTokens();
  /** The address of the running match. Null in the tutorial, which has no address. */
  currentUrl: string | null = null;
  /** Leaves the match, or the lobby before it. */
  private gameStop: LeaveMatch | null = null;
  private lastJoinLobby: JoinLobbyDetail | null = null;
  private readonly admission = new JoinAdmission();
  private readonly desyncResyncCountByGame = new Map<string, number>();

  constructor(private readonly eventBus: EventBus) {}

  /** Whether the player is in a match or in the lobby before it. */
  get hasJoined(): boolean {
    return this.gameStop !== null;
  }

  async handleJoinLobby(detail: JoinLobbyDetail): Promise<void> {
    const { tutorial } = joinHooks;
    if (isMultiplayerJoinSource(detail.source) && !tutorial.shouldBypassTutorialGate(detail)) {
      const isPassed = await tutorial.ensureTutorialBeforeMultiplayer(detail);
      if (isPassed) await this.handleJoinLobby({ ...detail, tutorialGatePassed: true });
      else reportTutorialRefusal(detail);
      return;
    }
    const join = this.admission.admit(detail);
    if (!join || !this.leaveForNext(join)) return;
    try {
      if (await findServer(join)) await this.enter(join);
      else setPlayerStatus("home");
    } catch (error) {
      if (!join.signal.aborted) this.fail(join, error);
    }
  }

  /** False when the player is already in that match. */
  private leaveForNext({ detail, isLocal, isTutorial, attempt }: Join): boolean {
    const { gameID, source, isDesyncResync = false, isPinnedRecovery } = detail;
    const isSameGame = this.lastJoinLobby?.gameID === gameID;
    if (!isTutorial) this.endTutorial();
    this.lastJoinLobby = detail;
    if (!isLocal && source) setGameSessionSource(gameID, source);
    console.log(`joining lobby ${gameID}`);
    if (source === "challenge-duel") showPage("page-play");
    // Must follow `showPage`: the join page forgets the last lobby when it closes.
    if (!isLocal) rememberLobby(gameID);
    clearLastMatch();
    if (this.gameStop && isSameGame && !isDesyncResync) {
      console.log(`already in lobby ${gameID}, ignoring duplicate join`);
      if (attempt) joinAttemptTracker.complete(attempt.id);
      return false;
    }
    if (this.gameStop) console.log("joining lobby, stopping existing game");
    this.stopMatch({ keepSession: isDesyncResync });
    if (isDesyncResync) {
      setPlayerStatus("rebuilding");
      notifyResyncing();
    } else {
      const joining = source === "challenge-duel" ? "joiningDuel" : "joining";
      setPlayerStatus(isPinnedRecovery ? "returning" : joining, isLocal);
    }
    return true;
  }

  private async enter(join: Join): Promise<void> {
    if (join.isLocal) showGameStartingModal();
    const { joinLobby, lobbyConfig, matchPage } = await prepareMatch(join, this.turnstile);
    this.gameStop = joinLobby(
      this.eventBus,
      lobbyConfig,
      () => this.onGamePrestart(join),
      () => this.onGameStart(join, lobbyConfig.serverConfig),
      matchPage,
    );
  }

  private fail({ detail, attempt }: Join, failure: unknown): void {
    console.error("Failed to join lobby", failure);
    if (attempt) joinAttemptTracker.fail(attempt.id, "join_error");
    this.goHome();
    closeJoinView();
    refreshHome();
    hideGameStartingModal();
    const { message, stack } = failure instanceof Error ? failure : new Error(String(failure));
    showErrorModal({
      error: message,
      message: stack,
      gameID: detail.gameID,
      clientID: detail.gameStartInfo?.players[0]?.clientID ?? null,
      heading: "error_modal.connection_error",
      isClosable: true,
    });
  }

  // The match begins.

  private onGamePrestart({ detail, isTutorial }: Join): void {
    console.log("Closing modals");
    const usernameInput = findUsernameInput();
    if (usernameInput) usernameInput.validationError = "";
    closePagesForMatch();
    stopLobbyFeed();
    if (!isTutorial) crazyGames.loadingStart();
    if (getGameSessionLastTurn(detail.gameID) === 0) {
      showGameStartingModal();
    } else if (!detail.isDesyncResync) {
      setPlayerStatus("returning");
      notifyCatchUpStarted();
    }
  }

  private onGameStart(
    { detail, attempt, isLocal, isTutorial }: Join,
    serverConfig: ServerConfig,
  ): void {
    if (attempt) joinAttemptTracker.complete(attempt.id);
    setPlayerStatus(isMatchOn() ? "rebuilding" : "notRunning");
    if (isTutorial) return;
    incrementGamesPlayed();
    crazyGames.loadingStop();
    void crazyGames.gameplayStart();
    // Going back from the match leads to this address, which reloads the home screen.
    if (location.hash === "") replaceAddress("/#refresh");
    if (isLocal) rememberLocalMatch(detail.gameID);
    else forgetLocalMatch();
    history.pushState(null, "", gameAddress(serverConfig, detail.gameID, "live="));
    this.currentUrl = location.href;
  }

  // The match ends.

  /** Leaves the match. Returns false instead if the player is still playing and would lose it. */
  leaveUnlessPlaying(): boolean {
    return this.gameStop?.() !== false;
  }

  /** For a page that is closing: leaves the match in a way that it can be resumed. */
  suspend(): void {
    this.gameStop?.(true, { keepSession: true });
  }

  private stopMatch({ keepSession = false } = {}): void {
    const { gameStop } = this;
    this.gameStop = null;
    this.currentUrl = null;
    gameStop?.(true, { keepSession });
  }

  private goHome(): void {
    this.stopMatch();
    forgetLastLobby();
    setPlayerStatus("home");
    this.endTutorial();
  }

  /** Called when a lobby page closes. By then the player may already be joining another lobby. */
  onLobbyLeft(gameID = this.lastJoinLobby?.gameID): void {
    if (!this.lastJoinLobby || gameID === this.lastJoinLobby.gameID) this.handleLeaveLobby();
  }

  handleLeaveLobby(): void {
    this.giveUpJoining("leave-lobby");
    hideGameStartingModal();
    unpinAllGameSessions();
    // Also for private lobbies: after a reload, a public lobby with a fee counts as private.
    if (isMultiplayerJoinSource(this.lastJoinLobby?.source)) {
      setTimeout(requestWalletRefresh, refundDelayMs);
    }
    const hadJoined = this.hasJoined;
    if (hadJoined) console.log("leaving lobby, cancelling game");
    this.goHome();
    this.lastJoinLobby = null;
    replaceAddress("/");
    leaveClosedPage();
    if (!hadJoined) return;
    void crazyGames.gameplayStop();
    refreshHome();
  }

  /** Does nothing when the player is already in another match. */
  stopTutorial(): void {
    if (this.lastJoinLobby?.source !== "tutorial") return;
    this.giveUpJoining("tutorial-stopped");
    this.stopMatch();
    setPlayerStatus("home");
    // The home screen now needs the current public lobbies.
    refreshHome();
  }

  private endTutorial(): void {
    if (this.lastJoinLobby?.source !== "tutorial") return;
    this.lastJoinLobby = null;
    joinHooks.tutorial.finishTutorialMatch("failed");
  }

  giveUpJoining(outcome: string): void {
    this.admission.giveUp(outcome);
  }

  onJoinInvalidated(invalidation: JoinInvalidation): void {
    if (this.admission.invalidate(invalidation) && !this.hasJoined) setPlayerStatus("home");
  }

  /** Rebuilds the match from its turns, because its state differs from that of other players. */
  async handleDesyncResync(gameID = this.lastJoinLobby?.gameID): Promise<void> {
    if (!gameID) return;
    const count = this.desyncResyncCountByGame.get(gameID) ?? 0;
    if (!hasResyncBudget(count)) {
      // The match cannot go on, so stop showing that it reconnects.
      notifyConnectionFatal();
      showErrorModal({
        error: "desync from server: resync budget exhausted",
        message: "",
        gameID,
        clientID: null,
        heading: "error_modal.desync_notice",
        isClosable: true,
      });
      return;
    }
    this.desyncResyncCountByGame.set(gameID, count + 1);
    await this.handleJoinLobby({ ...this.lastJoinLobby, gameID, isDesyncResync: true });
  }
}

/** Tells the player and the service that found the opponent that this duel is off. */
function reportTutorialRefusal({ source, gameID: gameId }: JoinLobbyDetail): void {
  if (!isQueueSource(source)) return;
  showMessage(translate("duel_challenge.join_aborted"), "red", 4000);
  const reason = "tutorial_blocked";
  dispatchDocumentEvent("duel-join-aborted", { source, gameId, reason });
  if (source === "challenge-duel") {
    dispatchDocumentEvent("duel-challenge-aborted", { gameId, reason });
  }
}
