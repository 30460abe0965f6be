import { IncomingMessage } from "node:http";
import type { Socket } from "node:net";
import type { FastifyInstance } from "fastify";
import type { WorkQueue } from "./WorkQueue";

/**
 * Thousands of short requests can come in one piece of data. Node reads such a piece to the end,
 * even after the socket is closed, and only stops where another protocol begins.
 */
export class StoppableRequest extends IncomingMessage {
  private isLast = false;

  get upgrade(): boolean {
    // Browsers do not send bodies in chunks. Each chunk would cost as much as a message.
    return this.isLast || this.headers["transfer-encoding"] !== undefined;
  }

  set upgrade(isAsked: boolean) {
    this.isLast = isAsked || this.socket.destroyed;
  }
}

/** Requests wait in the queue, too. */
export function answerInTurn(services: FastifyInstance, queue: WorkQueue): void {
  const hasty = new WeakSet<Socket>();

  // Browsers and proxies send the next request after the answer to the last one. They may have read
  // that answer before Node counts it as sent, so that a socket may be ahead by one request.
  services.addHook("onRequest", (request, reply, next) => {
    const { socket } = request.raw;
    const isEarly = !reply.raw.socket;
    if (isEarly && hasty.has(socket)) {
      socket.destroy();
      return;
    }
    if (isEarly) {
      hasty.add(socket);
      reply.raw.once("socket", () => hasty.delete(socket));
    }
    next();
  });

  services.addHook("preValidation", async ({ raw }, reply) => {
    const address = queue.addressOf(raw);
    // Some services read a long body by themselves, which can take as long as the client wants.
    if (raw.complete) {
      await address.begin(raw);
      reply.raw.once("close", () => address.end(raw));
    }
    await address.visitors.turn();
    queue.endRound();
    // The client does not wait for the answer any more.
    if (raw.socket.destroyed) {
      address.end(raw);
      reply.hijack();
    }
  });

  services.addHook("onSend", async ({ raw }) => queue.addressOf(raw).end(raw));
}
