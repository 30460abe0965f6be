/*
 * Describes the one object from which request handlers such as `addArchive` and `addDuelEvents`
 * take what they need. It joins the account and competition halves with the parts listed here.
 * There are only types, so nothing is created at run time.
 */
import type { Accounts } from "../accounts/Accounts";
import type { Sessions } from "../accounts/Sessions";
import type { Tokens } from "../accounts/Tokens";
import type { Archive } from "../archive/Archive";
import type { Ledger } from "../coins/Ledger";
import type { Database } from "../data/openDatabase";
import type { WorkQueue } from "../http/WorkQueue";
import type { Log } from "../Log";
import type { Matches } from "../matches/Matches";
import type { Settings } from "../settings";
import type { Wardrobe } from "../shop/Wardrobe";
import type { Environment } from "../site/Environment";
import type { AccountBackend } from "./AccountBackend";
import type { CompetitionBackend } from "./CompetitionBackend";

/** All that the services need to answer requests. */
export interface Backend extends AccountBackend, CompetitionBackend {
  settings: Settings;
  log: Log;
  workQueue: WorkQueue;
  environment: Environment;
  database: Database;
  accounts: Accounts;
  sessions: Sessions;
  /**
   * The duel socket checks the token from its URL with these.
   */
  tokens: Tokens;
  ledger: Ledger;
  wardrobe: Wardrobe;
  matches: Matches;
  archive: Archive;
}
