/*
 * Trades a refresh token for a new JWT and a renewed refresh token. The session is renewed first,
 * then its account is looked up, and a JWT is minted only if the account exists and is not
 * disabled.
 */
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { originOf } from "../../http/sender";
import type { Backend } from "../Backend";
import { RefreshBodySchema, refreshTokenOf, setRefreshCookie } from "./refreshToken";

const schema = { body: RefreshBodySchema };

export function addRefresh(services: Services, backend: Backend): void {
  const { accounts, sessions, tokens, settings } = backend;
  services.post("/auth/refresh", { schema }, async (request, reply) => {
    const refreshToken = refreshTokenOf(request);
    if (!refreshToken) throw new HttpError(401, "no_refresh_token", "You are not signed in.");

    const session = await sessions.renew(refreshToken);
    const account = session && (await accounts.find(session.accountId));
    if (!account) {
      // Clears the cookie so that the browser stops sending a token that can no longer succeed.
      setRefreshCookie(reply, "", settings);
      throw new HttpError(401, "session_ended", "Please sign in again.");
    }
    if (account.isDisabled) throw new HttpError(403, "account_disabled", "The account is closed.");

    const jwt = await tokens.mint(account.id, "verified", originOf(request.raw, settings));
    // The new token goes back the way the old one came. If both are sent, refreshTokenOf prefers
    // the body, as this line does.
    if (request.body?.refreshToken) return { jwt, refreshToken: session.refreshToken };
    setRefreshCookie(reply, session.refreshToken, settings);
    return { jwt };
  });
}
