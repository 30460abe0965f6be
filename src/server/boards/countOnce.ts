import type { Transaction } from "kysely";
import type { Tables } from "../data/Tables";

/** False when the board has counted this match, whose result can arrive more than once. */
export async function countOnce(
  transaction: Transaction<Tables>,
  gameId: string,
  board: string,
): Promise<boolean> {
  const { numInsertedOrUpdatedRows } = await transaction
    .insertInto("countedMatches")
    .values({ gameId, board })
    .onConflict((conflict) => conflict.columns(["gameId", "board"]).doNothing())
    .executeTakeFirst();
  return Boolean(numInsertedOrUpdatedRows);
}
