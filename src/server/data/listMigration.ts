import { type Kysely, type Migration, sql } from "kysely";
import type { Tables } from "./Tables";

/**
 * Each index has the order of a list, so that one page can be read without sorting the whole table.
 * Most indexes replace an index of the same name that had fewer columns.
 */
const indexes = {
  standingsByRating: { table: "standings", columns: ["board", "rating desc", "playerId"] },
  eventStandingsByPoints: {
    table: "eventStandings",
    columns: ["eventId", "points desc", "scoredAt", "playerId"],
  },
  searchesByplayerId: { table: "searches", columns: ["playerId", "status"] },
  duelsBychallengerId: { table: "duels", columns: ["challengerId", "status"] },
  duelsBychallengeeId: { table: "duels", columns: ["challengeeId", "status"] },
  duelsBystatus: { table: "duels", columns: ["status", "expiresAt"] },
  duelistsBySeenAt: { table: "duelists", columns: ["seenAt"] },
  sessionsByExpiry: { table: "sessions", columns: ["expiresAt"] },
} as const;

export const listMigration: Migration = {
  async up(database: Kysely<Pick<Tables, "searches">>) {
    const { schema } = database;
    for (const [name, { table, columns }] of Object.entries(indexes)) {
      await schema.dropIndex(name).ifExists().execute();
      await schema.createIndex(name).on(table).columns(columns).execute();
    }
    // These two indexes contain only the few rows that a query looks for.
    await schema
      .createIndex("closedAccounts")
      .on("accounts")
      .column("id")
      .where(sql.ref("isDisabled"), "=", 1)
      .execute();
    await schema
      .createIndex("unprovenSoloWins")
      .on("soloWins")
      .column("gameId")
      .where(sql.ref("provenAt"), "is", null)
      .execute();
    // Old versions never deleted a search. From now on, each player has at most one.
    await database.deleteFrom("searches").execute();
  },
};
