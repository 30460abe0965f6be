import type { IncomingMessage } from "node:http";
import { isIPv6 } from "node:net";
import type { z } from "zod";
import type { Settings } from "../settings";
import { Refusal } from "./Refusal";

const mostBodyBytes = 64 * 1024;

/** One question to the server. Everything in it is the sender's own word. */
export class ServiceRequest {
  readonly method: string;
  /** As it was sent: with its escapes, without its query. */
  readonly path: string;
  readonly search: string;

  constructor(
    private readonly message: IncomingMessage,
    private readonly settings: Pick<Settings, "apiBase" | "isBehindProxy">,
  ) {
    const url = message.url ?? "/";
    const end = url.indexOf("?");
    this.method = message.method ?? "GET";
    this.path = end === -1 ? url : url.slice(0, end);
    this.search = end === -1 ? "" : url.slice(end);
  }

  header(name: string): string | undefined {
    const value = this.message.headers[name];
    return Array.isArray(value) ? value[0] : value;
  }

  /** The origin under which the player knows this site. Tokens name it as their issuer. */
  get origin(): string {
    if (this.settings.apiBase) return this.settings.apiBase;
    const host = this.header("host") ?? "";
    const isHttps = this.settings.isBehindProxy && this.header("x-forwarded-proto") === "https";
    const address = `${isHttps ? "https" : "http"}://${host}`;
    if (!/^([a-z\d.-]+|\[[a-f\d:.]+\])(:\d+)?$/i.test(host) || !URL.canParse(address)) {
      throw new Refusal(400, "invalid_host", "This is no name of a host.");
    }
    return new URL(address).origin;
  }

  /** The line to the internet that the request came through, as far as can be told. */
  get line(): string {
    const forwarded = this.settings.isBehindProxy && this.header("x-forwarded-for");
    const address = forwarded
      ? (forwarded.split(",").at(-1) ?? "").trim()
      : (this.message.socket.remoteAddress ?? "");
    const short = address.replace(/^::ffff:(?=\d+\.)/i, "");
    // A single line has a whole range of the long addresses.
    return isIPv6(short) ? short.split("::")[0].split(":").slice(0, 4).join(":") : short;
  }

  cookie(name: string): string | undefined {
    const cookies = this.header("cookie")?.split(/;\s*/) ?? [];
    return cookies.find((cookie) => cookie.startsWith(`${name}=`))?.slice(name.length + 1);
  }

  get bearerToken(): string | undefined {
    return this.header("authorization")?.match(/^Bearer (\S+)$/i)?.[1];
  }

  /** The body, once it has the right form. An empty one reads as undefined. */
  async json<Content>(schema: z.ZodType<Content>): Promise<Content> {
    const parsed = schema.safeParse(parseJson(await this.text()));
    if (parsed.success) return parsed.data;
    const [{ path, message }] = parsed.error.issues;
    throw new Refusal(400, "invalid_input", [...path, message].join(": "));
  }

  private async text(): Promise<string> {
    const chunks: Buffer[] = [];
    let size = 0;
    // The connection must last until the refusal is out.
    for await (const chunk of this.message.iterator({ destroyOnReturn: false })) {
      size += chunk.length;
      if (size > mostBodyBytes) {
        const headers = { connection: "close" };
        throw new Refusal(413, "body_too_large", "The body is too large.", headers);
      }
      chunks.push(chunk);
    }
    return Buffer.concat(chunks).toString();
  }
}

function parseJson(text: string): unknown {
  if (text === "") return undefined;
  try {
    return JSON.parse(text);
  } catch {
    throw new Refusal(400, "invalid_json", "The body is not JSON.");
  }
}
