import { type Kysely, type Migration, sql } from "kysely";
import type { GameMapType } from "../../protocol/maps";
import { stringHash } from "../../protocol/textHash";
import type { Tables } from "./Tables";

/** Tables about players. Times are in milliseconds since the epoch; a flag is 0 or 1. */
export interface AccountTables {
  /** The latest sign-in code of each phone. */
  signInCodes: {
    phone: string;
    hash: Uint8Array;
    sentAt: number;
    expiresAt: number;
  };
  /** Requests for codes and wrong codes, which are limited. */
  codeRequests: {
    kind: "request" | "wrongCode";
    phone: string;
    /** An IP address. */
    line: string;
    requestedAt: number;
  };
  loginTokens: { hash: Uint8Array; accountId: string; expiresAt: number };
  /** Guests who have signed in to an account. */
  formerGuests: {
    guestId: string;
    accountId: string;
    /** Free coins of the guest that the account does not get, since it has had its own. */
    withheld: number;
  };
  inviteCodes: { accountId: string; code: string };
  invitations: { inviteeId: string; inviterId: string; createdAt: number };
  purchases: {
    accountId: string;
    flare: string;
    coins: number;
    idempotencyKey: string;
    createdAt: number;
  };
  payments: {
    id: string;
    accountId: string;
    /** The payment gateway, or the app shop of a phone. */
    road: string;
    status: "open" | "paid" | "failed";
    /** 0 when the player buys a cosmetic. */
    coins: number;
    flare: string | null;
    /** The text that the buyer sees. */
    price: string;
    /** Whether the buyer pays in a browser without being signed in there. */
    isElsewhere: number;
    createdAt: number;
  };
  /** The cosmetics that a player's profile shows. */
  featuredLooks: { accountId: string; pattern: string | null; flag: string | null };
  matchResults: {
    gameId: string;
    playerId: string;
    tier: string;
    hasWon: number;
    decidedAt: number;
  };
  soloWins: {
    gameId: string;
    playerId: string;
    gameMap: GameMapType;
    difficulty: string;
    /** Null until a replay has confirmed the victory. */
    provenAt: number | null;
  };
  /**
   * One row for each victory that an account or a guest has sent in. Another record with the same
   * seed and map can be the same match under another id.
   */
  soloSeeds: { seed: number; gameMap: GameMapType };
}

export const accountMigration: Migration = {
  async up(database: Kysely<unknown>) {
    const { schema } = database;
    const accountTable = (name: string) =>
      schema
        .createTable(name)
        .addColumn("accountId", "text", (column) =>
          column.notNull().references("accounts.id").onDelete("cascade"),
        );

    await schema
      .createTable("signInCodes")
      .addColumn("phone", "text", (column) => column.primaryKey())
      .addColumn("hash", "bytea", (column) => column.notNull())
      .addColumn("tries", "integer", (column) => column.notNull())
      .addColumn("sentAt", "bigint", (column) => column.notNull())
      .addColumn("expiresAt", "bigint", (column) => column.notNull())
      .execute();
    await schema
      .createTable("codeRequests")
      .addColumn("phone", "text", (column) => column.notNull())
      .addColumn("line", "text", (column) => column.notNull())
      .addColumn("requestedAt", "bigint", (column) => column.notNull())
      .execute();
    for (const column of ["phone", "line"]) {
      await schema
        .createIndex(`codeRequestsBy${column}`)
        .on("codeRequests")
        .columns([column, "requestedAt"])
        .execute();
    }
    await accountTable("loginTokens")
      .addColumn("hash", "bytea", (column) => column.primaryKey())
      .addColumn("expiresAt", "bigint", (column) => column.notNull())
      .execute();
    await accountTable("formerGuests")
      .addColumn("guestId", "text", (column) => column.primaryKey())
      .addColumn("withheld", "bigint", (column) => column.notNull().check(sql`withheld >= 0`))
      .execute();
    await schema
      .createIndex("formerGuestsOfAccount")
      .on("formerGuests")
      .column("accountId")
      .execute();
    await accountTable("inviteCodes")
      .addColumn("code", "text", (column) => column.notNull().unique())
      .addPrimaryKeyConstraint("inviteCodesKey", ["accountId"])
      .execute();
    await schema
      .createTable("invitations")
      .addColumn("inviteeId", "text", (column) => column.primaryKey())
      .addColumn("inviterId", "text", (column) => column.notNull())
      .addColumn("createdAt", "bigint", (column) => column.notNull())
      .execute();

    await accountTable("purchases")
      .addColumn("flare", "text", (column) => column.notNull())
      .addColumn("coins", "bigint", (column) => column.notNull())
      .addColumn("idempotencyKey", "text", (column) => column.notNull())
      .addColumn("createdAt", "bigint", (column) => column.notNull())
      .addPrimaryKeyConstraint("purchasesKey", ["accountId", "flare"])
      .execute();
    await schema
      .createTable("payments")
      .addColumn("id", "text", (column) => column.primaryKey())
      .addColumn("accountId", "text", (column) => column.notNull())
      .addColumn("road", "text", (column) => column.notNull())
      .addColumn("status", "text", (column) => column.notNull())
      .addColumn("coins", "bigint", (column) => column.notNull())
      .addColumn("flare", "text")
      .addColumn("price", "text", (column) => column.notNull())
      .addColumn("isElsewhere", "integer", (column) => column.notNull())
      .addColumn("createdAt", "bigint", (column) => column.notNull())
      .execute();
    await schema.createIndex("paymentsOfAccount").on("payments").column("accountId").execute();

    await accountTable("featuredLooks")
      .addColumn("pattern", "text")
      .addColumn("flag", "text")
      .addPrimaryKeyConstraint("featuredLooksKey", ["accountId"])
      .execute();
    await schema
      .createTable("matchResults")
      .addColumn("gameId", "text", (column) => column.notNull())
      .addColumn("playerId", "text", (column) => column.notNull())
      .addColumn("tier", "text", (column) => column.notNull())
      .addColumn("hasWon", "integer", (column) => column.notNull())
      .addColumn("decidedAt", "bigint", (column) => column.notNull())
      .addPrimaryKeyConstraint("matchResultsKey", ["gameId", "playerId"])
      .execute();
    await schema
      .createTable("soloWins")
      .addColumn("gameId", "text", (column) => column.primaryKey())
      .addColumn("playerId", "text", (column) => column.notNull())
      .addColumn("gameMap", "text", (column) => column.notNull())
      .addColumn("difficulty", "text", (column) => column.notNull())
      .addColumn("provenAt", "bigint")
      .execute();
    for (const table of ["matchResults", "soloWins"]) {
      await schema.createIndex(`${table}OfPlayer`).on(table).column("playerId").execute();
    }
  },
};

export const wrongCodeMigration: Migration = {
  async up({ schema }: Kysely<unknown>) {
    await schema.alterTable("signInCodes").dropColumn("tries").execute();
    await schema
      .alterTable("codeRequests")
      .addColumn("kind", "text", (column) => column.notNull().defaultTo("request"))
      .execute();
  },
};

/** Arabic characters and the Persian ones that look the same. The first only stretches a word. */
const lookalikes = [
  ["\u0640", ""],
  ["\u064a", "\u06cc"],
  ["\u0649", "\u06cc"],
  ["\u0643", "\u06a9"],
  ...Array.from("٠١٢٣٤٥٦٧٨٩", (digit, i) => [digit, "۰۱۲۳۴۵۶۷۸۹"[i]]),
];

export const nameKeyMigration: Migration = {
  async up(database: Kysely<Pick<Tables, "accounts">>) {
    const newKey = lookalikes.reduce(
      (key, [from, to]) => sql<string>`replace(${key}, ${sql.lit(from)}, ${sql.lit(to)})`,
      sql<string>`${sql.ref("nameKey")}`,
    );
    // Of accounts whose new keys are equal, only the oldest keeps its key.
    const ranked = database
      .selectFrom("accounts")
      .select([
        "id",
        sql<number>`row_number() over (partition by ${newKey} order by ${sql.ref("createdAt")}, id)`.as(
          "place",
        ),
      ])
      .where("nameKey", "is not", null);
    await database
      .updateTable("accounts")
      .set({ nameKey: null })
      .where("id", "in", (query) =>
        query.selectFrom(ranked.as("ranked")).select("id").where("place", ">", 1),
      )
      .execute();
    await database
      .updateTable("accounts")
      .set({ nameKey: newKey })
      .where("nameKey", "<>", newKey)
      .execute();
  },
};

const winsPerPage = 1000;

export const soloSeedMigration: Migration = {
  async up(database: Kysely<Pick<AccountTables, "soloWins" | "soloSeeds">>) {
    await database.schema
      .createTable("soloSeeds")
      // Builds that did not migrate in a transaction could be interrupted after this step.
      .ifNotExists()
      .addColumn("seed", "bigint", (column) => column.notNull())
      .addColumn("gameMap", "text", (column) => column.notNull())
      .addPrimaryKeyConstraint("soloSeedsKey", ["seed", "gameMap"])
      .execute();
    let last = "";
    for (;;) {
      const wins = await database
        .selectFrom("soloWins")
        .select(["gameId", "gameMap"])
        .where("gameId", ">", last)
        .orderBy("gameId")
        .limit(winsPerPage)
        .execute();
      if (wins.length === 0) return;
      last = wins[wins.length - 1].gameId;
      await database
        .insertInto("soloSeeds")
        .values(wins.map(({ gameId, gameMap }) => ({ seed: stringHash(gameId), gameMap })))
        .onConflict((conflict) => conflict.doNothing())
        .execute();
    }
  },
};
