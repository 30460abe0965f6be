import { clearGameSessionWorkerPin, unpinGameSession } from "../../api/routing/gameSessionPins";
import { ensurePlaySession } from "../../api/session/recovery";
import { emitAuthFailure } from "../../api/telemetry/authFailures";
import { showMessage } from "../../foundation/page/showMessage";
import {
  classifyCloseReason,
  closeReasonMessage,
  isPaymentCloseReason,
  isTerminalCloseReason,
} from "../joining/closeReasons";
import { joinAttemptTracker } from "../joining/joinAttemptTracker";
import { isQueueSource } from "../joining/joinKind";
import { leaveLobby } from "../joining/leaveLobby";
import { showForcedSignInPrompt, showInGameAuthIssue } from "../joining/signInPrompts";
import type { GameConnection } from "./GameConnection";

const CLOSE_TOAST_SPACING_MS = 15_000;
const RECONNECT_RATE_LIMITED_MIN_DELAY_MS = 8000;
const RECONNECT_ABNORMAL_DROP_MIN_DELAY_MS = 5000;
const maxAuthFailures = 5;

const normalClose = 1000;
const protocolErrorClose = 1002;
const tryAgainLaterClose = 1013;
/** The connection was lost without a close message. */
const abnormalCloses = [1005, 1006];

/** Decides what happens after a socket has closed: a reconnect, a message, or the end. */
export class CloseReactions {
  private wrongWorkerRetries = 0;
  private authFailureCount = 0;
  private lastCloseToastAt = 0;

  constructor(
    private readonly gameID: string,
    private readonly connection: GameConnection,
  ) {}

  react({ code, reason }: CloseEvent): void {
    const { connection } = this;
    // The relay may have closed the socket, so the game server's own reason is not known yet.
    if (code !== normalClose && !connection.fatalClose && connection.route.leaveRelay()) {
      console.warn("Game WebSocket relay failed; falling back to origin");
      connection.scheduleReconnect({ immediate: true });
      return;
    }
    console.log(`WebSocket closed. Code: ${code}, Reason: ${reason}`);
    connection.report("websocket_close", {
      code,
      closeCode: code,
      reason,
      reconnectInFlight: connection.isReconnectInFlight(),
      useOriginGameWs: connection.route.useOriginGameWs,
      inActiveGame: connection.inActiveGame,
      readyState: connection.socket.readyState,
    });
    if (code === protocolErrorClose && this.reactToReason(reason)) return;
    if (connection.fatalClose) return;

    if (
      code === tryAgainLaterClose ||
      reason === "reconnect_rate_limited" ||
      reason === "slow_client_rejoin"
    ) {
      const minDelayMs = RECONNECT_RATE_LIMITED_MIN_DELAY_MS;
      connection.scheduleReconnect({ countAttempt: false, minDelayMs });
    } else if (abnormalCloses.includes(code)) {
      connection.scheduleReconnect({ minDelayMs: RECONNECT_ABNORMAL_DROP_MIN_DELAY_MS });
    } else if (code !== normalClose || this.isMatchInterrupted(reason)) {
      connection.scheduleReconnect();
    }
  }

  private isMatchInterrupted(reason: string): boolean {
    return this.connection.inActiveGame && !isTerminalCloseReason(reason);
  }

  /** Returns false if the close code has to decide, because the reason doesn't. */
  private reactToReason(reason: string): boolean {
    switch (classifyCloseReason(reason)) {
      case "ended":
      case "missing":
        unpinGameSession(this.gameID);
        this.end(reason);
        return true;
      case "worker":
        clearGameSessionWorkerPin(this.gameID);
        if (this.wrongWorkerRetries++ === 0) this.connection.scheduleReconnect({ immediate: true });
        else this.end(reason);
        return true;
      case "auth":
        void this.reactToAuthClose(reason);
        return true;
    }
    if (!this.connection.inActiveGame && isPaymentCloseReason(reason)) {
      this.end(reason);
      return true;
    }
    this.showCloseToast(reason, 5000);
    return false;
  }

  private end(reason: string): void {
    this.connection.stopReconnect();
    this.showCloseToast(this.reasonToShow(reason), 6000);
    this.connection.report("reconnect_failure", { fatal: true, reason });
    if (this.connection.inActiveGame) this.connection.abandon(reason);
    else leaveLobby(this.gameID);
  }

  /** Replaces reasons whose text would be wrong for a player whose match hasn't begun. */
  private reasonToShow(reason: string): string {
    const { inActiveGame, socket } = this.connection;
    if (inActiveGame) return reason;
    const source = joinAttemptTracker.currentAttempt()?.source;
    // The opponent has left before the match.
    if (reason === "game_ended" && isQueueSource(source)) return "duel_aborted";
    // "No longer in the match" would be wrong for a player who has never joined.
    return reason === "player_not_in_game" && !socket.hasReceivedMessage ? "forbidden" : reason;
  }

  private async reactToAuthClose(reason: string): Promise<void> {
    emitAuthFailure("websocket_auth_close", { reason });
    const message = closeReasonMessage(reason);
    if (this.connection.inActiveGame) {
      this.retryInGame(message);
      return;
    }
    this.authFailureCount++;
    const { generation } = this.connection;
    const hasSession = this.authFailureCount === 1 && (await ensurePlaySession()).ok;
    if (generation !== this.connection.generation) return;
    if (hasSession) this.connection.scheduleReconnect();
    else showForcedSignInPrompt(message);
  }

  /** During a match, a new connection usually solves problems with the session. */
  retryInGame(message?: string): void {
    this.authFailureCount++;
    if (this.authFailureCount < maxAuthFailures) {
      showInGameAuthIssue(message, this.authFailureCount);
      this.connection.replaceSocket();
    } else {
      this.demandSignIn(message);
    }
  }

  /** The player can't return to the running match without signing in. */
  demandSignIn(message?: string): void {
    showForcedSignInPrompt({ message, inGame: true, definitive: true });
    this.connection.abandon("unauthorized");
  }

  /** Shows only one message if several sockets close within a short time. */
  private showCloseToast(reason: string, duration: number): void {
    const now = Date.now();
    if (now - this.lastCloseToastAt <= CLOSE_TOAST_SPACING_MS) return;
    this.lastCloseToastAt = now;
    showMessage(closeReasonMessage(reason), "red", duration);
  }
}
