/*
 * Adds up what each player earns in an event, one row for each pair of event and player, and works
 * out ranks from these rows when they are read. Writing goes through `add`, in which a match and
 * its points are stored in one transaction. Reading starts from one shared query that leaves out
 * closed accounts, so pages, single entries and the list of winners agree on who takes part. A
 * page gets its ranks from row positions, while a single entry counts the players ahead of it.
 */
import type { Selectable } from "kysely";
import type { DuelParticipant } from "../../protocol/services/duels";
import type { EventLeaderboardEntry } from "../../protocol/services/events";
import { accountsOf } from "../boards/accountsOf";
import { closedAccounts } from "../boards/closedAccounts";
import { countOnce } from "../boards/countOnce";
import { participants } from "../boards/participants";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import { PointCounts } from "./PointCounts";
import type { Score } from "./scoreMatch";

type Standing = Selectable<Tables["eventStandings"]>;

/** The players' points in each event. Guests have none. */
export class EventStandings {
  /**
   * The descending order matters: `above` takes the last of the counts above a score as the
   * nearest one.
   */
  private readonly pointCounts = new PointCounts((eventId) =>
    this.standings(eventId)
      .select(({ fn }) => ["points", fn.countAll<number>().as("players")])
      .groupBy("points")
      .orderBy("points", "desc")
      .execute(),
  );

  constructor(private readonly database: Database) {}

  /** Counts each match once. `id` is the player's persistent id. */
  async add(
    eventId: string,
    gameId: string,
    scores: readonly (Score & { id: string })[],
  ): Promise<void> {
    // The mark that a match was counted and its points belong to one transaction. If an insert
    // fails, neither stays, and the match can be added again.
    await this.database.transaction().execute(async (transaction) => {
      // The key contains the event, so one match can still count for two events that run at the
      // same time.
      if (!(await countOnce(transaction, gameId, `event ${eventId}`))) return;
      const accounts = await accountsOf(
        transaction,
        scores.map(({ id }) => id),
      );
      const scoredAt = Date.now();
      // Players without an account are dropped here. The persistent `id` is taken out of the score
      // because the row stores the account's `playerId` instead.
      const rows = scores.flatMap(({ id, ...score }) => {
        const playerId = accounts.get(id);
        return playerId ? [{ eventId, playerId, scoredAt, ...score }] : [];
      });
      // All transactions lock rows in the same order, to avoid deadlocks.
      rows.sort((a, b) => (a.playerId < b.playerId ? -1 : 1));
      for (const row of rows) {
        await transaction
          .insertInto("eventStandings")
          .values(row)
          .onConflict((conflict) =>
            conflict.columns(["eventId", "playerId"]).doUpdateSet(({ eb, ref }) => {
              // The database adds to the value it holds, so two matches that end together can't
              // overwrite each other's points.
              const plus = (column: keyof Score) =>
                eb(ref(`eventStandings.${column}`), "+", row[column]);
              return {
                scoredAt,
                points: plus("points"),
                wins: plus("wins"),
                secondPlaces: plus("secondPlaces"),
                thirdPlaces: plus("thirdPlaces"),
                eliminations: plus("eliminations"),
                survivalMinutes: plus("survivalMinutes"),
              };
            }),
          )
          .execute();
      }
    });
  }

  /** The accounts with most points, the best first. */
  async best(eventId: string, count: number): Promise<string[]> {
    const rows = await this.ranked(eventId).limit(count).execute();
    return rows.map(({ playerId }) => playerId);
  }

  /**
   * `offset` counts from 0. With an offset of 1 and a limit of 1, two rows are read from position
   * 0; the first only supplies its points, and the second is returned with rank 2.
   */
  async page(eventId: string, offset: number, limit: number): Promise<EventLeaderboardEntry[]> {
    // The page's first entry also needs the points of the player before it.
    const first = Math.max(0, offset - 1);
    const rows = await this.ranked(eventId)
      .limit(limit + offset - first)
      .offset(first)
      .execute();
    const players = await participants(
      this.database,
      rows.map(({ playerId }) => playerId),
    );
    // A row without a participant is left out but keeps its place, so the ranks after it don't
    // shift. The first player of the event has no row before it, and so gets no next points.
    return rows.flatMap((row, index) => {
      const player = players.get(row.playerId);
      const place = first + index;
      if (!player || place < offset) return [];
      return entryOf(row, player, place + 1, rows[index - 1]?.points);
    });
  }

  /** Undefined for a player without points. */
  async entry(eventId: string, playerId: string): Promise<EventLeaderboardEntry | undefined> {
    const own = await this.standings(eventId)
      .selectAll()
      .where("playerId", "=", playerId)
      .executeTakeFirst();
    const player = own && (await participants(this.database, [playerId])).get(playerId);
    if (!player) return undefined;
    const { points, scoredAt } = own;
    // These counts may be up to 30 seconds old, which spares the database a full count for each
    // request.
    const above = await this.pointCounts.above(eventId, points);
    // Counts the players with equal points who come first. The conditions mirror the order in
    // `ranked`, and both have to change together, or an entry would show another rank than the
    // page.
    const { earlier } = await this.standings(eventId)
      .select(({ fn }) => fn.countAll<number>().as("earlier"))
      .where("points", "=", points)
      .where(({ eb, and, or }) =>
        or([
          eb("scoredAt", "<", scoredAt),
          and([eb("scoredAt", "=", scoredAt), eb("playerId", "<", playerId)]),
        ]),
      )
      .executeTakeFirstOrThrow();
    // With two players above and one earlier at the same points, the rank is 2 + 1 + 1 = 4. The
    // next rank is then held at equal points, so one more point is enough.
    return entryOf(own, player, above.players + earlier + 1, earlier > 0 ? points : above.next);
  }

  private standings(eventId: string) {
    return this.database
      .selectFrom("eventStandings")
      .where("eventId", "=", eventId)
      .where("playerId", "not in", closedAccounts(this.database));
  }

  /** The best first. Of players with the same points, the first to reach them. */
  private ranked(eventId: string) {
    // The player's id settles what is still equal, so that consecutive pages neither repeat nor
    // skip a player.
    return this.standings(eventId)
      .selectAll()
      .orderBy("points", "desc")
      .orderBy("scoredAt")
      .orderBy("playerId");
  }
}

/**
 * For 70 points below a player with 260, 260 - 70 + 1 = 191 points are missing, and the progress
 * is 70 / 261, about 0.27. Without a player ahead, both fields are left out.
 */
function entryOf(
  { points, wins, secondPlaces, thirdPlaces, eliminations, survivalMinutes }: Standing,
  { publicId, displayName }: DuelParticipant,
  rank: number,
  nextPoints: number | undefined,
): EventLeaderboardEntry {
  return {
    rank,
    points,
    ...(nextPoints !== undefined && {
      // Equal points are not enough for a better rank.
      pointsToNextRank: nextPoints - points + 1,
      progressToNextRank: points / (nextPoints + 1),
    }),
    wins,
    secondPlaces,
    thirdPlaces,
    eliminations,
    survivalMinutes,
    public_id: publicId,
    username: displayName,
  };
}
