import compress from "@fastify/compress";
import rateLimit from "@fastify/rate-limit";
import fastify, { type FastifyReply, type FastifyRequest } from "fastify";
import { validatorCompiler, type ZodTypeProvider } from "fastify-type-provider-zod";
import type { Log } from "../Log";
import type { Settings } from "../settings";
import { answerInTurn, StoppableRequest } from "./answerInTurn";
import { Refusal, refusalOf } from "./Refusal";
import { readJson } from "./readJson";
import { ipAddressOf } from "./sender";
import type { WorkQueue } from "./WorkQueue";

const compressibleTypes =
  /^(text\/|image\/svg|application\/(json|manifest\+json|octet-stream|wasm))/;

const unreadMs = 300_000;

/** Where every service says what it answers. */
export type Services = Awaited<ReturnType<typeof openServices>>;

export async function openServices(settings: Settings, log: Log, queue: WorkQueue) {
  const services = fastify({
    // Node closes sockets with unfinished requests at these intervals, all in one go.
    http: { IncomingMessage: StoppableRequest, connectionsCheckingInterval: 100 },
    bodyLimit: 64 * 1024,
    requestTimeout: 30_000,
    // Open pages keep their connections. These must not keep the server from its end.
    forceCloseConnections: true,
    routerOptions: { maxParamLength: 200 },
    rewriteUrl: ({ url = "/" }) => withoutSlot(url),
    frameworkErrors: (error, _request, reply: FastifyReply) =>
      void sendRefusal(reply, refusalOf(error)),
  }).withTypeProvider<ZodTypeProvider>();

  services.setValidatorCompiler(validatorCompiler);
  // Browsers may call a body plain text to spare themselves a question beforehand.
  services.removeAllContentTypeParsers();
  services.addContentTypeParser<string>(
    "*",
    { parseAs: "string" },
    async (_request: FastifyRequest, text: string) => text,
  );
  answerInTurn(services, queue);
  // The reading of a long body is work, too, and waits for its turn.
  services.addHook("preValidation", async (request) => {
    if (typeof request.body === "string") request.body = readJson(request.body);
  });
  services.addHook("onRequest", async (_request, reply) => {
    // What a service answers is meant for one player and one moment. Files say otherwise.
    reply.headers({ "x-content-type-options": "nosniff", "cache-control": "no-store" });
  });
  services.addHook("onSend", async (_request, reply) => {
    // An unread answer stays in the memory. Even a slow client has taken some data by then.
    reply.raw.setTimeout(unreadMs);
  });
  services.setNotFoundHandler((request, reply) => {
    // A player who has followed a damaged link finds the game all the same.
    if (request.headers.accept?.includes("text/html")) return reply.redirect("/");
    return sendRefusal(reply, new Refusal(404, "not_found", "There is nothing here."));
  });
  services.setErrorHandler((error, request, reply) => {
    const refusal = refusalOf(error);
    if (refusal !== error && refusal.status >= 500) {
      log.error(
        "request failed",
        { method: request.method, route: request.routeOptions.url },
        error,
      );
    }
    return sendRefusal(reply, refusal);
  });

  await services.register(compress, {
    encodings: ["gzip"],
    customTypes: compressibleTypes,
    zlibOptions: { level: 4 },
  });
  // Whole towns of phones share an IP address, so limits are far above what one player needs.
  await services.register(rateLimit, {
    global: false,
    timeWindow: 60_000,
    keyGenerator: (request) => ipAddressOf(request.raw, settings),
    errorResponseBuilder: () =>
      new Refusal(429, "rate_limited", "Too many requests. Try again in a minute."),
  });
  return services;
}

/** An address may name the copy of the site that is to answer. Here there is only one. */
export function withoutSlot(url: string): string {
  return url.replace(/^\/__slot\/(blue|green)(?=[/?]|$)/, "").replace(/^(?!\/)/, "/");
}

function sendRefusal(reply: FastifyReply, { status, code, message }: Refusal): FastifyReply {
  return reply.code(status).send({ error: { code, message } });
}
