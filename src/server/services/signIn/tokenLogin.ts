/*
 * Trades a login token for a session. The token yields an account id, the account must exist and
 * not be disabled, and openSession then answers as for any other sign-in.
 */
import { z } from "zod";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";
import { openSession } from "./openSession";

const schema = { body: z.object({ token: z.string().max(2000) }) };

/** Signs players in who return from a payment in another browser. */
export function addTokenLogin(services: Services, backend: Backend): void {
  const { accounts, loginTokens } = backend;
  services.post("/auth/token-login", { schema }, async ({ body }, reply) => {
    const accountId = await loginTokens.use(body.token);
    // A token without an account id and an id without an account both end in the 401 below.
    const account = accountId && (await accounts.find(accountId));
    if (!account)
      throw new HttpError(401, "invalid_token", "This link has been used or is too old.");
    if (account.isDisabled) throw new HttpError(403, "account_disabled", "The account is closed.");
    return openSession(reply, account.id, backend);
  });
}
