/*
 * Reads accounts and their 1v1 ratings in one query. Ids without an account are missing from the
 * map, so callers must expect gaps.
 */
import type { DuelParticipant } from "../../protocol/services/duels";
import type { Database } from "../data/openDatabase";

/** The public names and ratings of these accounts, by account id. */
export async function participants(
  database: Database,
  accountIds: readonly string[],
): Promise<Map<string, DuelParticipant>> {
  if (accountIds.length === 0) return new Map();
  // The board is a condition of the join, not of the whole query. So an account without a 1v1
  // standing keeps its row, with null as `elo`.
  const rows = await database
    .selectFrom("accounts")
    .leftJoin("standings", (join) =>
      join.onRef("standings.playerId", "=", "accounts.id").on("standings.board", "=", "1v1"),
    )
    .select(["accounts.id", "publicId", "displayName", "rating"])
    .where("accounts.id", "in", accountIds)
    .execute();
  return new Map(
    rows.map(({ id, publicId, displayName, rating }) => [
      id,
      {
        publicId,
        displayName: displayName ?? publicId,
        elo: rating === null ? null : Math.round(rating),
      },
    ]),
  );
}
