import { createServer } from "node:http";
import type { Socket } from "node:net";
import compress from "@fastify/compress";
import fastify, { type ConnectionError, type FastifyReply, type FastifyRequest } from "fastify";
import { validatorCompiler, type ZodTypeProvider } from "fastify-type-provider-zod";
import type { Log } from "../Log";
import { answerInTurn, maxHeaders, StoppableRequest, serveInTurn } from "./answerInTurn";
import { HttpError, toHttpError } from "./HttpError";
import { readJson } from "./readJson";
import type { WorkQueue } from "./WorkQueue";

const compressibleTypes =
  /^(text\/|image\/svg|application\/(json|manifest\+json|octet-stream|wasm))/;

const unreadMs = 60_000;

const serverOptions = {
  IncomingMessage: StoppableRequest,
  /** Otherwise Node itself would refuse all requests without a host at once, past the queue. */
  requireHostHeader: false,
  requestTimeout: 30_000,
  /** Node closes all sockets with overdue requests at the same time, so it has to look often. */
  connectionsCheckingInterval: 100,
  keepAliveTimeout: 72_000,
  /** Parsing thousands of headers takes time. Browsers send about 1 kB. */
  maxHeaderSize: 8192,
};

/** The HTTP server, to which each service adds its routes. */
export type Services = Awaited<ReturnType<typeof openServices>>;

export async function openServices(log: Log, queue: WorkQueue) {
  const services = fastify({
    serverFactory: (answer) => {
      const listener = answerInTurn(queue, answer);
      const server = createServer(serverOptions, listener);
      // Otherwise Node itself would answer all such requests at once, past the queue.
      server.on("checkExpectation", listener);
      server.on("connection", () => queue.accepted++);
      return Object.assign(server, { maxHeadersCount: maxHeaders });
    },
    // Strangers can send thousands of bodies at once, and the server keeps them in memory.
    bodyLimit: 16 * 1024,
    // Pages keep their connections open, which would otherwise delay the server's stop.
    forceCloseConnections: true,
    routerOptions: { maxParamLength: 200 },
    rewriteUrl: ({ url = "/" }) => withoutSlot(url),
    clientErrorHandler: refuseBrokenRequest,
    frameworkErrors: (error, _request, reply: FastifyReply) =>
      void sendError(reply, toHttpError(error)),
  }).withTypeProvider<ZodTypeProvider>();

  services.setValidatorCompiler(validatorCompiler);
  // Pages send JSON as plain text, since browsers then need no extra request beforehand.
  services.removeAllContentTypeParsers();
  services.addContentTypeParser<string>(
    "*",
    { parseAs: "string" },
    async (_request: FastifyRequest, text: string) => text,
  );
  serveInTurn(services, queue);
  // Parsing a long body takes time, so it happens after the request has had its turn.
  services.addHook("preValidation", async (request) => {
    if (typeof request.body === "string") request.body = readJson(request.body);
  });
  services.addHook("onRequest", async ({ headers }, reply) => {
    const accepted = headers["accept-encoding"];
    // With the old name of gzip, files would be packed for each request in place of their copies.
    if (accepted) headers["accept-encoding"] = accepted.replace(/\bx-gzip\b/i, "gzip");
    // Most answers are for one player only and soon out of date. Routes for files change this.
    reply.headers({ "x-content-type-options": "nosniff", "cache-control": "no-store" });
  });
  services.addHook("onSend", async (_request, reply) => {
    // The server keeps unread answers in memory. Even a slow client reads some data in this time.
    reply.raw.setTimeout(unreadMs);
  });
  services.setNotFoundHandler((request, reply) => {
    if (request.headers["sec-websocket-key"]) {
      log.errorOnce("the proxy does not pass on WebSockets", {
        check: "Upgrade and Connection in its configuration",
      });
    }
    // A damaged link still leads players to the home screen.
    if (request.headers.accept?.includes("text/html")) return reply.redirect("/");
    return sendError(reply, new HttpError(404, "not_found", "There is nothing here."));
  });
  services.setErrorHandler((error, request, reply) => {
    const httpError = toHttpError(error);
    if (httpError !== error && httpError.status >= 500) {
      log.error(
        "request failed",
        { method: request.method, route: request.routeOptions.url },
        error,
      );
    }
    return sendError(reply, httpError);
  });

  await services.register(compress, {
    encodings: ["gzip"],
    customTypes: compressibleTypes,
    zlibOptions: { level: 4 },
  });
  return services;
}

/** Removes the name of a copy of the site, such as `/__slot/blue`. This server is the only copy. */
export function withoutSlot(url: string): string {
  return url.replace(/^\/__slot\/(blue|green)(?=[/?]|$)/, "").replace(/^(?!\/)/, "/");
}

/** Overdue requests get no answer, because Node ends thousands of them at the same time. */
function refuseBrokenRequest({ code }: ConnectionError, socket: Socket): void {
  if (socket.writable && code !== "ERR_HTTP_REQUEST_TIMEOUT") {
    const status = code === "HPE_HEADER_OVERFLOW" ? 431 : 400;
    socket.write(`HTTP/1.1 ${status} Refused\r\nConnection: close\r\n\r\n`);
  }
  socket.destroy();
}

function sendError(reply: FastifyReply, { status, code, message }: HttpError): FastifyReply {
  return reply.code(status).send({ error: { code, message } });
}
