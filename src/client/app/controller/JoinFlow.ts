import type { PublicLobbyInfo } from "../../../protocol/connection/lobby";
import type { GameStartInfo } from "../../../protocol/match/gameStart";
import type { ServerConfig } from "../../../protocol/site/serverConfig";
import { currentGuestUsername, findUsernameInput } from "../../account/name/guestName";
import { loadServerConfig, loadServerConfigForJoin } from "../../api/config/loadServerConfig";
import {
  resolveEquippedCosmetics,
  selectedCosmeticRefs,
  selectedPlayerCosmetics,
} from "../../api/cosmetics/equippedCosmetics";
import { getActiveDeploymentSlot } from "../../api/routing/deploymentSlot";
import {
  getGameSessionLastTurn,
  getGameSessionSlot,
  pinGameSessionSlot,
  setGameSessionSource,
  unpinAllGameSessions,
} from "../../api/routing/gameSessionPins";
import { gameAddress, replaceAddress } from "../../api/routing/pageAddress";
import { resolveJoinSlot } from "../../api/routing/resolveJoinSlot";
import type { EventBus } from "../../foundation/EventBus";
import { setInGame } from "../../foundation/page/inGame";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { incrementGamesPlayed } from "../../foundation/settings/gamesPlayed";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";
import type { JoinLobbyDetail } from "../../session/JoinLobbyDetail";
import { companions } from "../../session/joining/companions";
import {
  hideGameStartingModal,
  showGameStartingModal,
} from "../../session/joining/gameStartingModal";
import { type JoinAttempt, joinAttemptTracker } from "../../session/joining/joinAttemptTracker";
import { reportJoinFunnel } from "../../session/joining/joinFunnel";
import {
  isLocalJoin,
  isMultiplayerJoinSource,
  isQueueSource,
} from "../../session/joining/joinKind";
import type { LobbyConfig } from "../../session/LobbyConfig";
import type { LeaveMatch } from "../../session/match/joinLobby";
import {
  notifyCatchUpStarted,
  notifyConnectionFatal,
  notifyGameStarted,
  notifyGameStopped,
  notifyResyncing,
} from "../../session/overlay/connectionOverlay";
import { showErrorModal } from "../errorModal";
import { loadMatchElements } from "../loadElements";
import { closeJoinView, openJoinView } from "./lobbyPages";
import { forgetLocalMatch, rememberLocalMatch } from "./localMatch";
import {
  clearLastMatch,
  closePagesForMatch,
  leaveClosedPage,
  refreshHome,
  requestWalletRefresh,
  stopLobbyFeed,
} from "./pageParts";
import { resolveJoinPlayerName } from "./resolveJoinPlayerName";
import { hasResyncBudget } from "./resyncBudget";
import { TurnstileTokens } from "./TurnstileTokens";

/** By then the server has given back the fee of a lobby that was left. */
const feeReturnMs = 1500;

/** One run on the way into a match. The next one, or the player, may end it at any step. */
interface Join {
  readonly detail: JoinLobbyDetail;
  readonly isLocal: boolean;
  readonly isTutorial: boolean;
  readonly signal: AbortSignal;
  /** For matches with others, whose way is counted. */
  readonly attempt: JoinAttempt | null;
}

/** What tells the page that a join is no longer wanted. */
export interface JoinInvalidation {
  source?: string;
  gameId?: string;
  /** Searches from this number on go on. */
  joinAttemptToken?: number;
}

/** Takes the player into matches and out of them, one at a time. */
export class JoinFlow {
  readonly turnstile = new TurnstileTokens();
  /** The address of the running match. None in the tutorial, which has no address. */
  currentUrl: string | null = null;
  private gameStop: LeaveMatch | null = null;
  private lastJoinLobby: JoinLobbyDetail | null = null;
  private joining = new AbortController();
  /** The lowest search whose match is still wanted, by source. */
  private readonly latestJoinAttemptTokenBySource = new Map<string, number>();
  private readonly desyncResyncCountByGame = new Map<string, number>();

  constructor(private readonly eventBus: EventBus) {}

  /** Also true while the player waits in its lobby. */
  get isInMatch(): boolean {
    return this.gameStop !== null;
  }

  async handleJoinLobby(detail: JoinLobbyDetail): Promise<void> {
    const { tutorial } = companions;
    if (isMultiplayerJoinSource(detail.source) && !tutorial.shouldBypassTutorialGate(detail)) {
      const isPassed = await tutorial.ensureTutorialBeforeMultiplayer(detail);
      if (isPassed) await this.handleJoinLobby({ ...detail, tutorialGatePassed: true });
      else reportTutorialRefusal(detail);
      return;
    }
    const join = this.admit(detail);
    if (!join) return;
    const { attempt, signal, isLocal } = join;
    const { gameID, source } = detail;

    const isSameGame = this.lastJoinLobby?.gameID === gameID;
    const isResync = detail.isDesyncResync === true;
    if (!join.isTutorial) this.endTutorial();
    this.lastJoinLobby = detail;
    if (!isLocal && source) setGameSessionSource(gameID, source);
    console.log(`joining lobby ${gameID}`);
    if (source === "challenge-duel") showPage("page-play");
    clearLastMatch();
    companions.duels.setDuelEventsInGame(!isLocal);

    if (this.gameStop && isSameGame && !isResync) {
      console.log(`already in lobby ${gameID}, ignoring duplicate join`);
      if (attempt) joinAttemptTracker.complete(attempt.id);
      return;
    }
    if (this.gameStop) {
      console.log("joining lobby, stopping existing game");
      this.stopMatch({ isResync });
    }
    try {
      if (!(await this.findServer(join))) return;
      if (isLocal) showGameStartingModal();
      // The opponent may take a while, and the home screen says nothing of it.
      if (source === "challenge-duel" && !isResync) {
        showMessage(translate("duel_challenge.joining_game"), "green");
      }
      const { joinLobby, lobbyConfig, matchPage } = await this.prepare(join);
      this.gameStop = joinLobby(
        this.eventBus,
        lobbyConfig,
        () => this.onGamePrestart(join),
        () => this.onGameStart(join, lobbyConfig.serverConfig),
        matchPage,
      );
    } catch (error) {
      if (!signal.aborted) this.fail(join, error);
    }
  }

  /** The join that goes on from here has no other beside it. */
  private admit(detail: JoinLobbyDetail): Join | null {
    const { gameID, source, joinAttemptToken: token } = detail;
    const isLocal = isLocalJoin(detail);
    // Before the join is counted, which would end the one that the newer search has begun.
    if (source && isQueueSource(source) && typeof token === "number") {
      if (token < (this.latestJoinAttemptTokenBySource.get(source) ?? 0)) return null;
      this.latestJoinAttemptTokenBySource.set(source, token);
    }
    let attempt: JoinAttempt | null = null;
    // Nobody has tapped twice where the page itself takes a match up again.
    const isRepeatWanted = detail.isDesyncResync || detail.isPinnedRecovery;
    if (isLocal || isRepeatWanted) joinAttemptTracker.cancel("superseded");
    if (!isLocal && isMultiplayerJoinSource(source)) {
      const begun = joinAttemptTracker.begin({ gameID, source });
      if (begun === "debounced") return null;
      attempt = begun;
    }
    this.joining.abort();
    this.joining = new AbortController();
    const { signal } = this.joining;
    return { detail, isLocal, isTutorial: source === "tutorial", signal, attempt };
  }

  /** False when the player cannot go there, and has been told so. */
  private async findServer({ detail, attempt, signal }: Join): Promise<boolean> {
    const { gameID, source, publicLobbyInfo, isDesyncResync, isPinnedRecovery } = detail;
    if (!attempt || isDesyncResync || isPinnedRecovery) return true;
    if (source === "public") return this.findPublicLobby(attempt, signal, publicLobbyInfo);
    const slot = await getActiveDeploymentSlot(signal);
    signal.throwIfAborted();
    if (slot && !getGameSessionSlot(gameID)) pinGameSessionSlot(gameID, slot, false);
    return true;
  }

  private async findPublicLobby(
    { id, gameID, joinAttemptId }: JoinAttempt,
    signal: AbortSignal,
    publicLobbyInfo: PublicLobbyInfo | undefined,
  ): Promise<boolean> {
    await openJoinView(gameID, publicLobbyInfo, signal);
    const found = await resolveJoinSlot(gameID, signal);
    signal.throwIfAborted();
    reportJoinFunnel("preflight", {
      joinAttemptId,
      source: "public",
      outcome: found.ok ? "ok" : found.reason,
      slot: found.ok ? found.slot : undefined,
    });
    if (found.ok) {
      joinAttemptTracker.setState(id, "connecting");
      return true;
    }
    joinAttemptTracker.fail(id, found.reason);
    companions.duels.setDuelEventsInGame(false);
    closeJoinView();
    const isUnreachable = found.reason === "routing_unavailable";
    const text = isUnreachable ? "error_modal.connection_error" : "events_board.lobby_unavailable";
    showMessage(translate(text), "yellow", 5000);
    return false;
  }

  private async prepare({ detail, isLocal, isTutorial, signal }: Join) {
    const { gameID, source, gameRecord, publicLobbyInfo } = detail;
    const matchCode = loadMatchElements();
    // It is waited for at the end, and must not be missed when something fails before.
    matchCode.catch(() => {});
    const current = async <Answer>(answer: Promise<Answer>): Promise<Answer> => {
      const result = await answer;
      signal.throwIfAborted();
      return result;
    };

    const serverConfig = await current(isLocal ? loadServerConfigForJoin() : loadServerConfig());
    if (source !== "public" && !isTutorial) this.updateJoinUrlForShare(gameID, serverConfig);
    const cosmetics = await current(isLocal ? selectedCosmeticRefs() : resolveEquippedCosmetics());
    let gameStartInfo = detail.gameStartInfo ?? gameRecord?.info;
    if (isLocal && gameStartInfo) gameStartInfo = await current(dressPlayer(gameStartInfo));
    const playerName = isLocal
      ? gameStartInfo?.players[0]?.username.trim() || currentGuestUsername()
      : await current(resolveJoinPlayerName());
    const turnstileToken = await current(this.turnstile.getTurnstileToken(detail));
    const { joinLobby, matchPage } = await current(matchCode);

    const lobbyConfig: LobbyConfig = {
      gameID,
      serverConfig,
      cosmetics,
      turnstileToken,
      playerName,
      gameStartInfo,
      gameRecord,
      sessionKind: isTutorial ? "tutorial" : undefined,
      publicGameType: publicLobbyInfo?.publicGameType,
    };
    return { joinLobby, matchPage, lobbyConfig };
  }

  updateJoinUrlForShare(gameID: string, serverConfig: ServerConfig): void {
    const target = gameAddress(serverConfig, gameID);
    if (location.pathname !== target) replaceAddress(target);
  }

  private fail({ detail, attempt }: Join, failure: unknown): void {
    console.error("Failed to join lobby", failure);
    if (attempt) joinAttemptTracker.fail(attempt.id, "join_error");
    companions.duels.setDuelEventsInGame(false);
    this.stopMatch();
    this.endTutorial();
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
      notifyGameStarted();
      notifyCatchUpStarted();
    }
  }

  private onGameStart(
    { detail, attempt, isLocal, isTutorial }: Join,
    serverConfig: ServerConfig,
  ): void {
    if (attempt) joinAttemptTracker.complete(attempt.id);
    setInGame(true);
    if (isTutorial) return;
    incrementGamesPlayed();
    crazyGames.loadingStop();
    void crazyGames.gameplayStart();
    // Whoever comes back to the page before the match finds it fresh.
    if (location.hash === "") replaceAddress("/#refresh");
    if (isLocal) rememberLocalMatch(detail.gameID);
    else forgetLocalMatch();
    history.pushState(null, "", gameAddress(serverConfig, detail.gameID, "live="));
    this.currentUrl = location.href;
  }

  // The match ends.

  /** Answers false, and does nothing, while the player would lose something by it. */
  leaveUnforced(): boolean {
    return this.gameStop?.() !== false;
  }

  /** The page is about to go. A match that still runs can be taken up again. */
  suspend(): void {
    this.gameStop?.(true, { keepSession: true });
  }

  private stopMatch({ isResync = false } = {}): void {
    const { gameStop } = this;
    this.gameStop = null;
    this.currentUrl = null;
    gameStop?.(true, { keepSession: isResync });
    // A match that was to be taken up again is announced before anything of it is there.
    notifyGameStopped();
    setInGame(isResync);
    if (!isResync) return;
    notifyGameStarted();
    notifyResyncing();
  }

  /** A page that closes gives up its own lobby. The player may be on the way elsewhere by then. */
  onLobbyLeft(gameID = this.lastJoinLobby?.gameID): void {
    if (!this.lastJoinLobby || gameID === this.lastJoinLobby.gameID) this.handleLeaveLobby();
  }

  handleLeaveLobby(): void {
    this.giveUpJoining("leave-lobby");
    hideGameStartingModal();
    unpinAllGameSessions();
    // Whoever has reloaded a lobby with a fee came back to it by its address.
    if (isMultiplayerJoinSource(this.lastJoinLobby?.source)) {
      setTimeout(requestWalletRefresh, feeReturnMs);
    }
    const wasInMatch = this.isInMatch;
    if (wasInMatch) console.log("leaving lobby, cancelling game");
    this.stopMatch();
    this.endTutorial();
    this.lastJoinLobby = null;
    companions.duels.setDuelEventsInGame(false);
    replaceAddress("/");
    leaveClosedPage();
    if (!wasInMatch) return;
    void crazyGames.gameplayStop();
    refreshHome();
  }

  /** The word may come when the player is in another match already. */
  stopTutorial(): void {
    if (this.lastJoinLobby?.source !== "tutorial") return;
    this.joining.abort();
    this.stopMatch();
    // The next match may be one with others, and the home screen shows where.
    refreshHome();
  }

  private endTutorial(): void {
    if (this.lastJoinLobby?.source !== "tutorial") return;
    this.lastJoinLobby = null;
    companions.tutorial.finishTutorialMatch("failed");
  }

  giveUpJoining(outcome: string): void {
    this.joining.abort();
    joinAttemptTracker.cancel(outcome);
  }

  onJoinInvalidated({ source, gameId, joinAttemptToken }: JoinInvalidation): void {
    if (source && joinAttemptToken !== undefined) {
      const latest = this.latestJoinAttemptTokenBySource.get(source) ?? 0;
      this.latestJoinAttemptTokenBySource.set(source, Math.max(latest, joinAttemptToken));
    }
    const current = joinAttemptTracker.currentAttempt();
    // The player may be on the way elsewhere by now.
    if (!current || current.source !== source) return;
    if (gameId && gameId !== current.gameID) return;
    this.giveUpJoining("join-invalidated");
    if (!this.isInMatch) companions.duels.setDuelEventsInGame(false);
  }

  /** The state of the match is not everybody else's. It is built once more, from its turns. */
  async handleDesyncResync(gameID = this.lastJoinLobby?.gameID): Promise<void> {
    if (!gameID) return;
    const count = this.desyncResyncCountByGame.get(gameID) ?? 0;
    if (!hasResyncBudget(count)) {
      // Nobody is to wait for a match that stands still.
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

/** Others see what the player wears by the choice alone; a match on this device has to be told. */
async function dressPlayer(info: GameStartInfo): Promise<GameStartInfo> {
  const [player, ...others] = info.players;
  if (!player) return info;
  return {
    ...info,
    players: [{ ...player, cosmetics: await selectedPlayerCosmetics() }, ...others],
  };
}

/** The service that has found the opponent has to know, and so has the player. */
function reportTutorialRefusal({ source, gameID: gameId }: JoinLobbyDetail): void {
  if (!isQueueSource(source)) return;
  showMessage(translate("duel_challenge.join_aborted"), "red", 4000);
  const reason = "tutorial_blocked";
  dispatchDocumentEvent("duel-join-aborted", { source, gameId, reason });
  if (source === "challenge-duel") {
    dispatchDocumentEvent("duel-challenge-aborted", { gameId, reason });
  }
}
