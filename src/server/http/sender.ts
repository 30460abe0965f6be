import type { IncomingMessage } from "node:http";
import { isIPv6 } from "node:net";
import type { Settings } from "../settings";
import { HttpError } from "./HttpError";

type Proxy = Pick<Settings, "apiBase" | "isBehindProxy">;

/** The site's origin in the player's browser. Tokens name it as their issuer. */
export function originOf({ headers }: IncomingMessage, { apiBase, isBehindProxy }: Proxy): string {
  if (apiBase) return apiBase;
  const host = headers.host ?? "";
  const isSecure = isBehindProxy && /^(https|wss)$/.test(String(headers["x-forwarded-proto"]));
  const address = `${isSecure ? "https" : "http"}://${host}`;
  if (!/^([a-z\d._-]+|\[[a-f\d:.]+\])(:\d+)?$/i.test(host) || !URL.canParse(address)) {
    throw new HttpError(400, "invalid_host", "This is no name of a host.");
  }
  return new URL(address).origin;
}

/**
 * The IP address that sent the request, as far as can be told. Of an IPv6 address it gives the first
 * 56 bits: internet providers give a single customer all addresses that begin with them.
 */
export function ipAddressOf({ headers, socket }: IncomingMessage, proxy: Proxy): string {
  const forwarded = proxy.isBehindProxy && headers["x-forwarded-for"];
  const address = forwarded
    ? (String(forwarded).split(",").at(-1) ?? "").trim()
    : (socket.remoteAddress ?? "");
  const short = address.replace(/^::ffff:(?=\d+\.)/i, "");
  if (!isIPv6(short)) return short;
  const groups = short
    .split("::")[0]
    .split(":")
    .map((group) => Number.parseInt(group, 16) || 0);
  const [first, second = 0, third = 0, fourth = 0] = groups;
  return [first, second, third, fourth & 0xff00].map((group) => group.toString(16)).join(":");
}

export function bearerTokenOf({ headers }: IncomingMessage): string | undefined {
  return headers.authorization?.match(/^Bearer (\S+)$/i)?.[1];
}

export function cookieOf({ headers }: IncomingMessage, name: string): string | undefined {
  const cookies = headers.cookie?.split(/;\s*/) ?? [];
  return cookies.find((cookie) => cookie.startsWith(`${name}=`))?.slice(name.length + 1);
}
