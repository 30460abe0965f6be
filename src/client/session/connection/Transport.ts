import type {
  ClientMessage,
  ClientWinnerMessage,
} from "../../../protocol/connection/clientMessages";
import type { ServerMessage } from "../../../protocol/connection/serverMessages";
import { bigintReplacer } from "../../../protocol/match/gameRecord";
import type { Intent } from "../../../protocol/match/intents";
import { GameType } from "../../../protocol/vocabulary";
import type { EventBus } from "../../foundation/EventBus";
import { randomUuid } from "../../foundation/platform/randomUuid";
import { SendAssumeNationEvent, SendHashEvent, SendWinnerEvent } from "../events/intentEvents";
import type { LobbyConfig } from "../LobbyConfig";
import { LocalServer } from "../local/LocalServer";
import { Admission, rejoinMessage } from "./Admission";
import { CloseReactions } from "./CloseReactions";
import { GameConnection } from "./GameConnection";
import { type Listen, translateIntents } from "./intentMessages";
import { computeOutcomeDigest, newReportId } from "./reportIdentity";
import { WinnerReport } from "./WinnerReport";

export type ConnectHandler = () => void;
export type MessageHandler = (message: ServerMessage) => void;

const MAX_PRE_JOIN_INTENTS = 64;
const PING_INTERVAL_MS = 5000;

/** Local matches don't check the token. */
const localToken = "00000000-0000-4000-8000-000000000000";

/** Each of these messages shows that the server has accepted the player. */
const admittingMessages: ReadonlySet<ServerMessage["type"]> = new Set([
  "lobby_identity",
  "lobby_info",
  "lobby_snapshot",
  "prestart",
  "start",
  "turn",
  "noop_turn_range",
  "rejoin_chunk",
]);

/**
 * Connects the client to the server of one match: sends the player's intents, and receives the
 * server's messages. The server of a local match is a `LocalServer` in this page.
 */
export class Transport {
  /** Whether the match runs on this device, without a game server. */
  readonly isLocal: boolean;

  private localServer: LocalServer | null = null;
  private readonly connection: GameConnection;
  private readonly admission: Admission;
  private readonly winnerReport: WinnerReport;

  private onmessage: MessageHandler = () => {};
  private onconnect: ConnectHandler = () => {};
  /** The handler for the current socket. `onconnect` may be for the next one. */
  private onSocketOpen: ConnectHandler = () => {};
  /** Whether the server has accepted the player on the current socket. */
  private joinAcked = false;
  private preJoinIntents: Intent[] = [];
  private pingInterval: ReturnType<typeof setInterval> | undefined;
  private readonly leaving = new AbortController();

  constructor(
    private readonly lobbyConfig: LobbyConfig,
    private readonly eventBus: EventBus,
  ) {
    const { gameID, gameRecord, gameStartInfo } = lobbyConfig;
    this.isLocal =
      gameRecord !== undefined || gameStartInfo?.config.gameType === GameType.Singleplayer;

    this.connection = new GameConnection(lobbyConfig, {
      onConnecting: () => this.prepareSocket(),
      onOpen: () => this.onSocketOpen(),
      onMessage: (message) => this.receive(message),
      onClose: (close) => closes.react(close),
    });
    const closes = new CloseReactions(gameID, this.connection);
    const sendMessage = (message: ClientMessage) => this.sendMessage(message);
    this.admission = new Admission(lobbyConfig, this.connection, closes, sendMessage);
    this.winnerReport = new WinnerReport(this.connection, sendMessage);
    // Then all methods below that reconnect do nothing.
    if (this.isLocal) this.connection.stopReconnect();

    translateIntents(this.listen, (intent) => this.sendIntent(intent));
    this.listen(SendWinnerEvent, (event) => this.reportWinner(event));
    this.listen(SendHashEvent, ({ tick, hash }) => {
      if (this.isLocal || this.isSocketOpen())
        this.sendMessage({ type: "hash", turnNumber: tick, hash });
    });
    this.listen(SendAssumeNationEvent, ({ nationId }) => this.assumeNation(nationId));
  }

  private readonly listen: Listen = (eventClass, handler) => {
    this.eventBus.on(eventClass, handler, this.leaving.signal);
  };

  /** `onconnect` is called for every socket that opens, and has to join or rejoin. */
  connect(onconnect: ConnectHandler, onmessage: MessageHandler): void {
    this.onconnect = onconnect;
    this.onmessage = onmessage;
    if (this.isLocal) {
      const isReplay = this.lobbyConfig.gameRecord !== undefined;
      this.localServer = new LocalServer(this.lobbyConfig, isReplay, this.eventBus);
      this.localServer.updateCallback(onconnect, onmessage);
      this.localServer.start(this.leaving.signal);
      return;
    }
    this.pingInterval ??= setInterval(() => this.ping(), PING_INTERVAL_MS);
    void this.connection.connect();
  }

  /** `onmessage` is used immediately, but `onconnect` only for the next socket. */
  updateCallback(onconnect: ConnectHandler, onmessage: MessageHandler): void {
    this.onconnect = onconnect;
    this.onmessage = onmessage;
    this.localServer?.updateCallback(onconnect, onmessage);
  }

  /** In a lobby, the server may send nothing but responses to pings for minutes. */
  private ping(): void {
    const { socket } = this.connection;
    if (!socket.isOpen()) return;
    if (socket.hasReceivedMessage && socket.isSilent()) this.connection.replaceSocket();
    else this.sendMessage({ type: "ping" });
  }

  private prepareSocket(): void {
    this.joinAcked = false;
    this.onSocketOpen = this.onconnect;
  }

  private receive(message: ServerMessage): void {
    if (message.type === "ping") return;
    if (!this.joinAcked && admittingMessages.has(message.type)) this.sendWaitingMessages();
    if (message.type === "winner_ack") this.winnerReport.acknowledge(message);
    else this.onmessage(message);
  }

  private sendWaitingMessages(): void {
    this.joinAcked = true;
    this.winnerReport.repeat();
    const intents = this.preJoinIntents;
    this.preJoinIntents = [];
    for (const intent of intents) this.sendMessage({ type: "intent", intent });
  }

  /** Without an open socket, the message is dropped. The next socket joins or rejoins anyway. */
  private sendMessage(message: ClientMessage): void {
    if (this.localServer) {
      this.localServer.onMessage(message);
      return;
    }
    const { socket } = this.connection;
    if (socket.isOpen()) {
      socket.send(JSON.stringify(message, bigintReplacer));
      return;
    }
    console.warn("socket not ready, dropping", message.type, socket.readyState);
    if (socket.hasEnded()) this.connection.scheduleReconnect({ immediate: true });
  }

  /** Never rejects. */
  async joinGame(): Promise<void> {
    if (!this.isLocal) await this.admission.joinGame();
  }

  /** Never rejects. Calls during a rejoin are combined into one for the highest turn. */
  async rejoinGame(lastTurn: number): Promise<void> {
    if (this.isLocal)
      this.sendMessage(rejoinMessage(this.lobbyConfig.gameID, lastTurn, localToken));
    else await this.admission.rejoinGame(lastTurn);
  }

  /** `nextTurn` must not be higher than the number of turns that the page has received. */
  async handleSiteFailover(nextTurn: number, epoch: number): Promise<void> {
    this.connection.report("site_failover_rejoin", { lastTurn: nextTurn, epoch });
    await this.rejoinGame(nextTurn);
  }

  sendRejoinChunkAck(seq: number): void {
    this.sendMessage({ type: "rejoin_chunk_ack", seq });
  }

  /** The intent waits until the server has accepted the player. */
  sendIntent(intent: Intent): void {
    const { connection, leaving } = this;
    if (leaving.signal.aborted || (connection.fatalClose && !this.isLocal)) return;
    if (this.isLocal || (this.joinAcked && this.isSocketOpen())) {
      this.sendMessage({ type: "intent", intent });
      return;
    }
    if (this.preJoinIntents.length >= MAX_PRE_JOIN_INTENTS) this.preJoinIntents.shift();
    this.preJoinIntents.push(intent);
    const isConnected = this.isSocketOpen() || this.isSocketConnecting();
    if (isConnected || this.isReconnectInFlight()) return;
    const { readyState } = connection.socket;
    console.log(`WebSocket is not open. Current state: ${readyState}, attempting reconnect`);
    connection.scheduleReconnect();
  }

  private reportWinner(event: SendWinnerEvent): void {
    const { winner, allPlayersStats, gameEndTick } = event;
    const report: ClientWinnerMessage = {
      type: "winner",
      winner,
      allPlayersStats,
      gameEndTick,
      reportId: event.reportId?.trim() || newReportId(this.lobbyConfig.gameID),
      outcomeDigest:
        event.outcomeDigest?.trim() || computeOutcomeDigest(winner, allPlayersStats, gameEndTick),
    };
    if (this.isLocal) this.sendMessage(report);
    else this.winnerReport.send(report);
  }

  private assumeNation(nationId: string): void {
    if (this.isLocal) return;
    if (this.isSocketOpen()) {
      this.sendMessage({ type: "assume_nation", nationId, idempotencyKey: randomUuid() });
    } else {
      console.warn("assume_nation: socket not open");
    }
  }

  /** Called after each executed turn. A local match then sends the next one. */
  turnComplete(): void {
    this.localServer?.turnComplete();
  }

  setInActiveGame(inActiveGame: boolean): void {
    this.connection.inActiveGame = inActiveGame;
  }

  isSocketOpen(): boolean {
    return this.connection.socket.isOpen();
  }

  isSocketConnecting(): boolean {
    return this.connection.socket.isConnecting();
  }

  /** In milliseconds since the epoch; 0 before the first socket opened. */
  getLastInboundAt(): number {
    return this.connection.socket.lastInboundAt;
  }

  /** Does nothing while the socket is open or connecting. */
  reconnect(): void {
    this.connection.reconnectIfClosed();
  }

  /** Called when the player returns to the page. */
  reconnectNow(): void {
    this.connection.reconnectNow();
  }

  /** Requests the turns from `lastTurn` on, with a new socket if necessary. */
  resyncOrReconnect(lastTurn: number): void {
    if (this.connection.fatalClose) return;
    if (this.isSocketOpen()) this.admission.resync(lastTurn);
    else this.connection.reconnectNow();
  }

  /** Permanent, unless the reason was the number of attempts: see `resetReconnectBudget`. */
  stopReconnect(): void {
    this.connection.stopReconnect();
    this.winnerReport.stop();
    this.admission.stopResync();
  }

  /** Allows new attempts to reconnect after all earlier ones have failed. */
  resetReconnectBudget(): void {
    if (!this.leaving.signal.aborted) this.connection.resetReconnectBudget();
  }

  hasExhaustedReconnects(): boolean {
    return this.connection.hasExhaustedReconnects();
  }

  isReconnectInFlight(): boolean {
    return this.connection.isReconnectInFlight();
  }

  /** The transport can't be used afterwards. A second call does nothing. */
  leaveGame(): void {
    if (this.leaving.signal.aborted) return;
    this.leaving.abort();
    if (this.localServer) {
      this.localServer.endGame();
      return;
    }
    this.stopReconnect();
    clearInterval(this.pingInterval);
    if (this.isSocketOpen()) console.log("on stop: leaving game");
    else console.log(`WebSocket is not open. Current state: ${this.connection.socket.readyState}`);
    this.connection.close();
  }
}
