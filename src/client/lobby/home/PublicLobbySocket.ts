/*
 * Keeps one WebSocket to the public lobbies and passes each valid message to a callback. Starting
 * picks a worker path and connects. A lost or failed connection then goes through
 * handleFailedAttempt, which switches from the relay to the origin, waits and connects again, or
 * gives up with a document event. All of this is tied to a generation number: disconnect raises
 * it, and code that finds a newer number after an await or in a socket event does nothing more. A
 * feed that gave up can be started again.
 */
import {
  type PublicLobbiesMessage,
  PublicLobbiesMessageSchema,
} from "../../../protocol/connection/lobby";
import { loadServerConfig } from "../../api/config/loadServerConfig";
import { getActiveDeploymentSlot } from "../../api/routing/deploymentSlot";
import { publicLobbiesSocketUrl, randomWorkerPath } from "../../api/routing/serviceUrls";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { reportJoinFunnel } from "../../session/joining/joinFunnel";

declare global {
  interface DocumentEventMap {
    /** The feed of open lobbies has given up. It does not restart by itself. */
    "public-lobby-socket-failed": CustomEvent<{ reason: "routing_unavailable" } | undefined>;
  }
}

type Timer = ReturnType<typeof setTimeout>;
/**
 * `connecting` also covers the wait between two attempts.
 */
export type FeedState = "idle" | "connecting" | "open" | "failed";

/** After a connection this long, failed attempts are counted from 0 again. */
const STABLE_CONNECTION_MS = 15_000;
const MAX_DELAY_MS = 30_000;

export interface PublicLobbySocketOptions {
  /**
   * The wait after the first failure, in milliseconds. It doubles with each further failure, up to
   * MAX_DELAY_MS.
   */
  reconnectDelay?: number;
  maxWsAttempts?: number;
}

/** Receives the open public lobbies from the server. It never sends anything. */
export class PublicLobbySocket {
  private readonly reconnectDelay: number;
  private readonly maxWsAttempts: number;

  private ws: WebSocket | null = null;
  private wsReconnectTimeout: Timer | null = null;
  /** How many attempts have failed since the start of the feed or its last stable connection. */
  private wsConnectionAttempts = 0;
  /**
   * Chosen by start and kept for all its reconnections.
   */
  private workerPath = "";
  private connectionState: FeedState = "idle";
  /**
   * Once true, it stays so until the next start, so a single failure rules the relay out.
   */
  private useOriginFallback = false;
  /** Grows with each start, stop and connection, so that late events of older ones are ignored. */
  private connectionGeneration = 0;
  /**
   * 0 means that this connection has not opened, so it cannot count as stable.
   */
  private socketOpenedAt = 0;

  constructor(
    private readonly onLobbiesUpdate: (message: PublicLobbiesMessage) => void,
    { reconnectDelay = 3000, maxWsAttempts = 10 }: PublicLobbySocketOptions = {},
  ) {
    this.reconnectDelay = reconnectDelay;
    this.maxWsAttempts = maxWsAttempts;
  }

  async start(): Promise<void> {
    const generation = this.disconnect();
    this.connectionState = "connecting";
    this.wsConnectionAttempts = 0;
    this.useOriginFallback = false;

    const slot = await getActiveDeploymentSlot();
    // Another start or a stop may have run during the wait. Its generation is newer, and this call
    // must then leave the state alone.
    if (generation !== this.connectionGeneration) return;
    if (!slot && isAppMode()) {
      this.connectionState = "failed";
      dispatchDocumentEvent("public-lobby-socket-failed", { reason: "routing_unavailable" });
      return;
    }
    try {
      const serverConfig = await loadServerConfig();
      if (generation !== this.connectionGeneration) return;
      this.workerPath = randomWorkerPath(serverConfig.numWorkers());
    } catch (error) {
      console.error("Error connecting WebSocket:", error);
      // The home screen starts the feed again when the player returns to it.
      if (generation === this.connectionGeneration) this.connectionState = "failed";
      return;
    }
    this.connect();
  }

  stop(): void {
    this.disconnect();
    this.connectionState = "idle";
  }

  getConnectionState(): FeedState {
    return this.connectionState;
  }

  isOpen(): boolean {
    return this.ws?.readyState === WebSocket.OPEN;
  }

  isConnectingOrOpen(): boolean {
    return this.connectionState === "connecting" || this.connectionState === "open";
  }

  /** Returns the number of the new generation. */
  private disconnect(): number {
    // Raised before the socket closes, so that its close event is not taken for a failure and
    // answered with a reconnection.
    const generation = ++this.connectionGeneration;
    if (this.wsReconnectTimeout !== null) clearTimeout(this.wsReconnectTimeout);
    this.wsReconnectTimeout = null;
    try {
      this.ws?.close();
    } catch {
      // The feed does not use this socket any more.
    }
    this.ws = null;
    return generation;
  }

  private connect(): void {
    const generation = this.disconnect();
    this.connectionState = "connecting";
    this.socketOpenedAt = 0;
    try {
      const { origin, relay } = publicLobbiesSocketUrl(this.workerPath);
      const ws = new WebSocket(relay && !this.useOriginFallback ? relay : origin);
      this.ws = ws;
      const whileCurrent =
        <SocketEvent extends Event>(react: (event: SocketEvent) => void) =>
        (event: SocketEvent) => {
          if (generation === this.connectionGeneration) react(event);
        };
      ws.addEventListener("open", whileCurrent(this.handleOpen));
      ws.addEventListener("message", whileCurrent(this.handleMessage));
      ws.addEventListener("close", whileCurrent(this.handleClose));
      // This is only logged. Browsers send a close event after an error, and that event counts the
      // attempt.
      ws.addEventListener(
        "error",
        whileCurrent((error) => console.error("WebSocket error:", error)),
      );
    } catch (error) {
      console.error("Error connecting WebSocket:", error);
      this.handleFailedAttempt("Public lobby relay connect error; falling back to origin");
    }
  }

  private readonly handleOpen = (): void => {
    console.log("WebSocket connected: lobby updating");
    this.connectionState = "open";
    this.socketOpenedAt = Date.now();
  };

  private readonly handleMessage = ({ data }: MessageEvent): void => {
    try {
      // An error thrown by the callback lands in the same catch as a malformed message, so it
      // closes the socket too.
      this.onLobbiesUpdate(PublicLobbiesMessageSchema.parse(JSON.parse(data)));
    } catch (error) {
      console.error("Error parsing WebSocket message:", error);
      // `handleClose` then counts this as a failed attempt.
      if (this.isOpen()) this.ws?.close();
    }
  };

  private readonly handleClose = (): void => {
    console.log("WebSocket disconnected, attempting to reconnect...");
    const wasStable =
      this.socketOpenedAt > 0 && Date.now() - this.socketOpenedAt > STABLE_CONNECTION_MS;
    // Runs before the count goes up, so the loss of a stable connection is attempt 1 and gets the
    // shortest delay.
    if (wasStable) this.wsConnectionAttempts = 0;
    this.handleFailedAttempt("Public lobby relay failed; falling back to origin");
  };

  private handleFailedAttempt(relayWarning: string): void {
    this.wsConnectionAttempts++;
    // Comes before the check of the limit, so a failed relay is followed by a try at the origin.
    // With maxWsAttempts 1, the relay's failure still schedules one attempt, whose failure makes
    // the count 2 and ends the feed.
    if (!this.useOriginFallback && this.hasRelay()) {
      console.warn(relayWarning);
      this.useOriginFallback = true;
      this.scheduleReconnect();
    } else if (this.wsConnectionAttempts >= this.maxWsAttempts) {
      this.giveUp();
    } else {
      this.scheduleReconnect();
    }
  }

  /**
   * If the address cannot be built, this counts as having no relay, and the limit of attempts
   * applies.
   */
  private hasRelay(): boolean {
    try {
      return publicLobbiesSocketUrl(this.workerPath).relay !== undefined;
    } catch {
      return false;
    }
  }

  private scheduleReconnect(): void {
    this.connectionState = "connecting";
    // With the default of 3000, attempt 1 waits 3 seconds and attempt 4 waits 24. Attempt 5 would
    // wait 48 and gets 30.
    const delay = this.reconnectDelay * 2 ** (this.wsConnectionAttempts - 1);
    this.wsReconnectTimeout = setTimeout(() => this.connect(), Math.min(MAX_DELAY_MS, delay));
  }

  private giveUp(): void {
    console.error("Max WebSocket attempts reached");
    this.connectionState = "failed";
    // Listeners may restart the feed at once, so its state must not change after this line.
    dispatchDocumentEvent("public-lobby-socket-failed");
    reportJoinFunnel("terminal_failure", { outcome: "lobby_socket_exhausted" });
  }
}
