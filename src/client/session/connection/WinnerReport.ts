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

/** Repeats who has won until the server has made up its mind about it. */
export class WinnerReport {
  private pending: ClientWinnerMessage | null = null;
  private readonly pendingIds = new Set<string>();
  private retryTimer: ReturnType<typeof setInterval> | undefined;

  constructor(
    private readonly connection: GameConnection,
    private readonly write: (message: ClientWinnerMessage) => void,
  ) {}

  send(report: ClientWinnerMessage): void {
    if (!this.pendingIds.has(report.reportId)) {
      this.pending = report;
      this.pendingIds.add(report.reportId);
      this.retryTimer ??= setInterval(() => this.retry(), WINNER_REPORT_RETRY_MS);
    }
    if (this.connection.socket.isOpen()) {
      this.write(report);
    } else {
      const { readyState } = this.connection.socket;
      console.warn("winner report queued until socket reconnect", readyState);
      this.connection.scheduleReconnect();
    }
  }

  /** A server that has just let the player in may not have heard it yet. */
  repeat(): void {
    if (this.pending) this.write(this.pending);
  }

  acknowledge(answer: ServerWinnerAckMessage): void {
    if (!answer.reportId.trim()) return;
    if (answer.state === "confirmed" || answer.state === "rejected") {
      this.pendingIds.delete(answer.reportId);
      if (this.pending?.reportId === answer.reportId) {
        this.pending = null;
        this.stop();
      }
    }
    dispatchWindowEvent("match-winner-ack", answer);
  }

  stop(): void {
    clearInterval(this.retryTimer);
    this.retryTimer = undefined;
  }

  private retry(): void {
    if (this.connection.socket.isOpen()) this.repeat();
    else this.connection.scheduleReconnect();
  }
}
