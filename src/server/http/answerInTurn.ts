import { IncomingMessage } from "node:http";
import type { Socket } from "node:net";
import { setImmediate } from "node:timers/promises";
import type { FastifyInstance } from "fastify";
import type { Settings } from "../settings";
import { lineOf } from "./sender";

/**
 * Thousands of short requests can come in one piece, and Node reads it to the end, even if their
 * sender has been sent away by then. It only stops where another protocol begins.
 */
export class StoppableRequest extends IncomingMessage {
  private isLast = false;

  get upgrade(): boolean {
    return this.isLast;
  }

  set upgrade(isAsked: boolean) {
    this.isLast = isAsked || this.socket.destroyed;
  }
}

/** Requests are answered one by one, and the turns of the matches pass in between. */
export function answerInTurn(services: FastifyInstance, settings: Settings): void {
  let last = Promise.resolve();
  /** The last request of each line. Only its first stands in the row of all. */
  const lines = new Map<string, Promise<void>>();
  const hasty = new WeakSet<Socket>();

  // A single line could bring thousands of requests at once. Browsers and proxies wait for the
  // answer, but may have read it before it counts as sent here.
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

  // By now the body is there.
  services.addHook("preValidation", async ({ raw }, reply) => {
    const line = lineOf(raw, settings);
    const turn = Promise.resolve(lines.get(line)).then(() => {
      last = last.then(() => setImmediate());
      return last;
    });
    lines.set(line, turn);
    await turn;
    if (lines.get(line) === turn) lines.delete(line);
    // Nobody waits for the answer any more.
    if (raw.socket.destroyed) reply.hijack();
  });
}
