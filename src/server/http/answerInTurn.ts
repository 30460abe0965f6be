import { IncomingMessage } from "node:http";
import type { Socket } from "node:net";
import type { FastifyInstance } from "fastify";
import type { WorkQueue } from "./WorkQueue";

/**
 * A client can send thousands of short requests in one piece of data. Node parses all of them, even
 * after the socket is closed, and only stops at a request that upgrades to another protocol.
 */
export class StoppableRequest extends IncomingMessage {
  private isLast = false;

  get upgrade(): boolean {
    // Browsers do not send chunked bodies. Each chunk would cost as much time as a message.
    return this.isLast || this.headers["transfer-encoding"] !== undefined;
  }

  set upgrade(isAsked: boolean) {
    this.isLast = isAsked || this.socket.destroyed;
  }
}

/** Lets all HTTP requests wait in the queue. */
export function answerInTurn(services: FastifyInstance, queue: WorkQueue): void {
  /** Sockets with a request that came before the last answer was sent. */
  const early = new WeakSet<Socket>();

  // Browsers and proxies wait for an answer before they send the next request. They can have the
  // answer before Node counts it as sent, so each socket may be ahead by one request.
  services.addHook("onRequest", (request, reply, next) => {
    const { socket } = request.raw;
    const isEarly = !reply.raw.socket;
    if (isEarly && early.has(socket)) {
      socket.destroy();
      return;
    }
    if (isEarly) {
      early.add(socket);
      reply.raw.once("socket", () => early.delete(socket));
    }
    next();
  });

  services.addHook("preValidation", async ({ raw }, reply) => {
    const address = queue.addressOf(raw);
    // A service that reads the body by itself must not block others while a slow client sends.
    if (raw.complete) {
      await address.begin(raw);
      reply.raw.once("close", () => address.end(raw));
    }
    await address.visitors.turn();
    queue.endRound();
    // The client has gone and needs no answer.
    if (raw.socket.destroyed) {
      address.end(raw);
      reply.hijack();
    }
  });

  services.addHook("onSend", async ({ raw }) => queue.addressOf(raw).end(raw));
}
