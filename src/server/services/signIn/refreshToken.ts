import type { FastifyReply, FastifyRequest } from "fastify";
import { z } from "zod";
import { sessionSeconds } from "../../accounts/Sessions";
import { cookieOf, originOf } from "../../http/sender";
import type { Settings } from "../../settings";

const cookieName = "duskward_refresh_token";

/** The phone app keeps its refresh token and sends it along. A browser has it in a cookie. */
export const RefreshBodySchema = z
  .object({ refreshToken: z.string().max(200) })
  .partial()
  .nullish();

export function refreshTokenOf({
  body,
  raw,
}: Pick<FastifyRequest, "body" | "raw">): string | undefined {
  return RefreshBodySchema.parse(body)?.refreshToken || cookieOf(raw, cookieName);
}

/** Out of reach of the page's own scripts. An empty token takes the cookie away. */
export function setRefreshCookie(
  reply: FastifyReply,
  refreshToken: string,
  settings: Settings,
): void {
  const lifetime = refreshToken ? sessionSeconds : 0;
  const secure = originOf(reply.request.raw, settings).startsWith("https:") ? "; Secure" : "";
  reply.header(
    "set-cookie",
    `${cookieName}=${refreshToken}; Path=/auth; Max-Age=${lifetime}; HttpOnly; SameSite=Strict${secure}`,
  );
}
