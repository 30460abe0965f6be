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

/** Longer lists are fed in parts, and the page has its chance in between. */
const chunkThreshold = 50;
const chunkSize = 25;
/** Empty turns cost less, but a quiet match has thousands of them in a row. */
const gapChunkSize = 500;

/** Whom the turns are for. */
export interface TurnConsumer {
  /** Gets every turn once, in order from number 0. */
  sendTurn(turn: Turn): void;
  onLiveTurn(): void;
  onCatchUpStarted(): void;
  onCatchUpFinished(): void;
}

/**
 * Makes one stream without gaps of all turns that the server sends: one by one, several
 * quiet ones at once, or in the lists that bring a returning player up to date. It gathers
 * them from the join on; they flow once there is a match that wants them.
 *
 * Lists are fed one after the other. What arrives live meanwhile waits for the last of them.
 */
export class TurnIntake {
  /** The number of the turn that the simulation needs next. */
  private turnsSeen = 0;
  private consumer: TurnConsumer | null = null;
  private acceptsLiveTurns = true;

  private lists: (readonly Turn[])[] = [];
  private isFeeding = false;
  /** A list was asked for, and its turns come before all live ones. */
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

  /** From now on the turns flow, those gathered so far first. */
  open(consumer: TurnConsumer): void {
    this.consumer = consumer;
    void this.feedLists();
  }

  /** The match has parted from everybody else's: what they do now is of no use to it. */
  refuseLiveTurns(): void {
    this.acceptsLiveTurns = false;
    this.liveTurnPacer.stop();
  }

  close(): void {
    this.refuseLiveTurns();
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

  /** To be called with every message; only those that bring turns are for the intake. */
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
        // Chunks that were under way answered an earlier question.
        this.nextChunk = 0;
        this.applyRejoinTurns(message.turns);
        break;
    }
  }

  /** The connection is new, or its server is: what follows is the answer to a rejoin. */
  awaitRejoin(): void {
    this.nextChunk = 0;
    this.pendingLiveTurns = [];
    this.beginCatchUp();
  }

  /** Has the server send what is missing, unless that is under way already. */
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

  /** False for a turn that cannot follow yet. One that is known already does no harm. */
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
      // Fed at once, so that a line that breaks costs only what has not come yet.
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

  /** In the order of the list, which leaves out empty turns as it likes. */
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
   * Lets the page do what waits. A frame would be too long for thousands of turns, and a hidden
   * page has none. In an intake that is closed meanwhile the pause never ends.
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
