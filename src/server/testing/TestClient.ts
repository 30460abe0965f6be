import { randomUUID } from "node:crypto";
import { WebSocket } from "ws";
import { CLIENT_CAPABILITIES } from "../../protocol/connection/connection";
import { type ServerMessage, ServerMessageSchema } from "../../protocol/connection/serverMessages";
import type { PlayerCosmeticRefs } from "../../protocol/cosmetics/cosmetics";
import type { Intent, Turn } from "../../protocol/match/intents";
import type { WalletInfo } from "../../protocol/services/account";
import { serverConfigForEnv } from "../../protocol/site/serverConfig";

type MessageOf<Type extends ServerMessage["type"]> = Extract<ServerMessage, { type: Type }>;

/** Longer than any answer takes, even on a busy machine. */
const maxWaitMs = 90_000;

/** A player without a page, who exchanges the same messages with the server. */
export class TestClient {
  readonly persistentId = randomUUID();
  readonly messages: ServerMessage[] = [];
  closed?: { code: number; reason: string };
  /** The build that the client names when it joins. */
  clientVersion = "DEV";
  /** Whether to acknowledge chunks of old turns, to get more of them. */
  wantsMissingTurns = true;
  onMessage: (message: ServerMessage) => void = () => {};
  private socket?: WebSocket;
  private token = "";
  private wake: () => void = () => {};

  constructor(
    private readonly origin: string,
    private readonly username: string,
  ) {}

  /** Signs in as a guest, unless the token of an account is given. */
  async signIn(token?: string): Promise<void> {
    if (token) {
      this.token = token;
      return;
    }
    const body = JSON.stringify({ persistentId: this.persistentId });
    const response = await fetch(`${this.origin}/auth/guest/token`, { method: "POST", body });
    this.token = (await response.json()).jwt;
  }

  /** Returns the HTTP status of an action such as "create_game". */
  async post(action: string, gameID: string): Promise<number> {
    const response = await fetch(`${this.origin}/${workerPath(gameID)}/api/${action}/${gameID}`, {
      method: "POST",
      headers: { authorization: `Bearer ${this.token}` },
      body: "{}",
    });
    return response.status;
  }

  async balance(): Promise<number> {
    return ((await this.ask("/wallet/me")) as WalletInfo).balance;
  }

  async ask(path: string): Promise<unknown> {
    const headers = { authorization: `Bearer ${this.token}` };
    return (await fetch(this.origin + path, { headers })).json();
  }

  async join(gameID: string, cosmetics?: PlayerCosmeticRefs): Promise<void> {
    const { username } = this;
    await this.enter(gameID, { type: "join", username, cosmetics, turnstileToken: null });
  }

  /** Rejoins as a client that already has the turns before `lastTurn`. */
  async rejoin(gameID: string, lastTurn: number): Promise<void> {
    await this.enter(gameID, { type: "rejoin", lastTurn });
  }

  order(intent: Intent): void {
    this.send({ type: "intent", intent });
  }

  acknowledge(seq: number): void {
    this.send({ type: "rejoin_chunk_ack", seq });
  }

  send(message: object): void {
    if (this.socket?.readyState === WebSocket.OPEN) this.socket.send(JSON.stringify(message));
  }

  leave(): void {
    this.socket?.close(1000);
  }

  /** Stops reading, so that not even an answer to the closing of the socket is received. */
  stopReading(): void {
    this.socket?.pause();
  }

  /** Cuts the connection, without closing the WebSocket properly. */
  drop(): void {
    this.socket?.terminate();
  }

  /** Waits for the first message that fits. It may have arrived before the call. */
  async receive<Type extends ServerMessage["type"]>(
    type: Type,
    fits: (message: MessageOf<Type>) => boolean = () => true,
  ): Promise<MessageOf<Type>> {
    const isWanted = (message: ServerMessage): message is MessageOf<Type> =>
      message.type === type && fits(message as MessageOf<Type>);
    return this.until(() => this.messages.find(isWanted));
  }

  async receiveClose(): Promise<{ code: number; reason: string }> {
    return this.until(() => this.closed);
  }

  /** All turns that were received. Gaps in the server's lists are filled with empty turns. */
  turns(messages: readonly ServerMessage[] = this.messages): Turn[] {
    const turns: Turn[] = [];
    const add = (turn: Turn) => {
      while (turns.length < turn.turnNumber) turns.push({ turnNumber: turns.length, intents: [] });
      if (turn.turnNumber === turns.length) turns.push(turn);
    };
    for (const message of messages) {
      if ("turns" in message) message.turns.forEach(add);
      if (message.type === "turn") add(message.turn);
    }
    return turns;
  }

  /** The turns that were received since the latest join. Needs a rejoin from turn 0. */
  turnsSinceStart(): Turn[] {
    const start = this.messages.map(({ type }) => type).lastIndexOf("start");
    return this.turns(this.messages.slice(start));
  }

  /** Resolves when the server has answered the message or closed the socket. */
  private async enter(gameID: string, message: object): Promise<void> {
    const messagesBefore = this.messages.length;
    this.closed = undefined;
    const address = this.origin.replace("http", "ws");
    const socket = new WebSocket(`${address}/__slot/blue/${workerPath(gameID)}`);
    this.socket = socket;
    socket.on("message", (data) => {
      // The previous socket can still bring turns, which do not answer this message.
      if (this.socket !== socket) return;
      const message = ServerMessageSchema.parse(JSON.parse(String(data)));
      this.messages.push(message);
      if (message.type === "rejoin_chunk" && this.wantsMissingTurns) this.acknowledge(message.seq);
      this.onMessage(message);
      this.wake();
    });
    socket.on("error", () => {});
    socket.on("close", (code, reason) => {
      if (this.socket === socket) this.closed = { code, reason: String(reason) };
      this.wake();
    });
    await new Promise((resolve) => socket.once("open", resolve));
    this.send({
      ...message,
      gameID,
      token: this.token,
      capabilities: CLIENT_CAPABILITIES,
      protocolVersion: "1",
      clientVersion: this.clientVersion,
      platform: "web",
      flavor: "web",
      connectionAttemptId: randomUUID(),
    });
    await this.until(() => this.closed ?? this.messages[messagesBefore]);
  }

  private async until<Found>(find: () => Found | undefined): Promise<Found> {
    let isLate = false;
    const alarm = setTimeout(() => {
      isLate = true;
      this.wake();
    }, maxWaitMs);
    try {
      for (;;) {
        const found = find();
        if (found !== undefined) return found;
        if (isLate)
          throw new Error(`${this.username} has waited too long. ${this.describeSocket()}`);
        await new Promise<void>((resolve) => {
          this.wake = resolve;
        });
      }
    } finally {
      clearTimeout(alarm);
    }
  }

  private describeSocket(): string {
    const types = this.messages.slice(-10).map(({ type }) => type);
    const state = this.closed ? `closed: ${this.closed.code} ${this.closed.reason}` : "open";
    return `The socket is ${state}. The last messages were ${types.join(", ")}.`;
  }
}

function workerPath(gameID: string): string {
  return serverConfigForEnv("dev").workerPath(gameID);
}
