import type { Database } from "../data/openDatabase";

/**
 * Closed accounts have no place on a board. They are few, so boards need not check every account.
 */
export const closedAccounts = (database: Database) =>
  database.selectFrom("accounts").select("id").where("isDisabled", "=", 1);
