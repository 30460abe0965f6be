import type { Kysely, Migration } from "kysely";

/**
 * What each version of the server has added, in the order of the names. One that has been
 * released never changes. SQLite takes the type names of PostgreSQL as they are.
 */
export const migrations: Readonly<Record<string, Migration>> = {
  "001 accounts": {
    async up(database: Kysely<unknown>) {
      // Files from before there were migrations have these tables already.
      const { schema } = database;
      await schema
        .createTable("accounts")
        .ifNotExists()
        .addColumn("id", "text", (column) => column.primaryKey())
        .addColumn("publicId", "text", (column) => column.notNull().unique())
        .addColumn("phone", "text", (column) => column.unique())
        .addColumn("displayName", "text")
        .addColumn("isDisabled", "integer", (column) => column.notNull().defaultTo(0))
        .addColumn("createdAt", "bigint", (column) => column.notNull())
        .addColumn("nameKey", "text")
        .execute();
      await schema
        .createIndex("accountNames")
        .ifNotExists()
        .on("accounts")
        .column("nameKey")
        .unique()
        .execute();
      await schema
        .createTable("sessions")
        .ifNotExists()
        .addColumn("id", "text", (column) => column.primaryKey())
        .addColumn("accountId", "text", (column) =>
          column.notNull().references("accounts.id").onDelete("cascade"),
        )
        .addColumn("expiresAt", "bigint", (column) => column.notNull())
        .execute();
      await schema
        .createIndex("sessionsOfAccount")
        .ifNotExists()
        .on("sessions")
        .column("accountId")
        .execute();
      await schema
        .createTable("refreshTokens")
        .ifNotExists()
        .addColumn("hash", "bytea", (column) => column.primaryKey())
        .addColumn("sessionId", "text", (column) =>
          column.notNull().references("sessions.id").onDelete("cascade"),
        )
        .addColumn("generation", "integer", (column) => column.notNull())
        .addColumn("expiresAt", "bigint", (column) => column.notNull())
        .execute();
      await schema
        .createIndex("tokensOfSession")
        .ifNotExists()
        .on("refreshTokens")
        .column("sessionId")
        .execute();
    },
  },
  "002 matches": {
    async up(database: Kysely<unknown>) {
      const { schema } = database;
      await schema
        .createTable("secrets")
        .addColumn("name", "text", (column) => column.primaryKey())
        .addColumn("value", "bytea", (column) => column.notNull())
        .execute();
      await schema
        .createTable("matches")
        .addColumn("gameId", "text", (column) => column.primaryKey())
        .addColumn("createdAt", "bigint", (column) => column.notNull())
        .addColumn("state", "text", (column) => column.notNull())
        .addColumn("turnLimit", "integer", (column) => column.notNull())
        .addColumn("endedAt", "bigint")
        .execute();
      await schema.createIndex("matchesByEnd").on("matches").column("endedAt").execute();
      await schema
        .createTable("matchTurns")
        .addColumn("gameId", "text", (column) =>
          column.notNull().references("matches.gameId").onDelete("cascade"),
        )
        .addColumn("turnNumber", "integer", (column) => column.notNull())
        .addColumn("intents", "text", (column) => column.notNull())
        .addPrimaryKeyConstraint("matchTurnsKey", ["gameId", "turnNumber"])
        .execute();
      await schema
        .createTable("gameRecords")
        .addColumn("gameId", "text", (column) => column.primaryKey())
        .addColumn("gitCommit", "text", (column) => column.notNull())
        .addColumn("record", "bytea", (column) => column.notNull())
        .addColumn("createdAt", "bigint", (column) => column.notNull())
        .execute();
    },
  },
};
