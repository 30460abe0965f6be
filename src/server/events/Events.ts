import type { Selectable } from "kysely";
import type {
  ActiveEventsResponse,
  EventLeaderboardResponse,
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
import { isRunning, type PlannedEvent, statusOf } from "./PlannedEvent";
import { scoreMatch } from "./scoreMatch";

const checkEveryMs = 10_000;

/** Rewards one of the best players of an event. */
export type EventBadge = Selectable<Tables["eventBadges"]>;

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
    const scores = match.players.map((player) => ({ id: player.playerId, ...scoreMatch(player) }));
    for (const event of await this.planned.read()) {
      if (event.tier === match.publicGameType && isRunning(event)) {
        await this.standings.add(event.id, match.gameID, scores);
      }
    }
  }

  async active(playerId?: string): Promise<ActiveEventsResponse> {
    const events = [...(await this.planned.read())];
    const now = Date.now();
    const running = events.filter((event) => isRunning(event));
    const coming = events
      .filter(({ startsAt }) => Date.parse(startsAt) > now)
      .sort((a, b) => Date.parse(a.startsAt) - Date.parse(b.startsAt));
    const over = events
      .filter(({ endsAt }) => Date.parse(endsAt) <= now)
      .sort((a, b) => Date.parse(b.endsAt) - Date.parse(a.endsAt));
    const summary = (event: PlannedEvent | undefined) =>
      event ? this.summary(event, playerId) : null;
    return {
      event: await summary(running[0]),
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
    const event = (await this.planned.read()).find(({ id }) => id === eventId);
    if (!event) return undefined;
    return {
      event: await this.facts(event),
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
    for (const event of await this.planned.read()) {
      const { id: eventId, titleEn, titleFa, endsAt, rewardConfig } = event;
      if (Date.parse(endsAt) > now || (await this.isRewarded(eventId))) continue;
      const coins = new Map(rewardConfig?.top.map(({ rank, coins }) => [rank, coins]));
      const badgeCount = rewardConfig?.badgeTopN ?? 0;
      const best = await this.standings.best(eventId, Math.max(1, badgeCount, ...coins.keys()));
      // The operator may have mistyped the times, and can still correct them.
      if (best.length === 0) continue;
      const badges = best.slice(0, badgeCount).map((playerId, index) => {
        return { eventId, playerId, place: index + 1, titleEn, titleFa, earnedAt: now };
      });
      const rewards = best.flatMap((playerId, place) => {
        const amount = Math.floor(coins.get(place + 1) ?? 0);
        return amount > 0 ? [{ playerId, amount, purpose: "reward" as const }] : [];
      });
      // All transactions lock wallets in the same order, to avoid deadlocks.
      rewards.sort((a, b) => (a.playerId < b.playerId ? -1 : 1));
      const isFirst = await this.database.transaction().execute(async (transaction) => {
        const { numInsertedOrUpdatedRows } = await transaction
          .insertInto("rewardedEvents")
          .values({ eventId, rewardedAt: now })
          .onConflict((conflict) => conflict.column("eventId").doNothing())
          .executeTakeFirst();
        if (!numInsertedOrUpdatedRows) return false;
        for (const reward of rewards) await book(transaction, reward);
        if (badges.length > 0) await transaction.insertInto("eventBadges").values(badges).execute();
        return true;
      });
      if (isFirst) this.log.info("event rewarded", { event: eventId, winners: rewards.length });
    }
  }

  private async isRewarded(eventId: string): Promise<boolean> {
    const found = await this.database
      .selectFrom("rewardedEvents")
      .select("eventId")
      .where("eventId", "=", eventId)
      .executeTakeFirst();
    return found !== undefined;
  }

  private async facts(event: PlannedEvent) {
    const status = statusOf(event, await this.isRewarded(event.id));
    return { ...event, slug: event.id, status };
  }

  private async summary(event: PlannedEvent, playerId?: string): Promise<EventSummary> {
    const entry = playerId && (await this.standings.entry(event.id, playerId));
    const secondsUntil = (time: string) =>
      Math.max(0, Math.ceil((Date.parse(time) - Date.now()) / 1000));
    return {
      ...(await this.facts(event)),
      live: isRunning(event),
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
