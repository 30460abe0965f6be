/*
 * Keeps a winner report and sends it until the server decides on it. `send` stores a new report
 * and starts a timer. The timer and each admission on a new socket lead to `repeat`, and
 * `acknowledge` ends the cycle and informs the page.
 */
import type { ClientWinnerMessage } from "../../../protocol/connection/clientMessages";
import type { ServerWinnerAckMessage } from "../../../protocol/connection/serverMessages";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import type { GameConnection } from "./GameConnection";

declare global {
  interface WindowEventMap {
    "match-winner-ack": CustomEvent<ServerWinnerAckMessage>;
  }
}

const WINNER_REPORT_RETRY_MS = 5000;

/** Repeats the report of the winner until the server has confirmed or rejected it. */
export class WinnerReport {
  private pending: ClientWinnerMessage | null = null;
  /**
   * Ids of reports without a decision. Sending a known id again transmits it, but leaves `pending`
   * and the timer as they are.
   */
  private readonly pendingIds = new Set<string>();
  private retryTimer: ReturnType<typeof setInterval> | undefined;

  constructor(
    private readonly connection: GameConnection,
    private readonly sendMessage: (message: ClientWinnerMessage) => void,
  ) {}

  send(report: ClientWinnerMessage): void {
    if (!this.pendingIds.has(report.reportId)) {
      this.pending = report;
      this.pendingIds.add(report.reportId);
      this.retryTimer ??= setInterval(() => this.retry(), WINNER_REPORT_RETRY_MS);
    }
    if (this.connection.socket.isOpen()) {
      this.sendMessage(report);
    } else {
      const { readyState } = this.connection.socket;
      console.warn("winner report queued until socket reconnect", readyState);
      this.connection.scheduleReconnect();
    }
  }

  /** Also called after each join, because the server may not have received the report. */
  repeat(): void {
    if (this.pending) this.sendMessage(this.pending);
  }

  acknowledge(answer: ServerWinnerAckMessage): void {
    if (!answer.reportId.trim()) return;
    if (answer.state === "confirmed" || answer.state === "rejected") {
      this.pendingIds.delete(answer.reportId);
      // A decision about an older report must not end the repetition of a newer one.
      if (this.pending?.reportId === answer.reportId) {
        this.pending = null;
        this.stop();
      }
    }
    dispatchWindowEvent("match-winner-ack", answer);
  }

  stop(): void {
    // `pending` is kept, so `repeat` still works. Clearing the field lets a later `send` start a
    // new timer.
    clearInterval(this.retryTimer);
    this.retryTimer = undefined;
  }

  private retry(): void {
    if (this.connection.socket.isOpen()) this.repeat();
    else this.connection.scheduleReconnect();
  }
}
