/*
 * Declares the row types of the competition tables and the migrations that create them in
 * PostgreSQL. The interface shows the tables as they are after all three migrations, so
 * `duelists`, which the first creates and the second drops, is missing from it. Nothing but care
 * keeps the types and the columns alike: the migrations work on `Kysely<unknown>`, so the compiler
 * does not compare them. No column references another table, so deleting an account or a match
 * leaves its rows here. The primary keys and the unique column carry the rules against duplicates.
 */
import type { Kysely, Migration } from "kysely";
import type { DuelChallengeStatus } from "../../protocol/services/duels";
import type { MatchmakingAssignmentStatus } from "../../protocol/services/matchmaking";

/** Tables about duels, ranked matches and events. Times are in milliseconds since the epoch. */
export interface CompetitionTables {
  /**
   * The columns beside `state` repeat no JSON parsing in queries: they can be filtered and
   * indexed, while `state` is plain text to PostgreSQL.
   */
  duels: {
    id: string;
    challengerId: string;
    challengeeId: string;
    status: DuelChallengeStatus;
    /** Keeps players from opening the same duel twice. */
    openKey: string | null;
    /** The match that a rematch follows. */
    rematchOf: string | null;
    expiresAt: number;
    /** Rises by 1 with every change. */
    revision: number;
    updatedAt: number;
    /** A `Duel`, as JSON. */
    state: string;
  };
  /** The open pages of signed-in players, to find out who can play a duel now. */
  duelPages: { playerId: string; pageId: string; isInMatch: number; seenAt: number };
  searches: {
    id: string;
    playerId: string;
    rating: number;
    status: MatchmakingAssignmentStatus["status"];
    /** The search of the opponent. */
    partnerId: string | null;
    offerExpiresAt: number | null;
    gameId: string | null;
    createdAt: number;
    /** When the player's socket was last known to be open. */
    seenAt: number;
  };
  /**
   * A player has one row for each board. `rating` may have a fraction, but the two counts must be
   * whole numbers, since their columns are integers.
   */
  standings: { board: string; playerId: string; rating: number; wins: number; losses: number };
  /** Matches that have changed a leaderboard. None may change it twice. */
  countedMatches: { gameId: string; board: string };
  /**
   * All counts here, `survivalMinutes` included, are integer columns, so a fraction must be
   * rounded before it is stored.
   */
  eventStandings: {
    eventId: string;
    playerId: string;
    points: number;
    wins: number;
    secondPlaces: number;
    thirdPlaces: number;
    eliminations: number;
    survivalMinutes: number;
    /** Of players with equal points, the one who had them first ranks higher. */
    scoredAt: number;
  };
  rewardedEvents: { eventId: string; rewardedAt: number };
  /** Has the titles of the event, since the operator may remove old events from the list. */
  eventBadges: {
    eventId: string;
    playerId: string;
    place: number;
    titleEn: string;
    titleFa: string;
    earnedAt: number;
  };
}

/**
 * Must run before the other migrations, since `duelPageMigration` drops a table that this one
 * creates. There is no `down`, so Kysely cannot undo it. A database that has already run it does
 * not run it again, so later changes to the tables need a migration of their own.
 */
export const competitionMigration: Migration = {
  async up(database: Kysely<unknown>) {
    const { schema } = database;
    // `openKey` is unique but may be null. PostgreSQL treats nulls as distinct, so many duels can
    // have null, while a second row with the same key is rejected. A key becomes free again when
    // its row is set to null or deleted.
    await schema
      .createTable("duels")
      .addColumn("id", "text", (column) => column.primaryKey())
      .addColumn("challengerId", "text", (column) => column.notNull())
      .addColumn("challengeeId", "text", (column) => column.notNull())
      .addColumn("status", "text", (column) => column.notNull())
      .addColumn("openKey", "text", (column) => column.unique())
      .addColumn("rematchOf", "text")
      .addColumn("expiresAt", "bigint", (column) => column.notNull())
      .addColumn("revision", "integer", (column) => column.notNull())
      .addColumn("updatedAt", "bigint", (column) => column.notNull())
      .addColumn("state", "text", (column) => column.notNull())
      .execute();
    // The column name goes into the index name unchanged, as in `duelsBychallengerId`. Kysely
    // quotes names, so a later migration must spell it with the same capitals.
    for (const column of ["challengerId", "challengeeId", "status", "rematchOf", "updatedAt"]) {
      await schema.createIndex(`duelsBy${column}`).on("duels").column(column).execute();
    }
    await schema
      .createTable("duelists")
      .addColumn("playerId", "text", (column) => column.primaryKey())
      .addColumn("seenAt", "bigint", (column) => column.notNull())
      .execute();
    await schema
      .createTable("searches")
      .addColumn("id", "text", (column) => column.primaryKey())
      .addColumn("playerId", "text", (column) => column.notNull())
      .addColumn("rating", "double precision", (column) => column.notNull())
      .addColumn("status", "text", (column) => column.notNull())
      .addColumn("partnerId", "text")
      .addColumn("offerExpiresAt", "bigint")
      .addColumn("gameId", "text")
      .addColumn("createdAt", "bigint", (column) => column.notNull())
      .addColumn("seenAt", "bigint", (column) => column.notNull())
      .execute();
    for (const column of ["playerId", "status"]) {
      await schema.createIndex(`searchesBy${column}`).on("searches").column(column).execute();
    }
    await schema
      .createTable("standings")
      .addColumn("board", "text", (column) => column.notNull())
      .addColumn("playerId", "text", (column) => column.notNull())
      .addColumn("rating", "double precision", (column) => column.notNull())
      .addColumn("wins", "integer", (column) => column.notNull())
      .addColumn("losses", "integer", (column) => column.notNull())
      .addPrimaryKeyConstraint("standingsKey", ["board", "playerId"])
      .execute();
    // Serves the ranking of one board: its rows lie together, sorted by rating, and PostgreSQL can
    // read them from either end.
    await schema
      .createIndex("standingsByRating")
      .on("standings")
      .columns(["board", "rating"])
      .execute();
    // The key is the pair, so one match may count on two boards, but a second insertion for the
    // same board conflicts.
    await schema
      .createTable("countedMatches")
      .addColumn("gameId", "text", (column) => column.notNull())
      .addColumn("board", "text", (column) => column.notNull())
      .addPrimaryKeyConstraint("countedMatchesKey", ["gameId", "board"])
      .execute();
    await schema
      .createTable("eventStandings")
      .addColumn("eventId", "text", (column) => column.notNull())
      .addColumn("playerId", "text", (column) => column.notNull())
      .addColumn("points", "integer", (column) => column.notNull())
      .addColumn("wins", "integer", (column) => column.notNull())
      .addColumn("secondPlaces", "integer", (column) => column.notNull())
      .addColumn("thirdPlaces", "integer", (column) => column.notNull())
      .addColumn("eliminations", "integer", (column) => column.notNull())
      .addColumn("survivalMinutes", "integer", (column) => column.notNull())
      .addColumn("scoredAt", "bigint", (column) => column.notNull())
      .addPrimaryKeyConstraint("eventStandingsKey", ["eventId", "playerId"])
      .execute();
    // `scoredAt` is not in the index, so players with equal points still have to be sorted by it.
    await schema
      .createIndex("eventStandingsByPoints")
      .on("eventStandings")
      .columns(["eventId", "points"])
      .execute();
    // With the event as the key, a second insertion for the same event conflicts.
    await schema
      .createTable("rewardedEvents")
      .addColumn("eventId", "text", (column) => column.primaryKey())
      .addColumn("rewardedAt", "bigint", (column) => column.notNull())
      .execute();
  },
};

/**
 * Replaces one row per player with one row per open page.
 */
export const duelPageMigration: Migration = {
  async up(database: Kysely<unknown>) {
    const { schema } = database;
    // The old rows are not copied. They hold only a player and a time, which is too little to fill
    // `pageId` and `isInMatch`.
    await schema.dropTable("duelists").execute();
    // A player with two open pages has two rows, so one page can be updated or removed without
    // touching the other.
    await schema
      .createTable("duelPages")
      .addColumn("playerId", "text", (column) => column.notNull())
      .addColumn("pageId", "text", (column) => column.notNull())
      .addColumn("isInMatch", "integer", (column) => column.notNull())
      .addColumn("seenAt", "bigint", (column) => column.notNull())
      .addPrimaryKeyConstraint("duelPagesKey", ["playerId", "pageId"])
      .execute();
  },
};

export const eventBadgeMigration: Migration = {
  async up(database: Kysely<unknown>) {
    // The key starts with `playerId`, unlike that of `eventStandings`, so its index finds all
    // badges of one player. It also allows a player only one badge for each event.
    await database.schema
      .createTable("eventBadges")
      .addColumn("playerId", "text", (column) => column.notNull())
      .addColumn("eventId", "text", (column) => column.notNull())
      .addColumn("place", "integer", (column) => column.notNull())
      .addColumn("titleEn", "text", (column) => column.notNull())
      .addColumn("titleFa", "text", (column) => column.notNull())
      .addColumn("earnedAt", "bigint", (column) => column.notNull())
      .addPrimaryKeyConstraint("eventBadgesKey", ["playerId", "eventId"])
      .execute();
  },
};
