/*
 * Trades a refresh token for a new JWT and a renewed session. The token is read from the body or
 * the cookie, the session leads to the account, and only an enabled account gets a JWT. The
 * renewed refresh token goes back the way the old one came: in the JSON for the app, in a cookie
 * for a browser.
 */
import { limited } from "../http/limited";
import { Refusal } from "../http/Refusal";
import type { Router } from "../http/Router";
import { json } from "../http/reply";
import type { Backend } from "./Backend";
import { readRefreshToken, refreshCookie } from "./refreshToken";

export function addRefresh(router: Router, { accounts, sessions, tokens }: Backend): void {
  router.on(
    "POST",
    "/auth/refresh",
    limited(600, async (request) => {
      const { refreshToken, isFromApp } = await readRefreshToken(request);
      if (!refreshToken) throw new Refusal(401, "no_refresh_token", "Nobody is signed in.");

      const session = sessions.renew(refreshToken);
      const account = session && accounts.find(session.accountId);
      // Covers both a session that could not be renewed and one whose account is gone. The empty
      // token makes a cookie with Max-Age=0, so the browser drops the useless one.
      if (!account) {
        const headers = { "set-cookie": refreshCookie(request, "") };
        throw new Refusal(401, "session_ended", "Please sign in again.", headers);
      }
      if (account.isDisabled) throw new Refusal(403, "account_disabled", "The account is closed.");

      const jwt = await tokens.mint(account.id, "verified", request.origin);
      return isFromApp
        ? json({ jwt, refreshToken: session.refreshToken })
        : json({ jwt }, { "set-cookie": refreshCookie(request, session.refreshToken) });
    }),
  );
}
