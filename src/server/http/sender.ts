import type { IncomingMessage } from "node:http";
import { isIPv6 } from "node:net";
import type { Settings } from "../settings";
import { Refusal } from "./Refusal";

type Proxy = Pick<Settings, "apiBase" | "isBehindProxy">;

/** The origin under which the player knows this site. Tokens name it as their issuer. */
export function originOf({ headers }: IncomingMessage, { apiBase, isBehindProxy }: Proxy): string {
  if (apiBase) return apiBase;
  const host = headers.host ?? "";
  const isSecure = isBehindProxy && /^(https|wss)$/.test(String(headers["x-forwarded-proto"]));
  const address = `${isSecure ? "https" : "http"}://${host}`;
  if (!/^([a-z\d._-]+|\[[a-f\d:.]+\])(:\d+)?$/i.test(host) || !URL.canParse(address)) {
    throw new Refusal(400, "invalid_host", "This is no name of a host.");
  }
  return new URL(address).origin;
}

/** The line to the internet that the request came through, as far as can be told. */
export function ipAddressOf(
  { headers, socket }: IncomingMessage,
  { isBehindProxy }: Proxy,
): string {
  const forwarded = isBehindProxy && headers["x-forwarded-for"];
  const address = forwarded
    ? (String(forwarded).split(",").at(-1) ?? "").trim()
    : (socket.remoteAddress ?? "");
  const short = address.replace(/^::ffff:(?=\d+\.)/i, "");
  // A single line has a whole range of the long addresses.
  return isIPv6(short) ? short.split("::")[0].split(":").slice(0, 4).join(":") : short;
}

export function bearerTokenOf({ headers }: IncomingMessage): string | undefined {
  return headers.authorization?.match(/^Bearer (\S+)$/i)?.[1];
}

export function cookieOf({ headers }: IncomingMessage, name: string): string | undefined {
  const cookies = headers.cookie?.split(/;\s*/) ?? [];
  return cookies.find((cookie) => cookie.startsWith(`${name}=`))?.slice(name.length + 1);
}
