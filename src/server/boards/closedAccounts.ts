import type { Database } from "../data/openDatabase";

/** Those who have no place on any board. They are few, so boards need not look at every account. */
export const closedAccounts = (database: Database) =>
  database.selectFrom("accounts").select("id").where("isDisabled", "=", 1);
