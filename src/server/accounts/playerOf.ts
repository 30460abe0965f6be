import type { Accounts } from "./Accounts";
import type { Tokens } from "./Tokens";

/** The id of the token's player. Null for an invalid token or a closed account. */
export async function playerOf(
  token: string,
  origin: string,
  { tokens, accounts }: { tokens: Tokens; accounts: Accounts },
): Promise<string | null> {
  const claims = await tokens.check(token, origin);
  if (!claims || claims.auth_level === "guest") return claims?.sub ?? null;
  const account = await accounts.find(claims.sub);
  return account && !account.isDisabled ? account.id : null;
}
