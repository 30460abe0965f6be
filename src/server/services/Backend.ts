import type { Accounts } from "../accounts/Accounts";
import type { Sessions } from "../accounts/Sessions";
import type { Tokens } from "../accounts/Tokens";
import type { Environment } from "../site/Environment";

/** What the services work with. */
export interface Backend {
  environment: Environment;
  accounts: Accounts;
  sessions: Sessions;
  tokens: Tokens;
}
