import type { ClientMessage } from "../../protocol/connection/clientMessages";
import type { GameStartInfo } from "../../protocol/match/gameStart";
import { type Intent, type TurnIntent, TurnIntentSchema } from "../../protocol/match/intents";
import type { MatchTimes } from "./MatchTimes";
import { type Connection, encodeFrame, encodeMessage } from "./seats/Connection";
import type { Seat } from "./seats/Seat";
import type { Seats } from "./seats/Seats";
import { CatchUp } from "./turns/CatchUp";
import { IntentQueue } from "./turns/IntentQueue";
import { encodeTurn, TurnLog } from "./turns/TurnLog";
import { WinnerVotes } from "./votes/WinnerVotes";

/** Clients take a line for dead that is silent for three times as long. */
const heartbeatMs = 5000;

/** What goes on in a match from its start on: it puts everybody's orders into one line. */
export class Play {
  readonly turns = new TurnLog();
  readonly winners: WinnerVotes;
  private readonly queue = new IntentQueue();
  private readonly startText: string;
  private readonly clientIDs: ReadonlySet<string>;
  /** Taken from the queue, but not yet sent. */
  private next?: string;
  private gathersUntil = 0;
  private heardFromAt = 0;

  constructor(
    readonly startInfo: GameStartInfo,
    private readonly seats: Seats,
    private readonly times: MatchTimes,
  ) {
    const { lobbyCreatedAt, config } = startInfo;
    this.winners = new WinnerVotes(config);
    this.clientIDs = new Set(startInfo.players.map(({ clientID }) => clientID));
    this.startText = `"gameStartInfo":${JSON.stringify(startInfo)},"lobbyCreatedAt":${lobbyCreatedAt}`;
  }

  /** Takes up what another process began. Its clients may have run any turn below the limit. */
  resume(written: readonly { turnNumber: number; intents: string }[], turnLimit: number): void {
    for (const { turnNumber, intents } of written) {
      this.turns.fillUpTo(turnNumber);
      this.turns.add(intents);
      for (const intent of JSON.parse(intents) as TurnIntent[]) this.recall(intent);
    }
    this.turns.fillUpTo(turnLimit);
    this.gathersUntil = Date.now() + this.times.gathering;
  }

  /** Gives a client the turns from the first that it lacks. */
  sendStart({ clientID }: Seat, connection: Connection, firstTurn: number): void {
    const catchUp = new CatchUp(this.turns, firstTurn);
    const turns = catchUp.take();
    connection.send(
      encodeFrame(`{"type":"start","turns":${turns},${this.startText},"myClientID":"${clientID}"}`),
    );
    connection.catchUp = catchUp;
    this.sendMissing(connection, catchUp);
  }

  receive(seat: Seat, connection: Connection, message: ClientMessage): void {
    if (message.type === "intent") this.order(seat, message.intent);
    else if (message.type === "rejoin_chunk_ack") {
      const { catchUp } = connection;
      if (catchUp?.acknowledge(message.seq)) this.sendMissing(connection, catchUp);
    }
  }

  /** For a player who has paid for it. */
  takeOver(clientID: string, nationId: string): void {
    this.add({ type: "assume_nation", nationId, clientID });
  }

  /** The intents of the next turn, until it is sent. Undefined while there are no turns. */
  nextTurn(): string | undefined {
    if (this.next === undefined && !this.isGathering()) {
      this.markAbsences();
      const intents = this.queue.take();
      this.next = intents && JSON.stringify(intents);
    }
    if (this.next === undefined) this.keepLinesOpen();
    return this.next;
  }

  /** To be called once the turn would outlive this process. */
  sendTurn(intents: string): void {
    const turn = encodeTurn(this.turns.length, intents);
    this.turns.add(intents);
    this.next = undefined;
    const frame = encodeFrame(`{"type":"turn","turn":${turn}}`);
    for (const connection of this.seats.connections()) connection.sendTurn(frame);
  }

  private sendMissing(connection: Connection, catchUp: CatchUp): void {
    if (!catchUp.isDone) connection.send(encodeFrame(catchUp.takePiece()));
    if (catchUp.isDone) connection.catchUp = undefined;
  }

  /** The server's own orders. Theirs, too, have their fields in the order of the checksums. */
  private add(intent: TurnIntent): void {
    this.queue.add(TurnIntentSchema.parse(intent));
  }

  private order(seat: Seat, intent: Intent): void {
    // These are the server's own.
    if (intent.type === "mark_disconnected" || intent.type === "assume_nation") return;
    if (intent.type === "toggle_pause" && !seat.record.isCreator) return;
    const { clientID } = seat;
    if (this.queue.hasRoomFor(clientID)) this.queue.add({ ...intent, clientID });
  }

  /** Without those who were sent away before the start, of whom the game has never heard. */
  private playing(): Seat[] {
    return [...this.seats].filter(({ clientID }) => this.clientIDs.has(clientID));
  }

  /** The others' game treats a player differently who is away for long. */
  private markAbsences(): void {
    for (const seat of this.playing()) {
      const isAbsent = seat.isAbsent(this.times.absence);
      if (isAbsent === seat.isMarkedAbsent || (!isAbsent && !seat.isConnected)) continue;
      seat.isMarkedAbsent = isAbsent;
      const { clientID } = seat;
      this.add({ type: "mark_disconnected", clientID, isDisconnected: isAbsent });
      if (isAbsent && seat.record.isCreator && this.queue.isPaused) {
        this.add({ type: "toggle_pause", clientID, paused: false });
      }
    }
  }

  /** What the turns say about the server's own part in them. */
  private recall(intent: TurnIntent): void {
    if (intent.type === "toggle_pause") this.queue.isPaused = intent.paused;
    if (intent.type !== "mark_disconnected") return;
    const seat = this.seats.withClientID(intent.clientID);
    if (seat) seat.isMarkedAbsent = intent.isDisconnected;
  }

  private isGathering(): boolean {
    if (Date.now() >= this.gathersUntil) return false;
    return this.playing().some((seat) => !seat.isConnected && !seat.isMarkedAbsent);
  }

  private keepLinesOpen(): void {
    const ts = Date.now();
    if (ts - this.heardFromAt < heartbeatMs) return;
    this.heardFromAt = ts;
    this.seats.tellAll(encodeMessage({ type: "heartbeat", ts }));
  }
}
