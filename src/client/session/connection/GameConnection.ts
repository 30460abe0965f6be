import type { ServerMessage } from "../../../protocol/connection/serverMessages";
import { RoutingUnavailableError } from "../../api/routing/serviceUrls";
import {
  emitReconnectTelemetry,
  type ReconnectTelemetryFields,
} from "../../api/telemetry/reconnectTelemetry";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import { reportJoinFunnel } from "../joining/joinFunnel";
import { leaveLobby } from "../joining/leaveLobby";
import { showInGameAuthIssue } from "../joining/signInPrompts";
import type { LobbyConfig } from "../LobbyConfig";
import { notifyReconnecting, notifyWsOpen } from "../overlay/connectionOverlay";
import type { FatalConnection } from "../overlay/fatalConnection";
import { GameRoute } from "./GameRoute";
import { GameSocket } from "./GameSocket";
import { type ReconnectPlan, ReconnectTimer } from "./ReconnectTimer";

const RECONNECT_ATTEMPT_RESET_MS = 15_000;
const MANUAL_RECONNECT_DEBOUNCE_MS = 2000;
const JOIN_SILENCE_TIMEOUT_MS = 4000;

export interface ConnectionListener {
  /** Called before a new socket replaces the last one. */
  onConnecting(): void;
  onOpen(): void;
  onMessage(message: ServerMessage): void;
  onClose(close: CloseEvent): void;
}

/**
 * Keeps a socket to the game's server open. Gives up after too many attempts to reconnect. A
 * stable connection resets their number.
 */
export class GameConnection {
  readonly route: GameRoute;
  readonly socket: GameSocket;
  /** Counts the sockets. Asynchronous code compares it to notice that its socket was replaced. */
  generation = 0;
  /** While this is false, the loss of the connection sends the player back to the lobbies. */
  inActiveGame = false;
  /** If true, the connection must not reconnect. */
  fatalClose = false;

  private readonly reconnectTimer = new ReconnectTimer();
  private reconnectBudgetExhausted = false;
  /** True from the decision to reconnect until the new socket is open. */
  private reconnectInFlight = false;
  private lastReconnectNowAt = 0;
  private joinSilenceTimer: ReturnType<typeof setTimeout> | undefined;
  private joinSilenceRetries = 0;

  constructor(
    private readonly lobby: Pick<LobbyConfig, "gameID" | "serverConfig">,
    private readonly listener: ConnectionListener,
  ) {
    this.route = new GameRoute(lobby);
    this.socket = new GameSocket({
      onActivity: () => this.noteActivity(),
      onOpen: () => this.handleOpen(),
      onMessage: (message) => this.receive(message),
      onClose: (close) => this.reactToClose(close),
    });
  }

  /** Opens a new socket in place of the current one. */
  async connect(): Promise<void> {
    const generation = ++this.generation;
    this.socket.drop();
    clearTimeout(this.joinSilenceTimer);
    this.listener.onConnecting();
    const slot = await this.route.findSlot();
    if (generation !== this.generation || this.fatalClose) return;
    try {
      this.socket.open(this.route.socketUrl(slot));
    } catch (error) {
      this.reconnectInFlight = false;
      if (!(error instanceof RoutingUnavailableError)) throw error;
      this.giveUpRouting();
    }
  }

  private giveUpRouting(): void {
    reportJoinFunnel("terminal_failure", { outcome: "routing_unavailable" });
    const message = translate("error_modal.connection_error");
    if (this.inActiveGame) {
      showInGameAuthIssue(message);
    } else {
      showMessage(message, "red", 5000);
      leaveLobby(this.lobby.gameID);
    }
  }

  private handleOpen(): void {
    this.reconnectInFlight = false;
    notifyWsOpen({ inActiveGame: this.inActiveGame });
    this.report("reconnect_success");
    reportJoinFunnel("socket_open", { slot: this.route.slot });
    this.listener.onOpen();
  }

  private receive(message: ServerMessage): void {
    this.joinSilenceRetries = 0;
    if (this.socket.isOpenLongerThan(RECONNECT_ATTEMPT_RESET_MS)) this.reconnectTimer.attempts = 0;
    this.listener.onMessage(message);
  }

  private reactToClose(close: CloseEvent): void {
    this.listener.onClose(close);
    // The reconnect has failed, unless the listener has just scheduled another attempt.
    if (!this.reconnectTimer.isRunning()) this.reconnectInFlight = false;
  }

  /** An open socket that receives messages needs no replacement. */
  private noteActivity(): void {
    clearTimeout(this.joinSilenceTimer);
    if (this.reconnectTimer.isRunning() && this.socket.isOpen()) this.cancelReconnect();
  }

  scheduleReconnect(plan: ReconnectPlan = {}): void {
    const { reconnectTimer } = this;
    if (this.fatalClose) return;
    if (this.inActiveGame && this.socket.isAlive()) {
      this.report("reconnect_start", { skipped: "socket_alive" });
      return;
    }
    if (!plan.immediate) notifyReconnecting();
    if (reconnectTimer.isRunning()) return;
    if (plan.countAttempt !== false && reconnectTimer.hasNoAttemptsLeft()) {
      this.giveUp();
      return;
    }
    const delayMs = reconnectTimer.start(plan, () => void this.connect());
    this.reconnectInFlight = true;
    this.report("reconnect_start", { attempt: reconnectTimer.attempts, delayMs });
  }

  private cancelReconnect(): void {
    this.reconnectTimer.cancel();
    this.reconnectInFlight = false;
  }

  /** For a socket that is open, but can't be used. */
  replaceSocket(): void {
    this.socket.drop();
    this.scheduleReconnect();
  }

  reconnectIfClosed(): void {
    if (!this.socket.isAlive()) this.scheduleReconnect();
  }

  /** Called when the player returns to the page, who should not wait for the next attempt. */
  reconnectNow(): void {
    if (this.fatalClose) return;
    const now = Date.now();
    const skipped = this.reasonToWait(now);
    if (skipped) {
      this.report("reconnect_start", { skipped });
      return;
    }
    this.lastReconnectNowAt = now;
    this.cancelReconnect();
    notifyReconnecting();
    this.scheduleReconnect({ immediate: true });
  }

  private reasonToWait(now: number): string | null {
    if (this.socket.isAlive()) return "socket_alive";
    if (this.reconnectInFlight && !this.reconnectTimer.canSkipWait()) return "in_flight";
    return now - this.lastReconnectNowAt < MANUAL_RECONNECT_DEBOUNCE_MS ? "debounce" : null;
  }

  /** Permanent, unless the reason was the number of attempts: see `resetReconnectBudget`. */
  stopReconnect(): void {
    this.fatalClose = true;
    this.cancelReconnect();
  }

  resetReconnectBudget(): void {
    this.reconnectTimer.attempts = 0;
    if (!this.reconnectBudgetExhausted) return;
    this.reconnectBudgetExhausted = false;
    this.fatalClose = false;
  }

  hasExhaustedReconnects(): boolean {
    return this.reconnectBudgetExhausted;
  }

  isReconnectInFlight(): boolean {
    return this.reconnectInFlight;
  }

  private giveUp(): void {
    const reason = "reconnect_budget_exhausted";
    this.reconnectBudgetExhausted = true;
    this.abandon(reason);
    this.report("reconnect_failure", {
      fatal: true,
      reason,
      attempt: this.reconnectTimer.attempts,
    });
    if (!this.inActiveGame) leaveLobby(this.lobby.gameID);
  }

  /** Stops reconnecting, and reports the reason to the match. */
  abandon(reason: string): void {
    const { gameID } = this.lobby;
    this.stopReconnect();
    dispatchWindowEvent("game-connection-fatal", { gameID, reason } satisfies FatalConnection);
  }

  /** If the server doesn't respond to a join, the join may have been lost. */
  watchJoinSilence(): void {
    clearTimeout(this.joinSilenceTimer);
    this.joinSilenceTimer = setTimeout(() => this.retrySilentJoin(), JOIN_SILENCE_TIMEOUT_MS);
  }

  private retrySilentJoin(): void {
    if (this.socket.hasReceivedMessage || this.fatalClose) return;
    if (this.inActiveGame && this.socket.isAlive()) return;
    if (this.route.leaveRelay()) {
      console.warn("No game ws message after join; falling back to origin");
    } else if (this.joinSilenceRetries === 0) {
      this.joinSilenceRetries++;
      console.warn("No game ws message after join; retrying game socket");
    } else {
      return;
    }
    this.scheduleReconnect({ immediate: true });
  }

  close(): void {
    this.stopReconnect();
    clearTimeout(this.joinSilenceTimer);
    this.generation++;
    this.socket.drop();
  }

  report(event: string, fields: ReconnectTelemetryFields = {}): void {
    const { gameID } = this.lobby;
    emitReconnectTelemetry(event, { gameID, slot: this.route.slot, ...fields });
  }
}
