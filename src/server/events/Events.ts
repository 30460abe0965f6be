/*
 * Runs the events that the operator plans by hand: it adds decided matches to the standings,
 * answers the pages' questions, and pays coins and badges after the end. Recording, showing and
 * paying all start from `list`, which joins the planned events with the table of rewarded ones and
 * derives each status from the clock. No status is stored, so a change in the file takes effect at
 * the next call. The row in `rewardedEvents` is what keeps an event from being paid twice.
 */
import type { Selectable } from "kysely";
import type {
  ActiveEventsResponse,
  EventLeaderboardResponse,
  EventStatus,
  EventSummary,
} from "../../protocol/services/events";
import { book } from "../coins/Ledger";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import type { Log } from "../Log";
import type { DecidedMatch } from "../matches/DecidedMatch";
import { RepeatedTask } from "../RepeatedTask";
import { EventStandings } from "./EventStandings";
import type { HandwrittenList } from "./HandwrittenList";
import { type PlannedEvent, statusOf } from "./PlannedEvent";
import { scoreMatch } from "./scoreMatch";

/**
 * Nothing signals the end of an event, since its status follows from the clock, so the task has to
 * look again and again.
 */
const checkEveryMs = 10_000;
/** Rewards are final, so the operator gets this time to correct a mistyped end. */
const correctionMs = 600_000;

/** Rewards one of the best players of an event. */
export type EventBadge = Selectable<Tables["eventBadges"]>;

/** An event as the page receives it. */
type ListedEvent = PlannedEvent & { slug: string; status: EventStatus };

/** During an event, matches of one tier bring points. At its end, the best players get coins. */
export class Events {
  private readonly task: RepeatedTask;
  private readonly standings: EventStandings;

  constructor(
    private readonly database: Database,
    private readonly planned: HandwrittenList<PlannedEvent>,
    private readonly log: Log,
  ) {
    this.standings = new EventStandings(database);
    this.task = new RepeatedTask(
      checkEveryMs,
      () => this.payRewards(),
      (error) => log.error("event rewards could not be paid", {}, error),
    );
  }

  start(): void {
    this.task.wake();
  }

  stop(): Promise<void> {
    return this.task.stop();
  }

  /** Standings are final when an event ends, so a match has to be decided by then. */
  async record(match: DecidedMatch): Promise<void> {
    // Guests are still among these scores; `add` drops them.
    const scores = match.players.map((player) => ({ id: player.playerId, ...scoreMatch(player) }));
    // A match counts for each live event of its tier, also when several overlap. A result that is
    // published again changes nothing, since the standings count it once for each event.
    for (const event of await this.list()) {
      if (event.tier === match.publicGameType && event.status === "live") {
        await this.standings.add(event.id, match.gameID, scores);
      }
    }
  }

  /**
   * Without a `playerId`, the summaries contain no rank or points.
   */
  async active(playerId?: string): Promise<ActiveEventsResponse> {
    const events = await this.list();
    // If several events are live, the first in the file is shown.
    const running = events.find(({ status }) => status === "live");
    const coming = events
      .filter(({ status }) => status === "scheduled")
      .sort((a, b) => Date.parse(a.startsAt) - Date.parse(b.startsAt));
    // Locked events are included, so that an event stays visible between its end and its rewards.
    const over = events
      .filter(({ status }) => status === "locked" || status === "rewarded")
      .sort((a, b) => Date.parse(b.endsAt) - Date.parse(a.endsAt));
    const summary = (event: ListedEvent | undefined) =>
      event ? this.summary(event, playerId) : null;
    return {
      event: await summary(running),
      scheduled: await summary(coming[0]),
      recent: await summary(over[0]),
    };
  }

  /** Undefined when there is no such event. */
  async leaderboard(
    eventId: string,
    offset: number,
    limit: number,
    playerId?: string,
  ): Promise<EventLeaderboardResponse | undefined> {
    // Looking the event up in `list` means that one left out there has no leaderboard either.
    const event = (await this.list()).find(({ id }) => id === eventId);
    if (!event) return undefined;
    return {
      event,
      entries: await this.standings.page(eventId, offset, limit),
      currentUserEntry: playerId ? await this.standings.entry(eventId, playerId) : undefined,
    };
  }

  /** The latest first. */
  badgesOf(playerId: string): Promise<EventBadge[]> {
    return this.database
      .selectFrom("eventBadges")
      .selectAll()
      .where("playerId", "=", playerId)
      .orderBy("earnedAt", "desc")
      .execute();
  }

  /** Rewards each event once, even when several processes try at the same moment. */
  private async payRewards(): Promise<void> {
    const now = Date.now();
    for (const event of await this.list()) {
      const { id: eventId, titleEn, titleFa, endsAt, rewardConfig, status } = event;
      // The wait starts at the end of the event or at the last change of the file, whichever is
      // later. For an event that ends at 12:00 and a file changed at 12:05, rewards are due from
      // 12:15. A change to another entry postpones them too. `list` has just read the file, so
      // `changedAt` is current.
      const finalSince = Math.max(Date.parse(endsAt), this.planned.changedAt);
      // "locked" means over but not yet rewarded.
      if (status !== "locked" || now < finalSince + correctionMs) continue;
      const coins = new Map(rewardConfig?.top.map(({ rank, coins }) => [rank, coins]));
      const badgeCount = rewardConfig?.badgeTopN ?? 0;
      // Reads down to the lowest rank that gets something: prizes for ranks 1 and 10 need ten
      // players, even with one badge. The minimum of 1 keeps the check for an empty result
      // meaningful when an event has no prizes.
      const best = await this.standings.best(eventId, Math.max(1, badgeCount, ...coins.keys()));
      // The operator may have mistyped the times, and can still correct them.
      if (best.length === 0) continue;
      const badges = best.slice(0, badgeCount).map((playerId, index) => {
        return { eventId, playerId, place: index + 1, titleEn, titleFa, earnedAt: now };
      });
      // `place` counts from 0 and prize ranks from 1. Ranks without a prize are skipped, and
      // prizes without a player are not paid.
      const rewards = best.flatMap((playerId, place) => {
        const amount = coins.get(place + 1) ?? 0;
        return amount > 0 ? [{ playerId, amount, purpose: "reward" as const }] : [];
      });
      // The mark, the coins and the badges are stored together or not at all. After a failure the
      // event is still locked, so a later check can try again.
      const isFirst = await this.database.transaction().execute(async (transaction) => {
        // The insert decides which process pays. For a second one the conflict does nothing, the
        // number of rows is 0, and it leaves before booking any coins.
        const { numInsertedOrUpdatedRows } = await transaction
          .insertInto("rewardedEvents")
          .values({ eventId, rewardedAt: now })
          .onConflict((conflict) => conflict.column("eventId").doNothing())
          .executeTakeFirst();
        if (!numInsertedOrUpdatedRows) return false;
        await book(transaction, ...rewards);
        // An insert without rows would not be valid SQL.
        if (badges.length > 0) await transaction.insertInto("eventBadges").values(badges).execute();
        return true;
      });
      if (isFirst) this.log.info("event rewarded", { event: eventId, winners: rewards.length });
    }
  }

  /** Leaves out events with the id of an earlier one, whose points and rewards they would share. */
  private async list(): Promise<ListedEvent[]> {
    const planned = await this.planned.read();
    if (planned.length === 0) return [];
    const rows = await this.database.selectFrom("rewardedEvents").selectAll().execute();
    const rewardTimes = new Map(rows.map(({ eventId, rewardedAt }) => [eventId, rewardedAt]));
    return planned.flatMap((event) => {
      const { id, endsAt } = event;
      // If "cup" was paid yesterday and an entry with that id now ends tomorrow, the payment lies
      // before the end. It must belong to an earlier event, whose rows in the standings the new
      // one would inherit.
      const rewardedAt = rewardTimes.get(id);
      // An event is only rewarded after its end.
      if (rewardedAt !== undefined && rewardedAt < Date.parse(endsAt)) {
        this.log.errorOnce("event left out: an earlier event had the same id", {
          entry: id,
          endsAt,
        });
        return [];
      }
      return [{ ...event, slug: id, status: statusOf(event, rewardedAt !== undefined) }];
    });
  }

  private async summary(event: ListedEvent, playerId?: string): Promise<EventSummary> {
    const entry = playerId && (await this.standings.entry(event.id, playerId));
    // Rounds up, so 1.2 seconds are shown as 2 and the countdown reaches 0 only when the time has
    // come. Past times give 0.
    const secondsUntil = (time: string) =>
      Math.max(0, Math.ceil((Date.parse(time) - Date.now()) / 1000));
    return {
      ...event,
      live: event.status === "live",
      secondsRemaining: secondsUntil(event.endsAt),
      secondsUntilStart: secondsUntil(event.startsAt),
      ...(entry && {
        userRank: entry.rank,
        userPoints: entry.points,
        pointsToNextRank: entry.pointsToNextRank,
        progressToNextRank: entry.progressToNextRank,
      }),
    };
  }
}
