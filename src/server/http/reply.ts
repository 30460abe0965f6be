import type { Readable } from "node:stream";
import type { Refusal } from "./Refusal";

type Headers = Readonly<Record<string, string>>;

export interface Reply {
  status: number;
  headers: Headers;
  /** A file is opened only when its content is really sent. */
  body?: Buffer | { length: number; open(): Readable };
}

/** What a service answers. It is meant for one player and one moment. */
export function json(record: unknown, headers?: Headers, status = 200): Reply {
  return {
    status,
    headers: { "content-type": "application/json", "cache-control": "no-store", ...headers },
    body: Buffer.from(JSON.stringify(record)),
  };
}

export function refusalReply({ status, code, message, headers }: Refusal): Reply {
  return json({ error: { code, message } }, headers, status);
}

export function redirect(location: string): Reply {
  return { status: 302, headers: { location, "cache-control": "no-store" } };
}
