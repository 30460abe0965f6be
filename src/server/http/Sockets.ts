import type { IncomingMessage, Server } from "node:http";
import type { Duplex } from "node:stream";
import { type WebSocket, WebSocketServer } from "ws";
import { eachInSteps } from "../eachInSteps";
import type { Log } from "../Log";
import type { Settings } from "../settings";
import { networkOf } from "../sharing/limitsOf";
import { SharedMemory } from "../sharing/SharedMemory";
import type { StoppableRequest } from "./answerInTurn";
import type { Client } from "./Client";
import { HttpError } from "./HttpError";
import { withoutSlot } from "./openServices";
import { readInTurn } from "./readInTurn";
import { ipAddressOf, originOf } from "./sender";
import type { WorkQueue } from "./WorkQueue";

/** Called for each new socket. Returns the function that receives its messages. */
type Accept = (
  socket: WebSocket,
  message: IncomingMessage,
  client: Client,
) => (text: string) => void;

interface Service {
  path: RegExp;
  accept: Accept;
  maxPayload: number;
  server: WebSocketServer;
}

/** Sockets are closed with this code when the server restarts. Clients then connect again. */
export const restartCode = 1012;

const checkMs = 15_000;
/** The server keeps unfinished messages in memory. */
const maxMessageBytes = 8192;
/** Networks cut messages into chunks, but hardly into shorter ones. Each chunk takes extra memory. */
const minChunkBytes = 128;
/** How much all longer messages, such as the reports of a won match, can take together. */
const maxUnfinishedBytes = 64 * 1024 * 1024;
const options = {
  noServer: true,
  /** Browsers cut a long message into a few fragments. Each fragment takes extra memory. */
  maxFragments: 100,
  perMessageDeflate: false,
  autoPong: false,
  /** How long a stopping server waits for clients to close their sockets. */
  closeTimeout: 3000,
};

/** Accepts WebSockets and gives each to the service that has registered its path. */
export class Sockets {
  private readonly services: Service[] = [];
  private readonly silent = new WeakSet<WebSocket>();
  private readonly unfinished = new SharedMemory(maxUnfinishedBytes, maxMessageBytes);
  private isClosed = false;
  private readonly timer = setInterval(() => this.check(), checkMs);

  constructor(
    server: Server,
    private readonly settings: Settings,
    private readonly queue: WorkQueue,
    private readonly log: Log,
  ) {
    server.on("upgrade", (message: StoppableRequest, stream, head) => {
      // Without a listener, a client that disconnects now would end the process.
      stream.on("error", () => {});
      this.welcome(message, stream, head).catch((error: unknown) => {
        const status = error instanceof HttpError ? error.status : 500;
        const answer = `HTTP/1.1 ${status} Refused\r\nConnection: close\r\n\r\n`;
        // The client may never close its half of the connection.
        stream.end(answer, () => stream.destroy());
      });
    });
  }

  on(path: RegExp, accept: Accept, maxPayload = maxMessageBytes): void {
    const maxBufferedChunks = maxPayload / minChunkBytes;
    const server = new WebSocketServer({ ...options, maxPayload, maxBufferedChunks });
    this.services.push({ path, accept, maxPayload, server });
  }

  close(): void {
    this.isClosed = true;
    clearInterval(this.timer);
    for (const socket of this.clients()) socket.close(restartCode, "restart");
  }

  private clients(): WebSocket[] {
    return this.services.flatMap(({ server }) => [...server.clients]);
  }

  private async welcome(message: StoppableRequest, stream: Duplex, head: Buffer): Promise<void> {
    const client = this.queue.clientOf(message);
    const { address } = client;
    // Thousands of sockets can open at the same time, so everything else waits for this turn.
    await client.turn();
    if (message.hasTooManyHeaders) {
      throw new HttpError(431, "too_many_headers", "There are too many headers.");
    }
    if (message.headers["transfer-encoding"] !== undefined) {
      throw new HttpError(411, "length_required", "The length of the body is missing.");
    }
    const [path] = withoutSlot(message.url ?? "/").split("?");
    const service = this.services.find((one) => one.path.test(path));
    if (!service) throw new HttpError(404, "not_found", "There is nothing here.");
    // Throws when the request has no valid host. Tokens are checked against the host later.
    originOf(message, this.settings);
    if (this.settings.isBehindProxy && !message.headers["x-forwarded-for"]) {
      // All players would count as one person.
      this.log.errorOnce("the proxy does not send the players' IP addresses", {
        check: "X-Forwarded-For in its configuration",
      });
    }
    if (this.isClosed) throw new HttpError(503, "restart", "The server restarts.");
    address.makeRoom();
    service.server.handleUpgrade(message, stream, head, (socket) => {
      address.sockets.set(client, () => {
        address.sockets.delete(client);
        // After this reason, pages wait before they connect again.
        socket.close(1013, "reconnect_rate_limited");
      });
      socket.on("close", () => address.sockets.delete(client));
      const receive = service.accept(socket, message, client);
      const network = networkOf(ipAddressOf(message, this.settings));
      const unfinished = { network, bytes: 0, drop: () => socket.terminate() };
      const finish = () => {
        this.unfinished.free(unfinished);
        unfinished.bytes = 0;
      };
      socket.on("message", (data: Buffer) => {
        finish();
        receive(String(data));
      });
      socket.on("close", finish);
      // A client that does not read the pongs gets no further ones, which would fill the memory.
      socket.on("ping", (data) => {
        if (socket.bufferedAmount === 0) socket.pong(data);
      });
      // A socket with an error also closes, and the services listen for that.
      socket.on("error", () => {});
      readInTurn(stream, client, (bytes) => {
        // Home screens have no long messages. They send only pongs, which would add up for hours.
        if (service.maxPayload > maxMessageBytes) this.unfinished.grow(unfinished, bytes);
      });
      stream.on("readable", () => this.silent.delete(socket));
    });
  }

  private check(): void {
    this.queue.forgetIdleAddresses();
    void this.dropSilent();
  }

  /** A broken network closes no socket. The pings also keep proxies from closing idle sockets. */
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
