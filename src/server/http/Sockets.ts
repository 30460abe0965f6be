import type { IncomingMessage, Server } from "node:http";
import type { Duplex } from "node:stream";
import { type WebSocket, WebSocketServer } from "ws";
import { eachInSteps } from "../eachInSteps";
import type { Settings } from "../settings";
import { withoutSlot } from "./openServices";
import { Refusal } from "./Refusal";
import { lineOf, originOf } from "./sender";

type Answer = (socket: WebSocket, message: IncomingMessage) => void;

/** Clients know by it that they can come back. */
export const restartCode = 1012;

const checkMs = 15_000;
/** The report of a won match names every player's figures. */
const mostMessageBytes = 256 * 1024;
/** Whole towns of phones share one line. */
const mostOnLine = 1000;
const options = {
  noServer: true,
  maxPayload: mostMessageBytes,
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
  private readonly onLine = new Map<string, number>();
  private readonly timer = setInterval(() => void this.dropSilent(), checkMs);

  constructor(
    server: Server,
    private readonly settings: Settings,
  ) {
    server.on("upgrade", (message, stream, head) => {
      // Whoever breaks off while being answered must not end the process.
      stream.on("error", () => {});
      try {
        this.welcome(message, stream, head);
      } catch (error) {
        const status = error instanceof Refusal ? error.status : 500;
        const answer = `HTTP/1.1 ${status} Refused\r\nConnection: close\r\n\r\n`;
        // The other end may never close its half.
        stream.end(answer, () => stream.destroy());
      }
    });
  }

  on(path: RegExp, answer: Answer): void {
    this.answers.push([path, answer]);
  }

  close(): void {
    clearInterval(this.timer);
    for (const socket of this.sockets.clients) socket.close(restartCode, "restart");
  }

  private welcome(message: IncomingMessage, stream: Duplex, head: Buffer): void {
    const [path] = withoutSlot(message.url ?? "/").split("?");
    const [, answer] = this.answers.find(([pattern]) => pattern.test(path)) ?? [];
    if (!answer) throw new Refusal(404, "not_found", "There is nothing here.");
    // Tokens are checked against it later.
    originOf(message, this.settings);
    const line = lineOf(message, this.settings);
    const others = this.onLine.get(line) ?? 0;
    if (others >= mostOnLine) throw new Refusal(429, "rate_limited", "Too many sockets.");

    this.sockets.handleUpgrade(message, stream, head, (socket) => {
      this.onLine.set(line, (this.onLine.get(line) ?? 0) + 1);
      socket.on("close", () => this.forget(line));
      const isHeard = () => void this.silent.delete(socket);
      socket.on("message", isHeard).on("pong", isHeard);
      // Who asks without reading the answers gets no more of them.
      socket.on("ping", (data) => socket.bufferedAmount === 0 && socket.pong(data));
      // The close that follows says enough.
      socket.on("error", () => {});
      answer(socket, message);
    });
  }

  private forget(line: string): void {
    const others = (this.onLine.get(line) ?? 0) - 1;
    if (others > 0) this.onLine.set(line, others);
    else this.onLine.delete(line);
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
