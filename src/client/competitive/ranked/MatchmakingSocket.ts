import {
  MATCHMAKING_PROTOCOL_VERSION,
  type MatchmakingClientMessage,
  type MatchmakingServerMessage,
  MatchmakingServerMessageSchema,
} from "../../../protocol/services/matchmaking";
import { apiSocketUrl } from "../../api/routing/serviceUrls";
import { getVerifiedJwt } from "../../api/session/session";

const MATCHMAKING_OPEN_TIMEOUT_MS = 15_000;
/** The delays for a whole search: a successful connection doesn't start them again. */
const MATCHMAKING_RECONNECT_DELAYS_MS = [500, 1000, 2000];
const maxJitterMs = 250;

export interface MatchmakingListener {
  /** Called for the first connection, and again whenever the connection is lost. */
  onConnecting(): void;
  onMessage(message: MatchmakingServerMessage): void;
  /** Called when the search has failed, which ends it. */
  onFailure(code: string): void;
  /** Called if the page has no token for the player. An error may be temporary. */
  onSignInMissing(error?: unknown): void;
}

/** Keeps the player in the matchmaking queue until `close` is called. */
export class MatchmakingSocket {
  private socket: WebSocket | null = null;
  private reconnectAttempts = 0;
  private connectOpenTimeout?: ReturnType<typeof setTimeout>;
  private reconnectTimer?: ReturnType<typeof setTimeout>;

  constructor(private readonly listener: MatchmakingListener) {}

  /** Replaces the current connection, if there is one. */
  connect(): void {
    this.close();
    this.listener.onConnecting();
    let socket: WebSocket;
    try {
      socket = new WebSocket(
        apiSocketUrl(`/matchmaking/join?instance_id=${globalThis.INSTANCE_ID}`),
      );
    } catch (error) {
      console.warn("[matchmaking] no way to the server", error);
      this.fail("service_unavailable");
      return;
    }
    this.socket = socket;
    this.connectOpenTimeout = setTimeout(() => {
      console.warn("[matchmaking] WebSocket open timeout");
      this.fail("timeout");
    }, MATCHMAKING_OPEN_TIMEOUT_MS);
    const whileCurrent =
      <EventType extends Event>(handler: (event: EventType) => void) =>
      (event: EventType) => {
        if (socket === this.socket) handler(event);
      };
    socket.addEventListener(
      "open",
      whileCurrent(() => {
        console.log("Connected to matchmaking server");
        clearTimeout(this.connectOpenTimeout);
        void this.sendJoin(socket);
      }),
    );
    socket.addEventListener("message", whileCurrent(this.handleMessage));
    socket.addEventListener(
      "error",
      whileCurrent((error) => console.error("WebSocket error occurred:", error)),
    );
    socket.addEventListener(
      "close",
      whileCurrent(() => {
        console.log("Matchmaking server closed connection");
        this.scheduleReconnect();
      }),
    );
  }

  /** After this call, the listener receives nothing more. */
  close(): void {
    clearTimeout(this.connectOpenTimeout);
    clearTimeout(this.reconnectTimer);
    const { socket } = this;
    this.socket = null;
    socket?.close();
  }

  private fail(code: string): void {
    this.close();
    this.listener.onFailure(code);
  }

  private async sendJoin(socket: WebSocket): Promise<void> {
    try {
      const jwt = await getVerifiedJwt();
      if (socket !== this.socket) return;
      if (jwt) {
        const protocolVersion = MATCHMAKING_PROTOCOL_VERSION;
        this.send({ type: "join", jwt, protocolVersion, capabilities: ["offer-ack"] });
        return;
      }
      this.close();
      this.listener.onSignInMissing();
    } catch (error) {
      if (socket !== this.socket) return;
      this.close();
      this.listener.onSignInMissing(error);
    }
  }

  private send(message: MatchmakingClientMessage): void {
    this.socket?.send(JSON.stringify(message));
  }

  private readonly handleMessage = ({ data }: MessageEvent): void => {
    console.log(data);
    const message = parseMessage(data);
    if (!message) {
      this.fail("malformed");
      return;
    }
    // Accepts every offer, because the player is searching for a match.
    if (message.type === "match-offer") {
      this.send({ type: "accept-assignment", assignmentId: message.assignmentId });
    }
    this.listener.onMessage(message);
  };

  private scheduleReconnect(): void {
    this.close();
    const delay = MATCHMAKING_RECONNECT_DELAYS_MS[this.reconnectAttempts];
    if (delay === undefined) {
      this.fail("service_unavailable");
      return;
    }
    this.reconnectAttempts++;
    this.listener.onConnecting();
    const jitter = Math.floor(Math.random() * maxJitterMs);
    this.reconnectTimer = setTimeout(() => this.connect(), delay + jitter);
  }
}

function parseMessage(data: unknown): MatchmakingServerMessage | null {
  try {
    return MatchmakingServerMessageSchema.parse(JSON.parse(String(data)));
  } catch {
    return null;
  }
}
