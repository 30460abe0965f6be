import { type Kysely, type Migration, sql } from "kysely";
import type { Tables } from "./Tables";

/**
 * Lists are read in the order of their index, so that a page of them never costs all of them. Most
 * replace an index of the same name, which had fewer columns.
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
    // The few of their tables that are asked for by themselves.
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
    // All that there have ever been were kept. From now on a player has one.
    await database.deleteFrom("searches").execute();
  },
};
