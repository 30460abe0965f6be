import { z } from "zod";
import {
  type ServerMessage,
  ServerMessageSchema,
} from "../../../protocol/connection/serverMessages";

/** The server always sends something within this time, unless the connection is lost. */
const maxSilenceMs = 20_000;
/** A hidden page sends only one ping a minute, and has to give the server time to respond. */
const minResponseMs = 4000;

export interface SocketListener {
  /** Called when the socket has opened, and for everything that it receives. */
  onActivity(): void;
  onOpen(): void;
  onMessage(message: ServerMessage): void;
  onClose(close: CloseEvent): void;
}

/** Holds one socket at a time. Messages of a replaced socket are ignored. */
export class GameSocket {
  /** In milliseconds since the epoch, like all times here. */
  lastInboundAt = 0;
  /** Whether the current socket has received a message. */
  hasReceivedMessage = false;
  private socket: WebSocket | null = null;
  private openedAt = 0;
  /** When the first message without a response was sent. Null if there is none. */
  private unansweredSince: number | null = null;

  constructor(private readonly listener: SocketListener) {}

  /** The state of the browser's socket, or -1 if there is no socket. */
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

  /** Whether the socket is closed or closing. */
  hasEnded(): boolean {
    return this.socket !== null && !this.isAlive();
  }

  isSilent(): boolean {
    const now = Date.now();
    const isWaiting = this.unansweredSince !== null && now - this.unansweredSince >= minResponseMs;
    return isWaiting && now - this.lastInboundAt > maxSilenceMs;
  }

  isOpenLongerThan(ms: number): boolean {
    return this.isOpen() && Date.now() - this.openedAt > ms;
  }

  open(url: string): void {
    this.drop();
    const socket = new WebSocket(url);
    this.socket = socket;
    this.hasReceivedMessage = false;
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

  /** A message that causes an error is dropped, and the socket stays open. */
  private receive(frame: string): void {
    try {
      this.noteActivity();
      const received = JSON.parse(frame);
      if (!this.hasReceivedMessage) {
        this.hasReceivedMessage = true;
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
