import type {
  ServerMessage,
  ServerNoopTurnRangeMessage,
  ServerRejoinChunkMessage,
} from "../../../../protocol/connection/serverMessages";
import type { Turn } from "../../../../protocol/match/intents";
import { turnsChecksum } from "../../../../protocol/match/turnsChecksum";
import { runSoon } from "../../../../simulation/basics/runSoon";
import { showMessage } from "../../../foundation/page/showMessage";
import { translate } from "../../../foundation/text/translate";
import type { Transport } from "../../connection/Transport";
import { recordPayloadMetrics } from "../../quality/performanceMetrics";
import { emptyTurn, expandNoopTurnRange } from "./emptyTurns";
import { LiveTurnPacer } from "./LiveTurnPacer";

/** Longer lists are processed in parts, so that the page can react to the player in between. */
const chunkThreshold = 50;
const chunkSize = 25;
/** Empty turns are faster to process, but there may be thousands of them in a row. */
const gapChunkSize = 500;

/** Receives the turns and the progress of the intake. */
export interface TurnConsumer {
  /** Called once for every turn, in order, beginning with turn 0. */
  sendTurn(turn: Turn): void;
  onLiveTurn(): void;
  onCatchUpStarted(): void;
  onCatchUpFinished(): void;
}

/**
 * Puts all turns of the server into one sequence without gaps. The server sends single turns,
 * ranges of empty turns, and lists of all turns that a rejoining player has missed. The intake
 * collects them from the join on, and sends them to the match after `open`.
 *
 * Lists are processed one after the other. Live turns wait until the last list is finished.
 */
export class TurnIntake {
  /** The number of the turn that the simulation needs next. */
  private turnsSeen = 0;
  private consumer: TurnConsumer | null = null;
  private acceptsLiveTurns = true;

  private lists: (readonly Turn[])[] = [];
  private isFeeding = false;
  /** A list was requested, whose turns come before all live ones. */
  private awaitsList = false;
  private pendingLiveTurns: Turn[] = [];

  private nextChunk = 0;
  private readonly liveTurnPacer = new LiveTurnPacer(
    (turn) => this.applyLiveTurn(turn),
    () => this.reportNoopGap(),
  );
  private maxNoopQueueLength = 0;
  private noopGapReconnects = 0;

  constructor(
    private readonly transport: Pick<Transport, "sendRejoinChunkAck" | "resyncOrReconnect">,
  ) {}

  /** Starts to send the turns, beginning with those that were collected so far. */
  open(consumer: TurnConsumer): void {
    this.consumer = consumer;
    void this.feedLists();
  }

  /** Called if the match's state differs from the other players', so that new turns are useless. */
  stopLiveTurns(): void {
    this.acceptsLiveTurns = false;
    this.liveTurnPacer.stop();
  }

  close(): void {
    this.stopLiveTurns();
    this.consumer = null;
    this.lists = [];
    this.pendingLiveTurns = [];
  }

  getTurnsSeen(): number {
    return this.turnsSeen;
  }

  getNoopQueueLength(): number {
    return this.liveTurnPacer.getQueueLength();
  }

  isCatchingUp(): boolean {
    return this.consumer === null || this.isFeeding || this.awaitsList;
  }

  /** Call this with every message. Ignores messages without turns. */
  receive(message: ServerMessage): void {
    switch (message.type) {
      case "turn":
        this.receiveTurn(message.turn);
        break;
      case "noop_turn_range":
        this.receiveNoopTurnRange(message);
        break;
      case "rejoin_chunk":
        this.receiveRejoinChunk(message);
        break;
      case "start":
        // Chunks that have arrived before belong to an earlier request.
        this.nextChunk = 0;
        this.applyRejoinTurns(message.turns);
        break;
    }
  }

  /** Called for a new socket or server, whose next turns are the response to a rejoin. */
  awaitRejoin(): void {
    this.nextChunk = 0;
    this.pendingLiveTurns = [];
    this.beginCatchUp();
  }

  /** Requests the missing turns, unless they are already requested. */
  requestResync(force = false): void {
    if (!this.acceptsLiveTurns || (this.isCatchingUp() && !force)) return;
    this.transport.resyncOrReconnect(this.turnsSeen);
  }

  // Live turns.

  private receiveTurn(turn: Turn): void {
    if (this.isCatchingUp()) {
      this.pendingLiveTurns.push(turn);
    } else if (this.liveTurnPacer.flushSync() && !this.applyLiveTurn(turn)) {
      this.requestResync();
    }
  }

  private receiveNoopTurnRange({ startTurn, endTurn }: ServerNoopTurnRangeMessage): void {
    const turns = expandNoopTurnRange(startTurn, endTurn);
    if (turns.length === 0) {
      this.reportNoopGap();
    } else if (this.isCatchingUp()) {
      this.pendingLiveTurns.push(...turns);
    } else if (this.acceptsLiveTurns) {
      this.liveTurnPacer.enqueue(turns);
      const noopQueueLength = this.getNoopQueueLength();
      this.maxNoopQueueLength = Math.max(this.maxNoopQueueLength, noopQueueLength);
      recordPayloadMetrics({ noopQueueLength, maxNoopQueueLength: this.maxNoopQueueLength });
    }
  }

  private reportNoopGap(): void {
    this.noopGapReconnects++;
    recordPayloadMetrics({ noopGapReconnects: this.noopGapReconnects });
    this.requestResync();
  }

  /** Returns false if the turn can't be applied, as when an earlier one is missing. Ignores old turns. */
  private applyLiveTurn(turn: Turn): boolean {
    if (!this.acceptsLiveTurns) return false;
    if (turn.turnNumber < this.turnsSeen) return true;
    if (turn.turnNumber > this.turnsSeen) {
      console.error(
        `got wrong turn have turns ${this.turnsSeen}, received turn ${turn.turnNumber}`,
      );
      return false;
    }
    this.send(turn);
    this.consumer?.onLiveTurn();
    return true;
  }

  private send(turn: Turn): void {
    this.consumer?.sendTurn(turn);
    this.turnsSeen++;
  }

  // Lists.

  private receiveRejoinChunk({ seq, turns, checksum, last }: ServerRejoinChunkMessage): void {
    if (!this.awaitsList) this.beginCatchUp();
    this.transport.sendRejoinChunkAck(seq);
    if (seq === this.nextChunk && checksum === turnsChecksum(turns)) {
      this.nextChunk = last ? 0 : seq + 1;
      // Processed immediately, so that only later chunks are lost if the connection breaks.
      this.applyRejoinTurns(turns, last);
    } else {
      console.warn(`rejoin chunk ${seq} refused`);
      this.nextChunk = 0;
      this.requestResync(true);
    }
  }

  private beginCatchUp(): void {
    this.awaitsList = true;
    this.consumer?.onCatchUpStarted();
  }

  private applyRejoinTurns(turns: readonly Turn[], isLast = true): void {
    recordPayloadMetrics({
      lastStartTurnCount: turns.length,
      catchUpTurnCount: turns.length,
      catchUpActive: true,
    });
    this.awaitsList = !isLast;
    this.lists.push(turns);
    void this.feedLists();
  }

  private async feedLists(): Promise<void> {
    if (!this.consumer || this.isFeeding) return;
    this.isFeeding = true;
    this.consumer.onCatchUpStarted();
    try {
      for (let turns = this.lists.shift(); turns; turns = this.lists.shift()) {
        this.liveTurnPacer.flushSync();
        await this.feedTurns(turns);
      }
      this.isFeeding = false;
      if (!this.awaitsList) this.finishCatchUp();
    } catch (error) {
      console.error("[ClientGameRunner] catch-up failed:", error);
      this.isFeeding = false;
      this.awaitsList = false;
      this.lists = [];
      this.pendingLiveTurns = [];
      this.consumer?.onCatchUpFinished();
      this.resyncVisibly();
    }
  }

  /** The list may leave out empty turns, which are added here. */
  private async feedTurns(turns: readonly Turn[]): Promise<void> {
    const missing = turns.filter(({ turnNumber }) => turnNumber >= this.turnsSeen);
    const isLong = missing.length > chunkThreshold;
    for (const [i, turn] of missing.entries()) {
      while (this.turnsSeen < turn.turnNumber) {
        this.send(emptyTurn(this.turnsSeen));
        if (this.turnsSeen % gapChunkSize === 0) await this.pause();
      }
      if (turn.turnNumber === this.turnsSeen) this.send(turn);
      const fed = i + 1;
      if (isLong && fed % chunkSize === 0 && fed < missing.length) await this.pause();
    }
  }

  /**
   * Lets the page handle other events. Waiting for frames would be too slow for thousands of turns,
   * and a hidden page has no frames. The promise never resolves if the intake is closed meanwhile.
   */
  private pause(): Promise<void> {
    return new Promise((resolve) => runSoon(() => this.consumer && resolve()));
  }

  private finishCatchUp(): void {
    const turns = this.pendingLiveTurns.sort((a, b) => a.turnNumber - b.turnNumber);
    this.pendingLiveTurns = [];
    if (turns.every((turn) => this.applyLiveTurn(turn))) {
      recordPayloadMetrics({ catchUpActive: false });
      this.consumer?.onCatchUpFinished();
    } else {
      this.resyncVisibly();
    }
  }

  private resyncVisibly(): void {
    if (!this.acceptsLiveTurns) return;
    showMessage(translate("connection_overlay.syncing"), "amber", 5000);
    this.requestResync(true);
  }
}
