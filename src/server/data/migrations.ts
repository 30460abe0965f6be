/*
 * Builds up the server's database in numbered steps, which `openDatabase` hands to Kysely's
 * `Migrator`. The migrator records the name of a step that succeeded and runs only those not yet
 * recorded, so a renamed key would count as a new step. The zero-padded numbers make alphabetical
 * order equal numerical order. Later steps depend on earlier ones: they alter `matches`, index
 * `gameRecords` and refer to `accounts`. Names are in camel case here and in snake case in the
 * database, because `connect` installs the `CamelCasePlugin`.
 */
import { type Kysely, type Migration, sql } from "kysely";
import {
  accountMigration,
  nameKeyMigration,
  soloSeedMigration,
  wrongCodeMigration,
} from "./accountTables";
import { competitionMigration, duelPageMigration, eventBadgeMigration } from "./competitionTables";
import { listMigration } from "./listMigration";
import type { Tables } from "./Tables";
import { tutorialMigration } from "./tutorialTables";

/**
 * Run in the order of their names. A migration must not change after its release. SQLite accepts
 * the type names of PostgreSQL.
 */
export const migrations: Readonly<Record<string, Migration>> = {
  "001 accounts": {
    // Every statement has `ifNotExists`, so the step adds just what is lacking. Given a database
    // with only `accounts`, it keeps that table with its rows and adds the sessions and the
    // tokens.
    async up(database: Kysely<unknown>) {
      // A database that is older than the first migration already has these tables.
      const { schema } = database;
      // A unique column still accepts many nulls in SQLite and PostgreSQL, so several accounts can
      // lack a phone. Times are "bigint" because milliseconds such as 1,700,000,000,000 exceed the
      // 2,147,483,647 of a PostgreSQL integer.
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
      // `ifNotExists` compares only the name of the index. An index with this name but other
      // columns would stay as it is.
      await schema
        .createIndex("accountNames")
        .ifNotExists()
        .on("accounts")
        .column("nameKey")
        .unique()
        .execute();
      // Deleting an account deletes its sessions, and through them their refresh tokens. SQLite
      // does this only because `sqliteIn` turns `foreign_keys` on for its connection.
      await schema
        .createTable("sessions")
        .ifNotExists()
        .addColumn("id", "text", (column) => column.primaryKey())
        .addColumn("accountId", "text", (column) =>
          column.notNull().references("accounts.id").onDelete("cascade"),
        )
        .addColumn("expiresAt", "bigint", (column) => column.notNull())
        .execute();
      // A foreign key creates no index on its own column. Without this one, deleting an account
      // would scan all sessions for the cascade.
      await schema
        .createIndex("sessionsOfAccount")
        .ifNotExists()
        .on("sessions")
        .column("accountId")
        .execute();
      // SQLite does not know the type "bytea" and gives the column numeric affinity, which leaves
      // blobs unchanged.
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
    // From here on, a table that already exists makes the step fail. `openDatabase` can still
    // repeat a step that was cut off, because the migrator works in a transaction and leaves no
    // half of it behind.
    async up(database: Kysely<unknown>) {
      const { schema } = database;
      // The primary key is what `sharedSecret` relies on: when two processes insert the same name,
      // the second insert does nothing, and both then read the first value.
      await schema
        .createTable("secrets")
        .addColumn("name", "text", (column) => column.primaryKey())
        .addColumn("value", "bytea", (column) => column.notNull())
        .execute();
      // `endedAt` is null until the match ends. Step 015 selects the ended matches by it.
      await schema
        .createTable("matches")
        .addColumn("gameId", "text", (column) => column.primaryKey())
        .addColumn("createdAt", "bigint", (column) => column.notNull())
        .addColumn("state", "text", (column) => column.notNull())
        .addColumn("turnLimit", "integer", (column) => column.notNull())
        .addColumn("endedAt", "bigint")
        .execute();
      await schema.createIndex("matchesByEnd").on("matches").column("endedAt").execute();
      // The key stores each turn of a match at most once. It begins with `gameId`, so it also
      // serves the cascade and reads of one match in turn order, without a further index.
      await schema
        .createTable("matchTurns")
        .addColumn("gameId", "text", (column) =>
          column.notNull().references("matches.gameId").onDelete("cascade"),
        )
        .addColumn("turnNumber", "integer", (column) => column.notNull())
        .addColumn("intents", "text", (column) => column.notNull())
        .addPrimaryKeyConstraint("matchTurnsKey", ["gameId", "turnNumber"])
        .execute();
      // There is no reference to `matches`, so a record can outlive the row of its match.
      await schema
        .createTable("gameRecords")
        .addColumn("gameId", "text", (column) => column.primaryKey())
        .addColumn("gitCommit", "text", (column) => column.notNull())
        .addColumn("record", "bytea", (column) => column.notNull())
        .addColumn("createdAt", "bigint", (column) => column.notNull())
        .execute();
    },
  },
  "003 coins": {
    async up(database: Kysely<unknown>) {
      const { schema } = database;
      // The check makes the database itself refuse an overdraft: taking 50 coins from a balance of
      // 30 fails. The plugin does not convert raw SQL, so a column of several words would need its
      // snake case name here.
      await schema
        .createTable("wallets")
        .addColumn("playerId", "text", (column) => column.primaryKey())
        .addColumn("balance", "bigint", (column) => column.notNull().check(sql`balance >= 0`))
        .addColumn("lastClaimOn", "text")
        .execute();
      // The wallet must exist before its first entry. Without a cascade, a wallet that has entries
      // cannot be deleted.
      await schema
        .createTable("coinEntries")
        .addColumn("id", "text", (column) => column.primaryKey())
        .addColumn("playerId", "text", (column) => column.notNull().references("wallets.playerId"))
        .addColumn("amount", "bigint", (column) => column.notNull())
        .addColumn("purpose", "text", (column) => column.notNull())
        .addColumn("gameId", "text")
        .addColumn("createdAt", "bigint", (column) => column.notNull())
        .execute();
      for (const column of ["playerId", "gameId"]) {
        // The column is not capitalised, so one index is named `coinEntriesByplayerId`. A later
        // step that drops it must use this spelling.
        await schema
          .createIndex(`coinEntriesBy${column}`)
          .on("coinEntries")
          .column(column)
          .execute();
      }
      // With the game as the key, a game has at most one pot.
      await schema
        .createTable("pots")
        .addColumn("gameId", "text", (column) => column.primaryKey())
        .addColumn("status", "text", (column) => column.notNull())
        .addColumn("outcome", "text")
        .addColumn("reason", "text")
        .addColumn("spawnRefundsAt", "bigint")
        .execute();
    },
  },
  "004 public matches": {
    async up(database: Kysely<unknown>) {
      const { schema } = database;
      // A column added to a table with rows must accept null or have a default. Matches from
      // before this step get null.
      await schema.alterTable("matches").addColumn("openLobby", "text").execute();
      await schema
        .createTable("flares")
        .addColumn("accountId", "text", (column) =>
          column.notNull().references("accounts.id").onDelete("cascade"),
        )
        .addColumn("flare", "text", (column) => column.notNull())
        .addPrimaryKeyConstraint("flaresKey", ["accountId", "flare"])
        .execute();
      // The key allows one report per reporter, game and target, so a second one conflicts even if
      // its reason differs.
      await schema
        .createTable("nameReports")
        .addColumn("reporterId", "text", (column) => column.notNull())
        .addColumn("gameId", "text", (column) => column.notNull())
        .addColumn("targetId", "text", (column) => column.notNull())
        .addColumn("name", "text", (column) => column.notNull())
        .addColumn("reason", "text", (column) => column.notNull())
        .addColumn("details", "text", (column) => column.notNull())
        .addColumn("createdAt", "bigint", (column) => column.notNull())
        .addPrimaryKeyConstraint("nameReportsKey", ["reporterId", "gameId", "targetId"])
        .execute();
    },
  },
  "005 accounts, shop and profiles": accountMigration,
  "007 tutorials": tutorialMigration,
  "008 competition": competitionMigration,
  "009 event badges": eventBadgeMigration,
  "010 what is over": {
    async up(database: Kysely<unknown>) {
      const { schema } = database;
      await schema.alterTable("matches").addColumn("openLobbySeenAt", "bigint").execute();
      // Lets old records be found by their age without reading through the whole table and its
      // large `record` values.
      await schema.createIndex("recordsByAge").on("gameRecords").column("createdAt").execute();
    },
  },
  "011 wrong codes": wrongCodeMigration,
  "012 lists in their order": listMigration,
  "013 names that look the same": nameKeyMigration,
  "014 seeds of victories": soloSeedMigration,
  "015 shares of the archive": {
    // The type names `matches` because this step also changes rows, not just the schema. It can
    // run twice on the same data: the table is created only if it is lacking, and the update skips
    // states that are already emptied.
    async up(database: Kysely<Pick<Tables, "matches">>) {
      await database.schema
        .createTable("archiveShares")
        // See `soloSeedMigration`.
        .ifNotExists()
        .addColumn("day", "integer", (column) => column.notNull())
        .addColumn("owner", "text", (column) => column.notNull())
        .addColumn("bytes", "bigint", (column) => column.notNull())
        .addPrimaryKeyConstraint("archiveSharesKey", ["day", "owner"])
        .execute();
      // From now on, the state of a match is deleted when the match ends.
      await database
        .updateTable("matches")
        .set({ state: "" })
        .where("endedAt", "is not", null)
        .where("state", "<>", "")
        .execute();
    },
  },
  "016 time of the last turn": {
    // Nothing is filled in for existing matches, so readers must expect null.
    async up(database: Kysely<unknown>) {
      await database.schema.alterTable("matches").addColumn("lastTurnAt", "bigint").execute();
    },
  },
  "017 pages of duelists": duelPageMigration,
};
