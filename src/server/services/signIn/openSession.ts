import type { FastifyReply } from "fastify";
import { originOf } from "../../http/sender";
import type { Backend } from "../Backend";
import { setRefreshCookie } from "./refreshToken";

/** Signs the player in on the device that sent the request. */
export async function openSession(
  reply: FastifyReply,
  accountId: string,
  { sessions, tokens, settings }: Backend,
): Promise<{ jwt: string; refreshToken?: string }> {
  const { raw, headers } = reply.request;
  const jwt = await tokens.mint(accountId, "verified", originOf(raw, settings));
  const refreshToken = await sessions.open(accountId);
  // The phone app has no cookies. In a browser, the page's scripts must not see the token.
  if (headers["x-quellmark-client"] === "phone-app") return { jwt, refreshToken };
  setRefreshCookie(reply, refreshToken, settings);
  return { jwt };
}
