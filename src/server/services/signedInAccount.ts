/*
 * Turns a request's bearer token into an Account. Each failure is thrown, so callers need not
 * check the result: 401 for a bad token or a missing account, 403 for guests and disabled
 * accounts.
 */
import type { IncomingMessage } from "node:http";
import type { Account } from "../accounts/Accounts";
import { HttpError } from "../http/HttpError";
import { bearerTokenOf, originOf } from "../http/sender";
import type { Backend } from "./Backend";

/** The account that sent the request. Refuses guests and invalid tokens. */
export async function signedInAccount(
  message: IncomingMessage,
  { accounts, tokens, settings }: Backend,
): Promise<Account> {
  const token = bearerTokenOf(message);
  const claims = token ? await tokens.check(token, originOf(message, settings)) : null;
  if (!claims) throw new HttpError(401, "unauthorized", "Please sign in.");
  if (claims.auth_level === "guest") {
    throw new HttpError(403, "account_required", "This needs an account.");
  }
  // Looked up on each call, since a JWT minted before the account was disabled still passes the
  // check.
  const account = await accounts.find(claims.sub);
  if (!account) throw new HttpError(401, "unauthorized", "The account no longer exists.");
  if (account.isDisabled) throw new HttpError(403, "account_disabled", "The account is closed.");
  return account;
}
