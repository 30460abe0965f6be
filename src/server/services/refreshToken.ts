import { z } from "zod";
import { sessionSeconds } from "../accounts/Sessions";
import type { ServiceRequest } from "../http/ServiceRequest";

const cookieName = "duskward_refresh_token";
const BodySchema = z
  .object({ refreshToken: z.string().max(200) })
  .partial()
  .optional();

/** The phone app keeps its refresh token and sends it along. A browser has it in a cookie. */
export async function readRefreshToken(
  request: ServiceRequest,
): Promise<{ refreshToken: string | undefined; isFromApp: boolean }> {
  const body = await request.json(BodySchema);
  const isFromApp = Boolean(body?.refreshToken);
  return { refreshToken: body?.refreshToken || request.cookie(cookieName), isFromApp };
}

/** Out of reach of the page's own scripts. An empty token takes the cookie away. */
export function refreshCookie(request: ServiceRequest, refreshToken: string): string {
  const lifetime = refreshToken ? sessionSeconds : 0;
  const secure = request.origin.startsWith("https:") ? "; Secure" : "";
  return `${cookieName}=${refreshToken}; Path=/auth; Max-Age=${lifetime}; HttpOnly; SameSite=Strict${secure}`;
}
