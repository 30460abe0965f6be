import type { LobbyInfo } from "../../../protocol/connection/lobby";
import type {
  ServerErrorMessage,
  ServerMessage,
  ServerPrestartMessage,
  ServerStartMessage,
} from "../../../protocol/connection/serverMessages";
import { bigintReplacer } from "../../../protocol/match/gameRecord";
import { loadTerrainMap, type TerrainMapData } from "../../../simulation/board/terrainMap";
import { resolveDeploymentSlot } from "../../api/routing/deploymentSlot";
import {
  getGameSessionLastTurn,
  getGameSessionSlot,
  pinGameSessionSlot,
} from "../../api/routing/gameSessionPins";
import type { EventBus } from "../../foundation/EventBus";
import { showMessage } from "../../foundation/page/showMessage";
import { UserSettings } from "../../foundation/settings/UserSettings";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { Transport } from "../connection/Transport";
import { closeReasonMessage, isVerdict } from "../joining/closeReasons";
import { leaveLobby } from "../joining/leaveLobby";
import type { LobbyConfig } from "../LobbyConfig";
import {
  type FatalConnection,
  onGameConnectionFatal,
  setFatalConnectionGameID,
} from "../overlay/fatalConnection";
import { cachedMapLoader } from "../stores/cachedMapLoader";
import { recordGameStart } from "../stores/gameRecords";
import type { ClientGameRunner } from "./ClientGameRunner";
import { createClientGame } from "./createClientGame";
import { GameStartupError } from "./GameStartupError";
import { TurnIntake } from "./intake/TurnIntake";
import { LobbyInfoEvent } from "./LobbyInfoEvent";
import type { MatchPage } from "./MatchPage";
import { saveCheckpoint } from "./ServerLink";
import { requireUpdate, showServerError } from "./serverNotices";
import { isTutorialSession } from "./tutorialMode";

/**
 * Leaves the match, or the way there. Without `force` it answers false, and does nothing,
 * while the player would lose something by it. With `keepSession` the match can be taken up
 * again.
 */
export type LeaveMatch = (force?: boolean, options?: { keepSession?: boolean }) => boolean;

/**
 * Takes the player into a lobby, and from there into its match. `onPrestart` is called when
 * the match is about to begin, up to two times, and `onJoin` when it does.
 */
export function joinLobby(
  eventBus: EventBus,
  lobbyConfig: LobbyConfig,
  onPrestart: () => void,
  onJoin: () => void,
  page: MatchPage,
): LeaveMatch {
  const driver = new JoinDriver(eventBus, lobbyConfig, onPrestart, onJoin, page);
  driver.connect();
  return (force = false, options = {}) => driver.leave(force, options);
}

/** Speaks with the server until the match runs. From then on the runner does. */
class JoinDriver {
  private readonly transport: Transport;
  private readonly turns: TurnIntake;
  private readonly leaving = new AbortController();
  private isStarting = false;
  private runner: ClientGameRunner | null = null;

  private clientID: string | null = null;
  private lastLobbySnapshot: LobbyInfo | null = null;
  private mapLoad: Promise<TerrainMapData> | null = null;
  private forgetFatalHandler = () => {};

  constructor(
    private readonly eventBus: EventBus,
    private readonly lobby: LobbyConfig,
    private readonly onPrestart: () => void,
    private readonly onJoin: () => void,
    private readonly page: MatchPage,
  ) {
    this.transport = new Transport(lobby, eventBus);
    this.turns = new TurnIntake(this.transport);
  }

  connect(): void {
    const { gameID, gameStartInfo } = this.lobby;
    console.log(`joining lobby: gameID: ${gameID}`);
    if (!isTutorialSession(this.lobby)) {
      const slot = getGameSessionSlot(gameID) ? null : resolveDeploymentSlot();
      if (slot) pinGameSessionSlot(gameID, slot);
      recordGameStart(gameID, gameStartInfo?.config);
    }
    setFatalConnectionGameID(gameID);
    this.forgetFatalHandler = onGameConnectionFatal((failure) => this.giveUp(failure));
    try {
      this.transport.connect(this.enter, this.receive);
    } catch (error) {
      // The event bus outlives the attempt.
      this.transport.leaveGame();
      throw error;
    }
  }

  leave(force: boolean, { keepSession = false }: { keepSession?: boolean }): boolean {
    if (!force && this.runner?.shouldPreventWindowClose()) {
      console.log("Player is active, prevent leaving game");
      return false;
    }
    console.log("leaving game");
    this.leaving.abort();
    this.runner?.stop({ keepSession });
    this.runner = null;
    this.transport.leaveGame();
    this.forgetFatalHandler();
    return true;
  }

  /** For every socket that opens. */
  private readonly enter = (): void => {
    const { gameID, gameStartInfo } = this.lobby;
    if (this.runner) {
      // This socket was opened before the match took over.
      this.runner.rejoin();
    } else if (gameStartInfo || getGameSessionLastTurn(gameID) > 0) {
      console.log(`Rejoining game lobby ${gameID} from turn 0`);
      // Whatever this page has seen of the match before, its simulation is new.
      void this.transport.rejoinGame(0);
    } else {
      console.log(`Joining game lobby ${gameID}`);
      void this.transport.joinGame();
    }
  };

  private readonly receive = (message: ServerMessage): void => {
    this.turns.receive(message);
    switch (message.type) {
      case "heartbeat":
        saveCheckpoint(this.lobby.gameID, message);
        break;
      case "lobby_snapshot":
        this.lastLobbySnapshot = message.lobby;
        this.announceLobby(message.lobby);
        break;
      case "lobby_identity": {
        const { gameID } = this.lobby;
        this.clientID = message.myClientID;
        console.log(`lobby join ack clientID=${message.myClientID}`);
        this.announceLobby(this.lastLobbySnapshot ?? { gameID, serverTime: Date.now() });
        break;
      }
      case "lobby_info":
        this.clientID = message.myClientID;
        this.announceLobby(message.lobby);
        break;
      case "prestart":
        this.prepare(message);
        break;
      case "start":
        void this.start(message);
        break;
      case "update_required":
        requireUpdate(message, this.transport, this.page, this.addressee(), () =>
          leaveLobby(this.lobby.gameID),
        );
        break;
      case "error":
        this.reactToError(message);
        break;
    }
  };

  private addressee() {
    return { gameID: this.lobby.gameID, clientID: this.clientID };
  }

  private announceLobby(lobby: LobbyInfo): void {
    if (this.clientID) this.eventBus.emit(new LobbyInfoEvent(lobby, this.clientID));
  }

  private prepare(message: ServerPrestartMessage): void {
    console.log(`lobby: game prestarting: ${JSON.stringify(message)}`);
    this.mapLoad = loadTerrainMap(message.gameMap, message.gameMapSize, cachedMapLoader);
    // Whether it failed is of interest when the match starts.
    this.mapLoad.catch(() => {});
    this.onPrestart();
  }

  /** A socket that was lost meanwhile brings a second start, of which only the turns are news. */
  private async start(message: ServerStartMessage): Promise<void> {
    saveCheckpoint(this.lobby.gameID, message);
    if (this.isStarting) return;
    this.isStarting = true;
    this.onPrestart();
    // Without the turns, which may be those of an hour.
    const news = { ...message, turns: message.turns.length };
    console.log(`lobby: game started: ${JSON.stringify(news, bigintReplacer, 2)}`);
    this.clientID = message.myClientID ?? null;
    this.onJoin();
    this.lobby.gameStartInfo = message.gameStartInfo;

    const { lobby, clientID, eventBus, transport, turns, page, mapLoad } = this;
    const { signal } = this.leaving;
    let runner: ClientGameRunner | null = null;
    try {
      runner = await createClientGame({
        lobby,
        clientID,
        eventBus,
        transport,
        turns,
        userSettings: new UserSettings(),
        page,
        mapLoad,
        signal,
      });
      signal.throwIfAborted();
      this.runner = runner;
      runner.start();
    } catch (error) {
      runner?.stop({ keepSession: true });
      this.runner = null;
      if (!signal.aborted) this.reportFailedStart(error);
    }
  }

  /** The match stays pinned, so that a reloaded page can try it once more. */
  private reportFailedStart(failure: unknown): void {
    console.error("error creating client game", failure);
    this.transport.leaveGame();
    const { message, stack } = failure instanceof Error ? failure : new Error(String(failure));
    this.page.showGameStartError({
      code: failure instanceof GameStartupError ? failure.code : "game_startup_failed",
      message,
      stack,
      ...this.addressee(),
      onClose: () => leaveLobby(this.lobby.gameID),
    });
  }

  private reactToError(message: ServerErrorMessage): void {
    const refusal = refusals.get(message.error);
    if (!refusal) {
      showServerError(message, this.page, this.addressee());
      return;
    }
    showMessage(translate(refusal), "red", 4000);
    leaveLobby(this.lobby.gameID);
  }

  private giveUp({ gameID = this.lobby.gameID, reason }: FatalConnection): void {
    this.transport.stopReconnect();
    // Nothing is lost that would matter, and the result stays in sight.
    if (this.runner?.isGameOver()) return;
    this.page.showErrorModal({
      error: reason || "reconnect_budget_exhausted",
      message: isVerdict(reason)
        ? closeReasonMessage(reason)
        : translate("error_modal.connection_lost"),
      gameID,
      clientID: this.clientID,
      heading: "error_modal.connection_error",
      offersReturnToLobby: true,
    });
  }
}

/** They end the join. */
const refusals: ReadonlyMap<string, TextKey> = new Map([
  ["full-lobby", "error_modal.full_lobby"],
  ["ip-limit", "error_modal.ip_limit"],
  ["match-begun", "error_modal.match_begun"],
  ["kick_reason.lobby_creator", "kick_reason.lobby_creator"],
]);
