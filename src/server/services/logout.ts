/*
 * Signs a player out by the refresh token in the request: logout ends one session, revoke calls
 * endAll. Without a token both still succeed, and both replace the refresh cookie in the reply.
 */
import type { Router } from "../http/Router";
import { json } from "../http/reply";
import type { Backend } from "./Backend";
import { readRefreshToken, refreshCookie } from "./refreshToken";

export function addLogout(router: Router, { sessions }: Backend): void {
  router.on("POST", "/auth/logout", async (request) => {
    const { refreshToken } = await readRefreshToken(request);
    if (refreshToken) sessions.end(refreshToken);
    return json({}, { "set-cookie": refreshCookie(request, "") });
  });

  router.on("POST", "/auth/revoke", async (request) => {
    const { refreshToken } = await readRefreshToken(request);
    if (refreshToken) sessions.endAll(refreshToken);
    return json({}, { "set-cookie": refreshCookie(request, "") });
  });
}
