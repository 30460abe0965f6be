import { z } from "zod";
import {
  type ServerMessage,
  ServerMessageSchema,
} from "../../../protocol/connection/serverMessages";

/** The server is never that quiet, so the network has lost the other end without a word. */
const maxSilenceMs = 20_000;
/** Unless nobody has asked it anything: the timers of a hidden page run once a minute. */
const answerMs = 4000;

export interface SocketListener {
  /** The socket has opened, or something came through it. */
  onActivity(): void;
  onOpen(): void;
  onMessage(message: ServerMessage): void;
  onClose(close: CloseEvent): void;
}

/** One socket at a time. What a replaced one still has to say reaches nobody. */
export class GameSocket {
  /** In milliseconds since the epoch, like all times here. */
  lastInboundAt = 0;
  /** Whether the server has said anything on this socket. */
  hasHeardServer = false;
  private socket: WebSocket | null = null;
  private openedAt = 0;
  /** Null as long as the server owes no answer. */
  private unansweredSince: number | null = null;

  constructor(private readonly listener: SocketListener) {}

  /** That of the browser's socket, or -1 without one. */
  get readyState(): number {
    return this.socket?.readyState ?? -1;
  }

  isOpen(): boolean {
    return this.socket !== null && this.socket.readyState === this.socket.OPEN;
  }

  isConnecting(): boolean {
    return this.socket !== null && this.socket.readyState === this.socket.CONNECTING;
  }

  isAlive(): boolean {
    return this.isOpen() || this.isConnecting();
  }

  /** Closed, or about to be. */
  hasEnded(): boolean {
    return this.socket !== null && !this.isAlive();
  }

  isSilent(): boolean {
    const now = Date.now();
    const isWaiting = this.unansweredSince !== null && now - this.unansweredSince >= answerMs;
    return isWaiting && now - this.lastInboundAt > maxSilenceMs;
  }

  isOpenLongerThan(ms: number): boolean {
    return this.isOpen() && Date.now() - this.openedAt > ms;
  }

  open(url: string): void {
    this.drop();
    const socket = new WebSocket(url);
    this.socket = socket;
    this.hasHeardServer = false;
    socket.onopen = () => {
      console.log("Connected to game server!");
      this.openedAt = Date.now();
      this.noteActivity();
      this.listener.onOpen();
    };
    socket.onmessage = ({ data }) => this.receive(data);
    socket.onerror = (event) => {
      console.error("Socket encountered error: ", event, "Closing socket");
      socket.close();
    };
    socket.onclose = (close) => this.listener.onClose(close);
  }

  send(text: string): void {
    this.unansweredSince ??= Date.now();
    this.socket?.send(text);
  }

  drop(): void {
    const { socket } = this;
    if (!socket) return;
    const isAlive = this.isAlive();
    this.socket = null;
    socket.onopen = socket.onmessage = socket.onerror = socket.onclose = null;
    if (!isAlive) return;
    try {
      socket.close(1000, "client_reconnect");
    } catch (error) {
      console.warn("Error while closing WebSocket:", error);
    }
  }

  private noteActivity(): void {
    this.lastInboundAt = Date.now();
    this.unansweredSince = null;
    this.listener.onActivity();
  }

  /** A message that cannot be handled is lost, the connection goes on. */
  private receive(frame: string): void {
    try {
      this.noteActivity();
      const received = JSON.parse(frame);
      if (!this.hasHeardServer) {
        this.hasHeardServer = true;
        console.log(`game ws first message: ${received.type}`);
      }
      const message = ServerMessageSchema.safeParse(received);
      if (message.success) this.listener.onMessage(message.data);
      else console.error("Error parsing server message", z.prettifyError(message.error));
    } catch (error) {
      console.error("Error in onmessage handler:", error, frame);
    }
  }
}
