import type { Transport } from "./Transport";

/** The functions of the match that the watchdog uses. */
export interface WatchedMatch {
  /** The match needs no more turns, because its state differs from the other players'. */
  isDesynced(): boolean;
  isGameOver(): boolean;
  /** During a pause, the server sends no turns. */
  isPaused(): boolean;
  /** The match waits for the response to a rejoin, or still processes its turns. */
  isCatchingUp(): boolean;
  /** Requests the missing turns. With `force`, also during a rejoin. */
  requestResync(force?: boolean): void;
  /** Called when messages are overdue. The next message ends the silence. */
  onSilence(): void;
}

/** The functions of the transport that the watchdog uses. */
type WatchedTransport = Pick<
  Transport,
  | "isLocal"
  | "hasExhaustedReconnects"
  | "isSocketOpen"
  | "isSocketConnecting"
  | "isReconnectInFlight"
  | "getLastInboundAt"
  | "reconnect"
>;

const checkMs = 1000;
const stallMs = 25_000;
const firstSilenceCheckMs = 20_000;
const silenceCheckAfterRejoinMs = 60_000;
const minSilenceMs = 15_000;
const maxSilenceMs = 30_000;
const jitterMs = 1000;
/** Counts checks, not time, so that the time for which the page was suspended is ignored. */
const maxSilentChecks = {
  /** The server sends ten turns a second. */
  afterTurn: 3,
  /** While the server has no turns to send, it sends a heartbeat every 5 s. */
  afterOtherMessage: 8,
};

/** Notices when the server's turns stop arriving, and requests them again or reconnects. */
export class ConnectionWatchdog {
  private timer: ReturnType<typeof setInterval> | undefined;
  private lastMessageAt = 0;
  private lastTurnAt = 0;
  private lastCatchUpProgressAt = 0;
  private allowedSilenceMs = minSilenceMs;
  private nextSilenceCheckAt = 0;
  private silentChecksLeft = maxSilentChecks.afterOtherMessage;

  constructor(
    private readonly match: WatchedMatch,
    private readonly transport: WatchedTransport,
  ) {}

  start(): void {
    if (this.transport.isLocal) return;
    this.noteMessage();
    this.noteTurn();
    this.noteCatchUpProgress();
    this.nextSilenceCheckAt = Date.now() + firstSilenceCheckMs;
    clearInterval(this.timer);
    this.timer = setInterval(() => this.check(), checkMs);
  }

  stop(): void {
    clearInterval(this.timer);
  }

  /** Called for every message of the server. */
  noteMessage(): void {
    this.lastMessageAt = Date.now();
    this.allowedSilenceMs = minSilenceMs;
    this.silentChecksLeft = maxSilentChecks.afterOtherMessage;
  }

  /** Called when a live turn was applied. */
  noteTurn(): void {
    this.lastTurnAt = Date.now();
    this.silentChecksLeft = maxSilentChecks.afterTurn;
  }

  /** Called for each part of the response to a rejoin, and for each turn that is simulated. */
  noteCatchUpProgress(): void {
    this.lastCatchUpProgressAt = Date.now();
  }

  /** Called when all missed turns have arrived. Processing them may take a while. */
  noteRejoinComplete(): void {
    this.nextSilenceCheckAt = Date.now() + silenceCheckAfterRejoinMs;
  }

  /** Called when the player returns to the page. Earlier silence no longer counts. */
  noteForeground(): void {
    this.noteMessage();
    this.nextSilenceCheckAt = 0;
  }

  private check(): void {
    if (this.match.isDesynced() || this.transport.hasExhaustedReconnects()) return;
    const now = Date.now();
    if (this.match.isCatchingUp()) {
      if (now - this.lastCatchUpProgressAt < stallMs) return;
      this.noteCatchUpProgress();
      this.match.requestResync(true);
      return;
    }
    this.noteCatchUpProgress();
    if (this.areTurnsDue() && this.silentChecksLeft-- === 0) this.match.onSilence();
    if (this.isTurnStreamStalled(now)) this.match.requestResync();
    else if (this.isSocketSilent(now)) this.forceReconnect(now);
  }

  private areTurnsDue(): boolean {
    return !this.match.isGameOver() && !this.match.isPaused();
  }

  private isTurnStreamStalled(now: number): boolean {
    const isLate = this.areTurnsDue() && now - this.lastTurnAt >= stallMs;
    return isLate && this.transport.isSocketOpen();
  }

  /** Whether the socket is closed, and no reconnect is running. */
  private isSocketSilent(now: number): boolean {
    const { transport } = this;
    if (transport.isSocketOpen() || transport.isSocketConnecting()) return false;
    if (transport.isReconnectInFlight() || now < this.nextSilenceCheckAt) return false;
    const lastInboundAt = Math.max(this.lastMessageAt, transport.getLastInboundAt());
    return now - lastInboundAt > this.allowedSilenceMs;
  }

  private forceReconnect(now: number): void {
    console.log("No message from server, reconnecting");
    this.allowedSilenceMs = Math.min(maxSilenceMs, 2 * this.allowedSilenceMs);
    this.nextSilenceCheckAt = now + this.allowedSilenceMs + Math.floor(Math.random() * jitterMs);
    this.transport.reconnect();
  }
}
