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
import { Interruption } from "./turns/Interruption";
import { encodeTurn, type TurnLog } from "./turns/TurnLog";
import { WinnerVotes } from "./votes/WinnerVotes";

/** Clients reconnect when they receive nothing for three times as long. */
const heartbeatMs = 5000;

/** A match that has started. Puts the intents of all players into turns. */
export class Play {
  readonly winners: WinnerVotes;
  readonly interruption: Interruption;
  private readonly queue = new IntentQueue();
  private readonly startText: string;
  private readonly clientIDs: ReadonlySet<string>;
  /** Intents from the queue that are not sent yet. */
  private nextIntents?: string;
  private lastHeartbeatAt = Number.NEGATIVE_INFINITY;
  /** How many turns the match had when this process took it over from an earlier one. */
  private resumedFrom = Number.POSITIVE_INFINITY;
  /** The players who have joined since. */
  private readonly returned = new Set<Seat>();

  constructor(
    readonly startInfo: GameStartInfo,
    readonly turns: TurnLog,
    private readonly seats: Seats,
    private readonly times: MatchTimes,
    private readonly log: Log,
  ) {
    const { lobbyCreatedAt, config } = startInfo;
    this.clientIDs = new Set(startInfo.players.map(({ clientID }) => clientID));
    this.winners = new WinnerVotes(config, this.clientIDs);
    this.interruption = new Interruption(times, this.winners.isRefereed);
    this.startText = `"gameStartInfo":${JSON.stringify(startInfo)},"lobbyCreatedAt":${lobbyCreatedAt}`;
  }

  /** Resumes a match of an earlier process. Clients may have run any turn below `turnLimit`. */
  async resume(turnLimit: number, lastTurnAt: number): Promise<void> {
    this.turns.resume(turnLimit);
    this.resumedFrom = turnLimit;
    for await (const intent of this.turns.intentsOfType("toggle_pause", "mark_disconnected")) {
      this.restore(intent);
    }
    this.interruption.begin(turnLimit, lastTurnAt);
  }

  /** Also sends all turns from `firstTurn` on. */
  async sendStart(seat: Seat, connection: Connection, firstTurn: number): Promise<void> {
    // A restored backup does not have the last turns of the pages.
    if (firstTurn > this.resumedFrom && !this.returned.has(seat)) {
      connection.beginAgain(firstTurn);
      return;
    }
    this.returned.add(seat);
    const { clientID } = seat;
    const catchUp = new CatchUp(this.turns, firstTurn);
    connection.catchUp = catchUp;
    await this.sendTurnList(
      connection,
      catchUp,
      () => catchUp.take(),
      (turns) => {
        return `{"type":"start","turns":${turns},${this.startText},"myClientID":"${clientID}"}`;
      },
    );
    if (connection.catchUp === catchUp) await this.sendChunk(connection, catchUp);
  }

  receive(seat: Seat, connection: Connection, message: ClientMessage): void {
    if (message.type === "intent") this.receiveIntent(seat, message.intent);
    else if (message.type === "rejoin_chunk_ack") {
      const { catchUp } = connection;
      if (catchUp?.acknowledge(message.seq)) void this.sendChunk(connection, catchUp);
    }
  }

  /** Called once the player has paid for the nation. */
  takeOver(clientID: string, nationId: string): void {
    this.add({ type: "assume_nation", nationId, clientID });
  }

  /** The intents of the next turn, as JSON. Undefined while the match is paused. */
  nextTurn(): string | undefined {
    this.interruption.update(this.turns.length);
    if (this.nextIntents === undefined && !this.isGathering()) {
      this.markAbsences();
      const intents = this.queue.take();
      this.nextIntents = intents && JSON.stringify(intents);
    }
    if (this.nextIntents === undefined) {
      this.interruption.endTurn(this.turns.length);
      this.sendHeartbeat();
    }
    return this.nextIntents;
  }

  /** Only for a stored turn, since a crash must not lose a turn that was sent. */
  sendTurn(intents: string): void {
    const turn = encodeTurn(this.turns.add(intents));
    this.nextIntents = undefined;
    this.interruption.endTurn(this.turns.length);
    const frame = encodeFrame(`{"type":"turn","turn":${turn}}`);
    for (const connection of this.seats.connections()) connection.sendTurn(frame);
  }

  private sendChunk(connection: Connection, catchUp: CatchUp): Promise<void> {
    const encode = (turns: string) => catchUp.encodeChunk(turns);
    return this.sendTurnList(connection, catchUp, () => catchUp.takeChunk(), encode);
  }

  /** New turns are sent to a client as soon as it has all older turns. */
  private async sendTurnList(
    connection: Connection,
    catchUp: CatchUp,
    take: () => Promise<string>,
    encode: (turns: string) => string,
  ): Promise<void> {
    try {
      // The client may join again while the list waits or is read.
      const isLatest = () => connection.catchUp === catchUp;
      const turns = await connection.client.ask(async () => (isLatest() ? take() : ""));
      if (!isLatest()) return;
      connection.sendFrame(encodeFrame(encode(turns)));
      if (catchUp.isDone) connection.catchUp = undefined;
    } catch (error) {
      this.log.error("old turns not read", { game: this.startInfo.gameID }, error);
      // The client reconnects and asks for the turns again.
      connection.close(1011, "server_error");
    }
  }

  /** Adds an intent of the server. Parsing puts the fields into the order that checksums need. */
  private add(intent: TurnIntent): void {
    this.queue.add(TurnIntentSchema.parse(intent));
  }

  private receiveIntent(seat: Seat, intent: Intent): void {
    // Only the server itself gives these.
    if (intent.type === "mark_disconnected" || intent.type === "assume_nation") return;
    if (intent.type === "toggle_pause" && !seat.record.isCreator) return;
    const { clientID } = seat;
    // The host can always end a pause, also without any orders left.
    const endsPause = intent.type === "toggle_pause" && !intent.paused && this.queue.isPaused;
    const mayOrder = endsPause || (this.queue.hasRoomFor(clientID) && seat.orders.spend());
    if (mayOrder) this.queue.add({ ...intent, clientID });
  }

  /** All seats that the simulation knows: without players who were kicked in the lobby. */
  private playingSeats(): Seat[] {
    return [...this.seats].filter(({ clientID }) => this.clientIDs.has(clientID));
  }

  /** The simulation treats absent players differently. */
  private markAbsences(): void {
    for (const seat of this.playingSeats()) {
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

  /** Restores pauses and absences of an earlier process. */
  private restore(intent: TurnIntent): void {
    if (intent.type === "toggle_pause") this.queue.isPaused = intent.paused;
    if (intent.type !== "mark_disconnected") return;
    const seat = this.seats.withClientID(intent.clientID);
    if (seat) seat.isMarkedAbsent = intent.isDisconnected;
  }

  /** Whether turns wait for players after an interruption. */
  private isGathering(): boolean {
    if (this.interruption.turnsBefore === undefined) return false;
    const missing = this.playingSeats().filter((seat) => !seat.isConnected && !seat.isMarkedAbsent);
    return this.interruption.isGathering(missing.length, this.seats.countConnected());
  }

  private sendHeartbeat(): void {
    const now = performance.now();
    if (now - this.lastHeartbeatAt < heartbeatMs) return;
    this.lastHeartbeatAt = now;
    this.seats.sendAll(encodeMessage({ type: "heartbeat", ts: Date.now() }));
  }
}
