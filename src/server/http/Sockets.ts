import type { IncomingMessage, Server } from "node:http";
import type { Duplex } from "node:stream";
import { type WebSocket, WebSocketServer } from "ws";
import { eachInSteps } from "../eachInSteps";
import type { Settings } from "../settings";
import { Client } from "./Client";
import { withoutSlot } from "./openServices";
import { Refusal } from "./Refusal";
import { readInTurn } from "./readInTurn";
import { originOf } from "./sender";
import type { WorkQueue } from "./WorkQueue";

/** Gives what hears the messages. */
type Answer = (
  socket: WebSocket,
  message: IncomingMessage,
  client: Client,
) => (text: string) => void;

interface Service {
  path: RegExp;
  answer: Answer;
  server: WebSocketServer;
}

/** This code tells clients that they can connect again. */
export const restartCode = 1012;

const checkMs = 15_000;
/** An unfinished message stays in the memory. */
const maxMessageBytes = 8192;
const options = {
  noServer: true,
  /** Browsers cut a long message into a few fragments. Each fragment takes memory of its own. */
  maxFragments: 100,
  /** Networks cut messages, too, but not into single bytes, each of which would take as much. */
  maxBufferedChunks: 1000,
  perMessageDeflate: false,
  autoPong: false,
  /** A server that ends does not wait longer for clients that do not answer its goodbye. */
  closeTimeout: 3000,
};

/** Where every service says which sockets it answers. */
export class Sockets {
  private readonly services: Service[] = [];
  private readonly silent = new WeakSet<WebSocket>();
  private isClosed = false;
  private readonly timer = setInterval(() => this.check(), checkMs);

  constructor(
    server: Server,
    private readonly settings: Settings,
    private readonly queue: WorkQueue,
  ) {
    server.on("upgrade", (message, stream, head) => {
      // A client that breaks off before the answer must not end the process.
      stream.on("error", () => {});
      this.welcome(message, stream, head).catch((error: unknown) => {
        const status = error instanceof Refusal ? error.status : 500;
        const answer = `HTTP/1.1 ${status} Refused\r\nConnection: close\r\n\r\n`;
        // The other end may never close its half.
        stream.end(answer, () => stream.destroy());
      });
    });
  }

  on(path: RegExp, answer: Answer, maxPayload = maxMessageBytes): void {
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
    const address = this.queue.addressOf(message);
    // Thousands of sockets can open in one moment, so that all other work comes after this.
    await address.visitors.turn();
    if (message.headers["transfer-encoding"] !== undefined) {
      throw new Refusal(411, "length_required", "The length of the body is missing.");
    }
    const [path] = withoutSlot(message.url ?? "/").split("?");
    const service = this.services.find((one) => one.path.test(path));
    if (!service) throw new Refusal(404, "not_found", "There is nothing here.");
    // Refuses requests without a valid host, against which tokens are checked later.
    originOf(message, this.settings);
    if (this.isClosed) throw new Refusal(503, "restart", "The server restarts.");
    if (!address.makeRoom()) throw new Refusal(429, "rate_limited", "Too many sockets.");

    service.server.handleUpgrade(message, stream, head, (socket) => {
      const client = new Client(address, () => {
        address.sockets.delete(client);
        // Pages that read this reason wait for a while before they connect again.
        socket.close(1013, "reconnect_rate_limited");
      });
      address.sockets.add(client);
      socket.on("close", () => address.sockets.delete(client));
      const receive = service.answer(socket, message, client);
      socket.on("message", (data: Buffer) => receive(String(data)));
      // A client that does not read the answers gets no more of them.
      socket.on("ping", (data) => {
        if (socket.bufferedAmount === 0) socket.pong(data);
      });
      // After an error the socket closes, which is all that its listeners need to know.
      socket.on("error", () => {});
      readInTurn(stream, client);
      stream.on("readable", () => this.silent.delete(socket));
    });
  }

  private check(): void {
    this.queue.forgetAddresses();
    void this.dropSilent();
  }

  /** A network can fail without a word to either end. Proxies close sockets that stay silent. */
  private dropSilent(): Promise<void> {
    return eachInSteps(this.clients(), (socket) => {
      if (this.silent.has(socket)) {
        socket.terminate();
      } else {
        this.silent.add(socket);
        socket.ping();
      }
    });
  }
}
