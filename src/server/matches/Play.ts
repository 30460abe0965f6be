import type { ClientMessage } from "../../protocol/connection/clientMessages";
import type { GameStartInfo } from "../../protocol/match/gameStart";
import { type Intent, type TurnIntent, TurnIntentSchema } from "../../protocol/match/intents";
import type { Log } from "../Log";
import type { MatchTimes } from "./MatchTimes";
import { type Connection, encodeFrame, encodeMessage } from "./seats/Connection";
import type { Seat } from "./seats/Seat";
import type { Seats } from "./seats/Seats";
import { CatchUp } from "./turns/CatchUp";
import { IntentQueue } from "./turns/IntentQueue";
import { encodeTurn, type TurnLog } from "./turns/TurnLog";
import { WinnerVotes } from "./votes/WinnerVotes";

/** Clients take a line for dead that is silent for three times as long. */
const heartbeatMs = 5000;

/** A match from its start on. Puts the orders of all players into turns. */
export class Play {
  readonly winners: WinnerVotes;
  private readonly queue = new IntentQueue();
  private readonly startText: string;
  private readonly clientIDs: ReadonlySet<string>;
  /** Taken from the queue, but not yet sent. */
  private next?: string;
  private gathersUntil = 0;
  private lastHeartbeatAt = 0;

  constructor(
    readonly startInfo: GameStartInfo,
    readonly turns: TurnLog,
    private readonly seats: Seats,
    private readonly times: MatchTimes,
    private readonly log: Log,
  ) {
    const { lobbyCreatedAt, config } = startInfo;
    this.winners = new WinnerVotes(config);
    this.clientIDs = new Set(startInfo.players.map(({ clientID }) => clientID));
    this.startText = `"gameStartInfo":${JSON.stringify(startInfo)},"lobbyCreatedAt":${lobbyCreatedAt}`;
  }

  /** Takes up what another process began. Its clients may have run any turn below the limit. */
  async resume(turnLimit: number): Promise<void> {
    this.turns.length = turnLimit;
    for await (const intent of this.turns.ordersOf("toggle_pause", "mark_disconnected")) {
      this.recall(intent);
    }
    this.gathersUntil = Date.now() + this.times.gathering;
  }

  /** Gives a client the turns from the first missing one on. */
  async sendStart({ clientID }: Seat, connection: Connection, firstTurn: number): Promise<void> {
    const catchUp = new CatchUp(this.turns, firstTurn);
    connection.catchUp = catchUp;
    await this.sendList(connection, catchUp, catchUp.take(), (turns) => {
      return `{"type":"start","turns":${turns},${this.startText},"myClientID":"${clientID}"}`;
    });
    if (connection.catchUp === catchUp) await this.sendPiece(connection, catchUp);
  }

  receive(seat: Seat, connection: Connection, message: ClientMessage): void {
    if (message.type === "intent") this.order(seat, message.intent);
    else if (message.type === "rejoin_chunk_ack") {
      const { catchUp } = connection;
      if (catchUp?.acknowledge(message.seq)) void this.sendPiece(connection, catchUp);
    }
  }

  /** For a player who has paid for the nation. */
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
    const turn = encodeTurn({ turnNumber: this.turns.length++, intents });
    this.next = undefined;
    const frame = encodeFrame(`{"type":"turn","turn":${turn}}`);
    for (const connection of this.seats.connections()) connection.sendTurn(frame);
  }

  private sendPiece(connection: Connection, catchUp: CatchUp): Promise<void> {
    const encode = (turns: string) => catchUp.encodePiece(turns);
    return this.sendList(connection, catchUp, catchUp.takePiece(), encode);
  }

  /** Live turns follow as soon as the client lacks no older turn. */
  private async sendList(
    connection: Connection,
    catchUp: CatchUp,
    list: Promise<string>,
    encode: (turns: string) => string,
  ): Promise<void> {
    try {
      const turns = await list;
      // The client may have joined again while the list was read.
      if (connection.catchUp !== catchUp) return;
      connection.sendFrame(encodeFrame(encode(turns)));
      if (catchUp.isDone) connection.catchUp = undefined;
    } catch (error) {
      this.log.error("turns not read", { game: this.startInfo.gameID }, error);
      // The client connects again.
      connection.close(1011, "server_error");
    }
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
    // A pause must end, also when the host has given too many orders to give another.
    const endsPause = intent.type === "toggle_pause" && !intent.paused && this.queue.isPaused;
    const mayOrder = endsPause || (this.queue.hasRoomFor(clientID) && seat.orders.spend());
    if (mayOrder) this.queue.add({ ...intent, clientID });
  }

  /** Without players who were sent away before the start. The simulation does not know them. */
  private playing(): Seat[] {
    return [...this.seats].filter(({ clientID }) => this.clientIDs.has(clientID));
  }

  /** The simulation treats players differently who are away for long. */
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
    if (ts - this.lastHeartbeatAt < heartbeatMs) return;
    this.lastHeartbeatAt = ts;
    this.seats.sendAll(encodeMessage({ type: "heartbeat", ts }));
  }
}
