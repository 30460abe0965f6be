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
import { fetchMatchCompletionStatus } from "../../api/services/wallet";
import type { EventBus } from "../../foundation/EventBus";
import { showMessage } from "../../foundation/page/showMessage";
import { UserSettings } from "../../foundation/settings/UserSettings";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { Transport } from "../connection/Transport";
import { closeReasonMessage, isRefusal } from "../joining/closeReasons";
import { leaveLobby } from "../joining/leaveLobby";
import type { LobbyConfig } from "../LobbyConfig";
import { notifyServerSilence } from "../overlay/connectionOverlay";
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
 * Leaves the lobby or the match. Without `force`, it returns false and does nothing while the
 * player would lose something by leaving. With `keepSession`, the player can rejoin the match.
 */
export type LeaveMatch = (force?: boolean, options?: { keepSession?: boolean }) => boolean;

/**
 * Joins a lobby, and later its match. `onPrestart` is called once or twice shortly before the match
 * begins, and `onJoin` when it begins.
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

/** Handles the server's messages until the match runs. Then `ClientGameRunner` takes over. */
class JoinDriver {
  private readonly transport: Transport;
  private readonly turns: TurnIntake;
  private readonly leaving = new AbortController();
  private isStarting = false;
  private runner: ClientGameRunner | null = null;

  private clientID: string | null = null;
  private lastLobbySnapshot: LobbyInfo | null = null;
  private mapLoad: Promise<TerrainMapData> | null = null;
  private removeFatalHandler = () => {};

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
    this.removeFatalHandler = onGameConnectionFatal((failure) => this.giveUp(failure));
    try {
      this.transport.connect(this.enter, this.receive);
    } catch (error) {
      // Removes the transport's listeners from the event bus, which later joins use again.
      this.transport.leaveGame();
      throw error;
    }
    if (!this.transport.isLocal) this.followNetwork();
  }

  /** Until the match runs. Then `PlayerPresence` follows the network. */
  private followNetwork(): void {
    const { signal } = this.leaving;
    const follow = (name: "offline" | "online", react: () => void) =>
      window.addEventListener(name, () => this.runner || react(), { signal });
    follow("offline", () => notifyServerSilence(true));
    follow("online", () => {
      // A short break leaves the socket as it was, and a lobby may send nothing for minutes.
      notifyServerSilence(false);
      this.transport.reconnectNow();
    });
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
    this.removeFatalHandler();
    return true;
  }

  /** Called for every socket that opens. */
  private readonly enter = (): void => {
    const { gameID, gameStartInfo } = this.lobby;
    if (this.runner) {
      // The runner's own handler is only used for sockets that were created after its start.
      this.runner.rejoin();
    } else if (gameStartInfo || getGameSessionLastTurn(gameID) > 0) {
      console.log(`Rejoining game lobby ${gameID} from turn 0`);
      // The simulation on this page is new, and needs all turns from the beginning.
      void this.transport.rejoinGame(0);
    } else {
      console.log(`Joining game lobby ${gameID}`);
      void this.transport.joinGame();
    }
  };

  private readonly receive = (message: ServerMessage): void => {
    notifyServerSilence(false);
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
        requireUpdate(message, this.transport, this.page, this.errorContext(), () =>
          leaveLobby(this.lobby.gameID),
        );
        break;
      case "error":
        this.reactToError(message);
        break;
    }
  };

  private errorContext() {
    return { gameID: this.lobby.gameID, clientID: this.clientID };
  }

  private announceLobby(lobby: LobbyInfo): void {
    if (this.clientID) this.eventBus.emit(new LobbyInfoEvent(lobby, this.clientID));
  }

  private prepare(message: ServerPrestartMessage): void {
    console.log(`lobby: game prestarting: ${JSON.stringify(message)}`);
    this.mapLoad = loadTerrainMap(message.gameMap, message.gameMapSize, cachedMapLoader);
    // An error is handled when the match starts.
    this.mapLoad.catch(() => {});
    this.onPrestart();
  }

  /** After a reconnect, there is a second start message. Only its turns are new. */
  private async start(message: ServerStartMessage): Promise<void> {
    saveCheckpoint(this.lobby.gameID, message);
    if (this.isStarting) return;
    this.isStarting = true;
    this.onPrestart();
    // Logs only the number of turns, because there may be thousands.
    const summary = { ...message, turns: message.turns.length };
    console.log(`lobby: game started: ${JSON.stringify(summary, bigintReplacer, 2)}`);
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

  /** Keeps the pin of the match, so that a reloaded page can try again. */
  private reportFailedStart(failure: unknown): void {
    console.error("error creating client game", failure);
    this.transport.leaveGame();
    const { message, stack } = failure instanceof Error ? failure : new Error(String(failure));
    this.page.showGameStartError({
      code: failure instanceof GameStartupError ? failure.code : "game_startup_failed",
      message,
      stack,
      ...this.errorContext(),
      onClose: () => leaveLobby(this.lobby.gameID),
    });
  }

  private reactToError(message: ServerErrorMessage): void {
    const textKey = joinErrorTexts.get(message.error);
    if (!textKey) {
      showServerError(message, this.page, this.errorContext());
      return;
    }
    showMessage(translate(textKey), "red", 4000);
    leaveLobby(this.lobby.gameID);
  }

  private async giveUp({ gameID = this.lobby.gameID, reason }: FatalConnection): Promise<void> {
    this.transport.stopReconnect();
    // The match is decided, and the error would hide the result.
    if (this.runner?.isGameOver()) return;
    const isRefunded = isRefusal(reason) && this.hasPaid() && (await isFeeRefunded(gameID));
    if (this.leaving.signal.aborted) return;
    this.page.showErrorModal({
      error: reason || "reconnect_budget_exhausted",
      message: isRefunded ? translate("win_modal.refunded_void") : lostMatchMessage(reason),
      gameID,
      clientID: this.clientID,
      heading: "error_modal.connection_error",
      offersReturnToLobby: true,
    });
  }

  private hasPaid(): boolean {
    const { entryFee = 0 } = this.lobby.gameStartInfo?.config ?? {};
    return this.clientID !== null && entryFee > 0;
  }
}

/** An update of the server ends its matches, and refunds the entry fees. */
async function isFeeRefunded(gameID: string): Promise<boolean> {
  const status = await fetchMatchCompletionStatus(gameID);
  return status?.outcome === "refunded_void";
}

function lostMatchMessage(reason: string): string {
  return isRefusal(reason) ? closeReasonMessage(reason) : translate("error_modal.connection_lost");
}

/** The texts of errors that end the join. */
const joinErrorTexts: ReadonlyMap<string, TextKey> = new Map([
  ["full-lobby", "error_modal.full_lobby"],
  ["ip-limit", "error_modal.ip_limit"],
  ["match-begun", "error_modal.match_begun"],
  ["kick_reason.lobby_creator", "kick_reason.lobby_creator"],
]);
