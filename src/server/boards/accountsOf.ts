import type { Transaction } from "kysely";
import type { Tables } from "../data/Tables";

/** The account id of each player who has an account, or was a guest and has signed in since. */
export async function accountsOf(
  transaction: Transaction<Tables>,
  playerIds: readonly string[],
): Promise<Map<string, string>> {
  if (playerIds.length === 0) return new Map();
  const accounts = await transaction
    .selectFrom("accounts")
    .select(["id as playerId", "id as accountId"])
    .where("id", "in", playerIds)
    .execute();
  const guests = await transaction
    .selectFrom("formerGuests")
    .select(["guestId as playerId", "accountId"])
    .where("guestId", "in", playerIds)
    .execute();
  return new Map([...guests, ...accounts].map(({ playerId, accountId }) => [playerId, accountId]));
}
