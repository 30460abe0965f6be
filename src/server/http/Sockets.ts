import type { IncomingMessage, Server } from "node:http";
import type { Duplex } from "node:stream";
import { type WebSocket, WebSocketServer } from "ws";
import { eachInSteps } from "../eachInSteps";
import type { Settings } from "../settings";
import { Caller, Line } from "./Line";
import { withoutSlot } from "./openServices";
import { Refusal } from "./Refusal";
import { lineOf, originOf } from "./sender";

/** Gives what hears the messages. */
type Answer = (
  socket: WebSocket,
  message: IncomingMessage,
  caller: Caller,
) => (text: string) => void;

interface Service {
  path: RegExp;
  answer: Answer;
  server: WebSocketServer;
}

/** Clients know by it that they can come back. */
export const restartCode = 1012;

const checkMs = 15_000;
/** Whoever says half a message leaves it in the memory. */
const mostMessageBytes = 8192;
const options = {
  noServer: true,
  /** Browsers cut a long message into a few. Each costs as much as a message. */
  maxFragments: 100,
  /** Lines cut it, too, but not into single bytes, of which each takes the room of hundreds. */
  maxBufferedChunks: 1000,
  perMessageDeflate: false,
  autoPong: false,
  /** A server that is to end does not wait longer for those who do not answer its goodbye. */
  closeTimeout: 3000,
};

/** Where every service says which sockets it answers. */
export class Sockets {
  private readonly services: Service[] = [];
  private readonly silent = new WeakSet<WebSocket>();
  private readonly lines = new Map<string, Line>();
  private isClosed = false;
  private readonly timer = setInterval(() => this.check(), checkMs);

  constructor(
    server: Server,
    private readonly settings: Settings,
    private readonly areTurnsLate: () => boolean,
  ) {
    server.on("upgrade", (message, stream, head) => {
      // Whoever breaks off while being answered must not end the process.
      stream.on("error", () => {});
      this.welcome(message, stream, head).catch((error: unknown) => {
        const status = error instanceof Refusal ? error.status : 500;
        const answer = `HTTP/1.1 ${status} Refused\r\nConnection: close\r\n\r\n`;
        // The other end may never close its half.
        stream.end(answer, () => stream.destroy());
      });
    });
  }

  on(path: RegExp, answer: Answer, maxPayload = mostMessageBytes): void {
    this.services.push({ path, answer, server: new WebSocketServer({ ...options, maxPayload }) });
  }

  close(): void {
    this.isClosed = true;
    clearInterval(this.timer);
    for (const socket of this.clients()) socket.close(restartCode, "restart");
  }

  private clients(): WebSocket[] {
    return this.services.flatMap(({ server }) => [...server.clients]);
  }

  private async welcome(message: IncomingMessage, stream: Duplex, head: Buffer): Promise<void> {
    const [path] = withoutSlot(message.url ?? "/").split("?");
    const service = this.services.find((one) => one.path.test(path));
    if (!service) throw new Refusal(404, "not_found", "There is nothing here.");
    // Tokens are checked against it later.
    originOf(message, this.settings);
    const line = this.lineAt(lineOf(message, this.settings));
    if (!(await line.makeRoom())) throw new Refusal(429, "rate_limited", "Too many sockets.");
    if (this.isClosed) throw new Refusal(503, "restart", "The server restarts.");

    service.server.handleUpgrade(message, stream, head, (socket) => {
      const caller = new Caller(socket, line, this.areTurnsLate);
      socket.on("close", () => line.callers.delete(caller));
      const hear = service.answer(socket, message, caller);
      socket.on("message", (data: Buffer) => {
        this.silent.delete(socket);
        caller.hear(data.length, () => hear(String(data)));
      });
      socket.on("pong", (data) => caller.speak(data.length) && this.silent.delete(socket));
      // Who asks without reading the answers gets no more of them.
      socket.on("ping", (data) => {
        if (caller.speak(data.length) && socket.bufferedAmount === 0) socket.pong(data);
      });
      // The close that follows says enough.
      socket.on("error", () => {});
    });
  }

  private lineAt(name: string): Line {
    const line = this.lines.get(name) ?? new Line();
    this.lines.set(name, line);
    return line;
  }

  private check(): void {
    // Not at once: whoever opens one socket after the other is still on the same line.
    for (const [name, line] of this.lines) if (line.isFree) this.lines.delete(name);
    void this.dropSilent();
  }

  /** A line can be dead without either end being told. Proxies close one on which nothing comes. */
  private dropSilent(): Promise<void> {
    return eachInSteps(this.clients(), (socket) => {
      // Whoever waits to be read is not to blame.
      if (socket.isPaused) return;
      if (this.silent.has(socket)) {
        socket.terminate();
      } else {
        this.silent.add(socket);
        socket.ping();
      }
    });
  }
}
