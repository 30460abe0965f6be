import type { Account } from "../accounts/Accounts";
import { Refusal } from "../http/Refusal";
import type { ServiceRequest } from "../http/ServiceRequest";
import type { Backend } from "./Backend";

/** The account that asks. Refuses guests and strangers. */
export async function signedInAccount(
  request: ServiceRequest,
  { accounts, tokens }: Backend,
): Promise<Account> {
  const { bearerToken, origin } = request;
  const claims = bearerToken ? await tokens.check(bearerToken, origin) : null;
  if (!claims) throw new Refusal(401, "unauthorized", "Please sign in.");
  if (claims.auth_level === "guest") {
    throw new Refusal(403, "account_required", "This needs an account.");
  }
  const account = accounts.find(claims.sub);
  if (!account) throw new Refusal(401, "unauthorized", "The account is gone.");
  if (account.isDisabled) throw new Refusal(403, "account_disabled", "The account is closed.");
  return account;
}
