import type { Accounts } from "./Accounts";
import type { Tokens } from "./Tokens";

/** The id by which the game knows whoever holds the token. Null for nobody, or a closed account. */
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
