import type { IncomingMessage, Server } from "node:http";
import type { Duplex } from "node:stream";
import { type WebSocket, WebSocketServer } from "ws";
import { eachInSteps } from "../eachInSteps";
import type { Settings } from "../settings";
import { Caller, Line } from "./Line";
import { withoutSlot } from "./openServices";
import { Refusal } from "./Refusal";
import { lineOf, originOf } from "./sender";

type Answer = (socket: WebSocket, message: IncomingMessage, caller: Caller) => void;

/** Clients know by it that they can come back. */
export const restartCode = 1012;

const checkMs = 15_000;
/** The report of a won match names every player's figures. */
const mostMessageBytes = 256 * 1024;
const options = {
  noServer: true,
  maxPayload: mostMessageBytes,
  /** Browsers cut a long message into a few. Each costs as much as a message. */
  maxFragments: 100,
  perMessageDeflate: false,
  autoPong: false,
  /** A server that is to end does not wait longer for those who do not answer its goodbye. */
  closeTimeout: 3000,
};

/** Where every service says which sockets it answers. */
export class Sockets {
  private readonly answers: [path: RegExp, answer: Answer][] = [];
  private readonly sockets = new WebSocketServer(options);
  private readonly silent = new WeakSet<WebSocket>();
  private readonly lines = new Map<string, Line>();
  private isClosed = false;
  private readonly timer = setInterval(() => this.check(), checkMs);

  constructor(
    server: Server,
    private readonly settings: Settings,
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

  on(path: RegExp, answer: Answer): void {
    this.answers.push([path, answer]);
  }

  close(): void {
    this.isClosed = true;
    clearInterval(this.timer);
    for (const socket of this.sockets.clients) socket.close(restartCode, "restart");
  }

  private async welcome(message: IncomingMessage, stream: Duplex, head: Buffer): Promise<void> {
    const [path] = withoutSlot(message.url ?? "/").split("?");
    const [, answer] = this.answers.find(([pattern]) => pattern.test(path)) ?? [];
    if (!answer) throw new Refusal(404, "not_found", "There is nothing here.");
    // Tokens are checked against it later.
    originOf(message, this.settings);
    const line = this.lineAt(lineOf(message, this.settings));
    if (!(await line.makeRoom())) throw new Refusal(429, "rate_limited", "Too many sockets.");
    if (this.isClosed) throw new Refusal(503, "restart", "The server restarts.");

    this.sockets.handleUpgrade(message, stream, head, (socket) => {
      const caller = new Caller(socket, line);
      socket.on("close", () => line.callers.delete(caller));
      const hear = (data: Buffer) => caller.speak(data.length) && this.silent.delete(socket);
      socket.on("message", hear).on("pong", hear);
      // Who asks without reading the answers gets no more of them.
      socket.on("ping", (data) => {
        if (caller.speak(data.length) && socket.bufferedAmount === 0) socket.pong(data);
      });
      // The close that follows says enough.
      socket.on("error", () => {});
      answer(socket, message, caller);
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
    return eachInSteps(this.sockets.clients, (socket) => {
      if (this.silent.has(socket)) {
        socket.terminate();
      } else {
        this.silent.add(socket);
        socket.ping();
      }
    });
  }
}
