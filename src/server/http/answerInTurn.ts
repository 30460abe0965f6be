import { IncomingMessage, type RequestListener } from "node:http";
import type { Socket } from "node:net";
import type { FastifyInstance } from "fastify";
import type { WorkQueue } from "./WorkQueue";

/** Browsers send about 20 headers. Node ignores those beyond this number. */
export const maxHeaders = 100;

/**
 * A client can send thousands of short requests in one piece of data. Node parses all of them, even
 * after the socket is closed, and only stops at a request that upgrades to another protocol.
 */
export class StoppableRequest extends IncomingMessage {
  private isLast = false;

  get upgrade(): boolean {
    // Browsers do not send chunked bodies. Each chunk would cost as much time as a message.
    return this.isLast || this.hasTooManyHeaders || this.headers["transfer-encoding"] !== undefined;
  }

  set upgrade(isAsked: boolean) {
    this.isLast = isAsked || this.socket.destroyed;
  }

  get hasTooManyHeaders(): boolean {
    return this.rawHeaders.length > 2 * maxHeaders;
  }
}

/** Lets each request wait for its turn before it is answered. */
export function answerInTurn(queue: WorkQueue, answer: RequestListener): RequestListener {
  /** Sockets with a request that came before the last answer was sent. */
  const early = new WeakSet<Socket>();

  return (request, response) => {
    const { socket } = request;
    // Browsers and proxies wait for an answer before they send the next request. They can have the
    // answer before Node counts it as sent, so each socket may be ahead by one request.
    if (!response.socket) {
      if (early.has(socket)) {
        socket.destroy();
        return;
      }
      early.add(socket);
      response.once("socket", () => early.delete(socket));
    }
    queue.clientOf(request).doSoon(() => {
      if (!socket.destroyed) answer(request, response);
    });
  };
}

/** Lets each request wait again before its service starts, which mostly needs the database. */
export function serveInTurn(services: FastifyInstance, queue: WorkQueue): void {
  services.addHook("preValidation", async ({ raw }, reply) => {
    const client = queue.clientOf(raw);
    const { address } = client;
    await address.begin(raw);
    await client.turn();
    // The client has gone and needs no answer.
    if (raw.socket.destroyed) {
      address.end(raw);
      reply.hijack();
    }
  });

  // This hook also runs after the client has gone. Until then, the request's queries go on.
  services.addHook("onSend", async ({ raw }) => queue.clientOf(raw).address.end(raw));
}
