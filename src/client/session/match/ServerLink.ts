import type {
  ServerDesyncMessage,
  ServerMessage,
  ServerSiteFailoverMessage,
} from "../../../protocol/connection/serverMessages";
import type { Turn } from "../../../protocol/match/intents";
import { recordGameSessionTurn } from "../../api/routing/gameSessionPins";
import { emitReconnectTelemetry } from "../../api/telemetry/reconnectTelemetry";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import { ConnectionWatchdog } from "../connection/ConnectionWatchdog";
import {
  notifyCatchUpFinished,
  notifyCatchUpStarted,
  notifyLiveTurnProcessed,
  notifyResyncing,
  notifyServerSilence,
} from "../overlay/connectionOverlay";
import { closeFatalErrorModal } from "../overlay/fatalConnection";
import { saveReconnectCheckpoint } from "../stores/reconnectCheckpoints";
import type { ClientGame } from "./ClientGame";
import { PayloadMeter } from "./intake/PayloadMeter";
import type { TurnConsumer } from "./intake/TurnIntake";
import { requireUpdate, showServerError } from "./serverNotices";

declare global {
  interface WindowEventMap {
    /** Sent when the page has to join the match again and replay it from the beginning. */
    "game-desync-resync": CustomEvent<{ gameID: string; recoverable: boolean }>;
  }
}

/** One turn has just been sent, and the update of another one has not arrived yet. */
const maxTurnsUnderway = 2;
const progressPeriodMs = 2000;
const progressPeriodTurns = 10;

/** Handles the server's messages during a match, and passes its turns to the simulation. */
export class ServerLink {
  readonly watchdog: ConnectionWatchdog;
  private readonly payloads: PayloadMeter;
  private desynced = false;
  private gameOver = false;
  /** Known before the simulation has run the turn with the pause. */
  private isPaused = false;
  /** After a reconnect, the server may still wait for other players before the next turn. */
  private awaitsLiveTurn = false;
  private lastProgressPersistAt = 0;

  constructor(private readonly game: ClientGame) {
    const { transport, turns, gameView } = game;
    this.payloads = new PayloadMeter(turns, gameView);
    this.watchdog = new ConnectionWatchdog(
      {
        isDesynced: () => this.desynced,
        isGameOver: () => this.gameOver,
        isPaused: () => this.isPaused,
        isCatchingUp: () => turns.isCatchingUp(),
        requestResync: (force) => turns.requestResync(force),
        onSilence: () => notifyServerSilence(true),
      },
      transport,
    );
  }

  open(): void {
    const { transport, turns } = this.game;
    this.watchdog.start();
    transport.updateCallback(this.rejoin, this.receive);
    turns.open(this.turnConsumer);
    // The local server creates no turns before this call.
    if (transport.isLocal) void transport.rejoinGame(turns.getTurnsSeen());
  }

  close(): void {
    this.watchdog.stop();
    this.game.turns.close();
  }

  isDesynced(): boolean {
    return this.desynced;
  }

  isGameOver(): boolean {
    return this.gameOver;
  }

  /** Called when the match has a winner. Reloaded pages then no longer rejoin it. */
  noteGameOver(): void {
    this.gameOver = true;
  }

  /** The milliseconds between the last two turns. Undefined until the next turn arrives. */
  takeTickDelay(): number | undefined {
    return this.payloads.takeTickDelay();
  }

  /** Called for every socket that opens while the match runs. */
  readonly rejoin = (): void => {
    const { transport, turns } = this.game;
    closeFatalErrorModal();
    this.awaitsLiveTurn = true;
    turns.awaitRejoin();
    void transport.rejoinGame(turns.getTurnsSeen());
  };

  private readonly receive = (message: ServerMessage): void => {
    const { lobby, clientID, transport, turns, page } = this.game;
    const errorContext = { gameID: lobby.gameID, clientID };
    this.watchdog.noteMessage();
    notifyServerSilence(false);
    this.payloads.measure(message);
    turns.receive(message);
    switch (message.type) {
      case "start":
        console.log("starting game! in client game runner");
        this.watchdog.noteCatchUpProgress();
        saveCheckpoint(lobby.gameID, message);
        break;
      case "rejoin_chunk":
        this.watchdog.noteCatchUpProgress();
        if (message.last) this.watchdog.noteRejoinComplete();
        break;
      case "heartbeat":
        saveCheckpoint(lobby.gameID, message);
        break;
      case "desync":
        this.reactToDesync(message);
        break;
      case "site_failover":
        this.rejoinAtNewSite(message);
        break;
      case "update_required":
        requireUpdate(message, transport, page, errorContext);
        break;
      case "error":
        showServerError(message, page, errorContext);
        break;
    }
  };

  /** This page's state differs from that of the other players. More turns can't repair that. */
  private reactToDesync(message: ServerDesyncMessage): void {
    const { lobby, clientID, transport, turns, page } = this.game;
    const { gameID } = lobby;
    this.desynced = true;
    turns.stopLiveTurns();
    if (message.recoverable && !transport.isLocal) {
      notifyResyncing();
      dispatchWindowEvent("game-desync-resync", { gameID, recoverable: true });
      return;
    }
    page.showErrorModal({
      error: `desync from server: ${JSON.stringify(message)}`,
      gameID,
      clientID,
      heading: "error_modal.desync_notice",
      isClosable: true,
    });
  }

  private rejoinAtNewSite({ gameID, epoch, siteId, nextTurn }: ServerSiteFailoverMessage): void {
    const { transport, turns } = this.game;
    emitReconnectTelemetry("site_failover", { gameID, epoch, siteId, nextTurn });
    showMessage(translate("connection_overlay.syncing"), "amber", 4000);
    turns.awaitRejoin();
    // The new site may have more turns than this page has received.
    void transport.handleSiteFailover(Math.min(nextTurn, turns.getTurnsSeen()), epoch);
  }

  private readonly turnConsumer: TurnConsumer = {
    sendTurn: (turn) => {
      for (const intent of turn.intents) {
        if (intent.type === "toggle_pause") this.isPaused = intent.paused;
      }
      const isReplay = this.game.lobby.gameRecord !== undefined;
      this.game.worker.sendTurn(isReplay ? withoutPauses(turn) : turn);
      this.watchdog.noteCatchUpProgress();
    },
    onLiveTurn: () => {
      this.watchdog.noteTurn();
      this.persistProgressIfNeeded();
      if (this.awaitsLiveTurn) this.endCatchUp();
      notifyLiveTurnProcessed(this.isSimulationBehind());
    },
    onCatchUpStarted: () => {
      if (!this.game.transport.isLocal) notifyCatchUpStarted();
    },
    onCatchUpFinished: () => {
      // The missed turns also show that the server sends turns.
      this.watchdog.noteTurn();
      // Allows a longer silence: the server may wait for other players before the next turn.
      this.watchdog.noteMessage();
      const isTurnDue = !this.isPaused && !this.gameOver && !this.desynced;
      if (!this.awaitsLiveTurn || !isTurnDue) this.endCatchUp();
    },
  };

  private endCatchUp(): void {
    this.awaitsLiveTurn = false;
    notifyCatchUpFinished(this.isSimulationBehind());
  }

  /** Thousands of turns may be sent to the simulation before its first update arrives. */
  private isSimulationBehind(): boolean {
    const { turns, gameView } = this.game;
    return turns.getTurnsSeen() - gameView.ticks() > maxTurnsUnderway;
  }

  /** Stores the progress, so that a reloaded page knows that it can rejoin the match. */
  private persistProgressIfNeeded(): void {
    const { lobby, transport, turns } = this.game;
    if (transport.isLocal || this.gameOver) return;
    const turnsSeen = turns.getTurnsSeen();
    const now = Date.now();
    const isDue = now - this.lastProgressPersistAt >= progressPeriodMs;
    if (!isDue && turnsSeen % progressPeriodTurns !== 0) return;
    this.lastProgressPersistAt = now;
    recordGameSessionTurn(lobby.gameID, turnsSeen);
  }
}

/** Not every message contains a checkpoint. */
export function saveCheckpoint(
  gameID: string,
  { checkpoint }: Extract<ServerMessage, { type: "heartbeat" | "start" }>,
): void {
  if (checkpoint) saveReconnectCheckpoint(gameID, checkpoint);
}

/** In a replay, the viewer decides about pauses, so the recorded ones are removed. */
function withoutPauses(turn: Turn): Turn {
  return { ...turn, intents: turn.intents.filter(({ type }) => type !== "toggle_pause") };
}
