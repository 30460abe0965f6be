import type { Transport } from "./Transport";

/** What the watchdog asks of the match that it guards. */
export interface WatchedMatch {
  /** No further turns are wanted: the state has parted from everybody else's. */
  isDesynced(): boolean;
  isGameOver(): boolean;
  /** The server sends no turns, on purpose. */
  isPaused(): boolean;
  /** A rejoin was asked for, or its turns are being fed. */
  isCatchingUp(): boolean;
  /** Rejoins from the turns seen so far; forced also when a rejoin is under way. */
  requestResync(force?: boolean): void;
  /** Called when messages are overdue. The next message ends the silence. */
  onSilence(): void;
}

/** The part of a transport that the watchdog looks after. */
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
/** In checks, so that the time for which a page slept does not count as silence. */
const maxSilentChecks = {
  /** Ten turns a second follow each other. */
  afterTurn: 3,
  /** While the server has no turns to send, a heartbeat comes every 5 s. */
  afterOtherMessage: 8,
};

/** Notices when the turns of a match dry up, and has the connection repaired. */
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

  /** Any message of the server. */
  noteMessage(): void {
    this.lastMessageAt = Date.now();
    this.allowedSilenceMs = minSilenceMs;
    this.silentChecksLeft = maxSilentChecks.afterOtherMessage;
  }

  /** A live turn was applied. */
  noteTurn(): void {
    this.lastTurnAt = Date.now();
    this.silentChecksLeft = maxSilentChecks.afterTurn;
  }

  /** The server's answer to a rejoin, a part of it, or turns of it that reached the simulation. */
  noteCatchUpProgress(): void {
    this.lastCatchUpProgressAt = Date.now();
  }

  /** All missed turns are here. Feeding them may take a while. */
  noteRejoinComplete(): void {
    this.nextSilenceCheckAt = Date.now() + silenceCheckAfterRejoinMs;
  }

  /** The player is back. What happened meanwhile says nothing about the connection. */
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

  /** A socket that is closed, while nobody opens a new one. */
  private isSocketSilent(now: number): boolean {
    const { transport } = this;
    if (transport.isSocketOpen() || transport.isSocketConnecting()) return false;
    if (transport.isReconnectInFlight() || now < this.nextSilenceCheckAt) return false;
    const lastHeardAt = Math.max(this.lastMessageAt, transport.getLastInboundAt());
    return now - lastHeardAt > this.allowedSilenceMs;
  }

  private forceReconnect(now: number): void {
    console.log("No message from server, reconnecting");
    this.allowedSilenceMs = Math.min(maxSilenceMs, 2 * this.allowedSilenceMs);
    this.nextSilenceCheckAt = now + this.allowedSilenceMs + Math.floor(Math.random() * jitterMs);
    this.transport.reconnect();
  }
}
