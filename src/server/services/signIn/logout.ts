/*
 * Ends sessions by refresh token: one route passes it to sessions.end, the other to
 * sessions.endAll. Both clear the cookie and answer with an empty object even if no token came, so
 * a browser without a session is not refused.
 */
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";
import { RefreshBodySchema, refreshTokenOf, setRefreshCookie } from "./refreshToken";

const schema = { body: RefreshBodySchema };

export function addLogout(services: Services, { sessions, settings }: Backend): void {
  services.post("/auth/logout", { schema }, async (request, reply) => {
    const refreshToken = refreshTokenOf(request);
    if (refreshToken) await sessions.end(refreshToken);
    setRefreshCookie(reply, "", settings);
    return {};
  });

  services.post("/auth/revoke", { schema }, async (request, reply) => {
    const refreshToken = refreshTokenOf(request);
    if (refreshToken) await sessions.endAll(refreshToken);
    setRefreshCookie(reply, "", settings);
    return {};
  });
}
