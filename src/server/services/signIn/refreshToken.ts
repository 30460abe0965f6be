import type { FastifyReply, FastifyRequest } from "fastify";
import { z } from "zod";
import { sessionSeconds } from "../../accounts/Sessions";
import { cookieOf, originOf } from "../../http/sender";
import type { Settings } from "../../settings";

const cookieName = "duskward_refresh_token";

/** The phone app sends its refresh token in the body, a browser in a cookie. */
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

/** The page's scripts cannot read the cookie. An empty token deletes it. */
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
