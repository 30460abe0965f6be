import type { Selectable } from "kysely";
import type { EventLeaderboardEntry } from "../../protocol/services/events";
import { accountsOf } from "../boards/accountsOf";
import { countOnce } from "../boards/countOnce";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import type { Score } from "./scoreMatch";

type Standing = Selectable<Tables["eventStandings"]>;

/** Where the players of each event stand. Only accounts do. */
export class EventStandings {
  constructor(private readonly database: Database) {}

  /** Once for every match. Players go by their persistent ids. */
  async add(
    eventId: string,
    gameId: string,
    scores: readonly (Score & { id: string })[],
  ): Promise<void> {
    await this.database.transaction().execute(async (transaction) => {
      if (!(await countOnce(transaction, gameId, `event ${eventId}`))) return;
      const accounts = await accountsOf(
        transaction,
        scores.map(({ id }) => id),
      );
      const scoredAt = Date.now();
      const rows = scores.flatMap(({ id, ...score }) => {
        const playerId = accounts.get(id);
        return playerId ? [{ eventId, playerId, scoredAt, ...score }] : [];
      });
      // All take the rows in the same order, or two matches could wait for each other.
      rows.sort((a, b) => (a.playerId < b.playerId ? -1 : 1));
      for (const row of rows) {
        await transaction
          .insertInto("eventStandings")
          .values(row)
          .onConflict((conflict) =>
            conflict.columns(["eventId", "playerId"]).doUpdateSet(({ eb, ref }) => {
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

  async page(eventId: string, offset: number, limit: number): Promise<EventLeaderboardEntry[]> {
    // The one before the first tells how far that one has to go.
    const first = Math.max(0, offset - 1);
    const rows = await this.ranked(eventId)
      .limit(limit + offset - first)
      .offset(first)
      .execute();
    const entries = rows.map((row, place) => entryOf(row, first + place + 1, rows[place - 1]));
    return entries.slice(offset - first);
  }

  /** Undefined for who has no points. */
  async entry(eventId: string, playerId: string): Promise<EventLeaderboardEntry | undefined> {
    const own = await this.ranked(eventId).where("playerId", "=", playerId).executeTakeFirst();
    if (!own) return undefined;
    const { points, scoredAt } = own;
    const { better } = await this.standings(eventId)
      .select(({ fn }) => fn.countAll().as("better"))
      .where(({ eb, and, or }) =>
        or([
          eb("points", ">", points),
          and([eb("points", "=", points), eb("scoredAt", "<", scoredAt)]),
          and([
            eb("points", "=", points),
            eb("scoredAt", "=", scoredAt),
            eb("playerId", "<", playerId),
          ]),
        ]),
      )
      .executeTakeFirstOrThrow();
    const place = Number(better);
    const next =
      place > 0
        ? await this.ranked(eventId)
            .offset(place - 1)
            .limit(1)
            .execute()
        : [];
    return entryOf(own, place + 1, next[0]);
  }

  private standings(eventId: string) {
    return this.database
      .selectFrom("eventStandings")
      .innerJoin("accounts", "accounts.id", "eventStandings.playerId")
      .where("eventId", "=", eventId)
      .where("isDisabled", "=", 0);
  }

  /** The best first; of two with the same points, the one who had them first. */
  private ranked(eventId: string) {
    return this.standings(eventId)
      .selectAll("eventStandings")
      .select(["publicId", "displayName"])
      .orderBy("points", "desc")
      .orderBy("scoredAt")
      .orderBy("playerId");
  }
}

function entryOf(
  standing: Standing & { publicId: string; displayName: string | null },
  rank: number,
  next: Standing | undefined,
): EventLeaderboardEntry {
  const { publicId, displayName, points, wins, secondPlaces, thirdPlaces } = standing;
  const { eliminations, survivalMinutes } = standing;
  return {
    rank,
    points,
    // Whoever has as many has to be overtaken, too.
    pointsToNextRank: next && next.points - points + 1,
    progressToNextRank: next && points / (next.points + 1),
    wins,
    secondPlaces,
    thirdPlaces,
    eliminations,
    survivalMinutes,
    public_id: publicId,
    username: displayName ?? publicId,
  };
}
