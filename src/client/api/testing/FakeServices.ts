import { generateKeyPairSync, type KeyObject } from "node:crypto";
import { exportJWK, SignJWT } from "jose";
import { vi } from "vitest";

type Reply = Response | Error | "silence" | object;
type Handler = Reply | ((request: Request) => Reply | Promise<Reply>);

const { publicKey, privateKey } = generateKeyPairSync("ed25519");

/** Replaces `fetch` in tests. Can also simulate late, invalid, incomplete and missing responses. */
export class FakeServices {
  readonly requests: Request[] = [];
  private readonly handlers = new Map<string, Handler[]>();

  constructor() {
    vi.stubGlobal("fetch", (url: string, init?: RequestInit) => this.fetch(url, init));
    this.on("/.well-known/jwks.json", async () => ({
      keys: [{ ...(await exportJWK(publicKey)), alg: "EdDSA" }],
    }));
  }

  /** Sets the responses to the next requests. The last one is repeated. Objects become JSON. */
  on(path: string, ...answers: Handler[]): this {
    this.handlers.set(path, answers);
    return this;
  }

  requestsTo(path: string): Request[] {
    return this.requests.filter(({ url }) => new URL(url).pathname === path);
  }

  private async fetch(url: string, init: RequestInit = {}): Promise<Response> {
    // The client's signal is not part of this request: it ends the race below.
    const request = new Request(new URL(url, "https://game.test"), { ...init, signal: null });
    this.requests.push(request);
    init.signal?.throwIfAborted();
    return Promise.race([this.answer(request.clone()), rejectionOf(init.signal)]);
  }

  private async answer(request: Request): Promise<Response> {
    const answers = this.handlers.get(new URL(request.url).pathname) ?? [
      errorResponse(404, "not_found"),
    ];
    const next = answers.length > 1 ? answers.shift()! : answers[0];
    const reply = typeof next === "function" ? await next(request) : next;
    if (reply === "silence") {
      // Moves the fake clock forward until the client's time limit has passed.
      void vi.advanceTimersByTimeAsync(20_000);
      return new Promise(() => {});
    }
    if (reply instanceof Error) throw reply;
    return reply instanceof Response ? reply.clone() : Response.json(reply);
  }
}

function rejectionOf(signal?: AbortSignal | null): Promise<never> {
  return new Promise((_, reject) => {
    signal?.addEventListener("abort", () => reject(signal.reason));
  });
}

export function errorResponse(status: number, code?: string): Response {
  return Response.json({ error: { code, message: "No." } }, { status });
}

/** The connection breaks in the middle of the response's body. */
export function brokenReply(): Response {
  const body = new ReadableStream({
    start(controller) {
      controller.enqueue(new TextEncoder().encode('{"jwt": "ey'));
      controller.error(new TypeError("terminated"));
    },
  });
  return new Response(body, { headers: { "Content-Type": "application/json" } });
}

export const networkError = new TypeError("Load failed");

/** The response of a proxy, or of the sign-in page of a public network. */
export function foreignPage(status: number): Response {
  return new Response("<h1>Welcome</h1>", { status, headers: { "Content-Type": "text/html" } });
}

export const playerId = "7b0f5a3e-2f0c-4f5e-9d55-0a1b2c3d4e5f";

interface TokenOptions {
  level?: "guest" | "verified";
  id?: string;
  key?: KeyObject;
  issuer?: string;
  audience?: string;
}

let tokenCount = 0;

export function mintToken(
  secondsToLive: number,
  {
    level = "verified",
    id = playerId,
    key = privateKey,
    issuer = "https://game.test",
    audience = "game",
  }: TokenOptions = {},
): Promise<string> {
  const now = Math.floor(Date.now() / 1000);
  return new SignJWT({ auth_level: level })
    .setProtectedHeader({ alg: "EdDSA" })
    .setJti(String(++tokenCount))
    .setSubject(Buffer.from(id.replaceAll("-", ""), "hex").toString("base64url"))
    .setIssuedAt(now)
    .setExpirationTime(now + secondsToLive)
    .setIssuer(issuer)
    .setAudience(audience)
    .sign(key);
}
