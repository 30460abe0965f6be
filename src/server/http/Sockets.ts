import type { IncomingMessage, Server } from "node:http";
import { type WebSocket, WebSocketServer } from "ws";
import { withoutSlot } from "./openServices";

type Answer = (socket: WebSocket, message: IncomingMessage, params: readonly string[]) => void;

/** Clients know by it that they can come back. */
export const restartCode = 1012;

const checkMs = 15_000;
/** The report of a won match names every player's figures. */
const mostMessageBytes = 1024 * 1024;

/** Where every service says which sockets it answers. */
export class Sockets {
  private readonly answers: [path: RegExp, answer: Answer][] = [];
  private readonly sockets = new WebSocketServer({
    noServer: true,
    maxPayload: mostMessageBytes,
    perMessageDeflate: false,
  });
  private readonly silent = new WeakSet<WebSocket>();
  private readonly timer = setInterval(() => this.dropSilent(), checkMs);

  constructor(server: Server) {
    server.on("upgrade", (message, stream, head) => {
      const [path] = withoutSlot(message.url ?? "/").split("?");
      for (const [pattern, answer] of this.answers) {
        const params = pattern.exec(path)?.slice(1);
        if (!params) continue;
        this.sockets.handleUpgrade(message, stream, head, (socket) => {
          const isHeard = () => void this.silent.delete(socket);
          socket.on("message", isHeard).on("pong", isHeard);
          // The close that follows says enough.
          socket.on("error", () => {});
          answer(socket, message, params);
        });
        return;
      }
      stream.end("HTTP/1.1 404 Not Found\r\nConnection: close\r\n\r\n");
    });
  }

  on(path: RegExp, answer: Answer): void {
    this.answers.push([path, answer]);
  }

  close(): void {
    clearInterval(this.timer);
    for (const socket of this.sockets.clients) socket.close(restartCode, "restart");
  }

  /** A line can be dead without either end being told. */
  private dropSilent(): void {
    for (const socket of this.sockets.clients) {
      if (this.silent.has(socket)) {
        socket.terminate();
        continue;
      }
      this.silent.add(socket);
      socket.ping();
    }
  }
}
