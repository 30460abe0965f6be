/*
 * Turns the logged records of a match into the lines that concern one player. Each `update`
 * fetches the records since the last one, adds due renewal prompts, lets the functions of
 * `eventLines` translate record after record, and then drops lines that are over. Records also
 * remove lines, for example when a request is answered, so the order in which the types are read
 * matters. The caller learns how many lines are new and the latest recent income.
 */
import { GameUpdateType, type UpdateOf } from "../../../protocol/match/gameUpdates";
import { MessageType } from "../../../protocol/vocabulary";
import type { MatchContext } from "../../session/MatchContext";
import type { PlayerView } from "../../session/view/PlayerView";
import type { LoggedTick, LoggedUpdates, News } from "../../session/view/RecordLog";
import type { EventEntry } from "./EventEntry";
import {
  allianceReplyLine,
  allianceRequestLine,
  brokenAllianceLine,
  chatLine,
  displayEventLine,
  type EventLine,
  type EventReader,
  emojiLine,
  expiredAllianceLine,
  incomingUnitLine,
  isAddressed,
  renewalLine,
  targetLine,
} from "./eventLines";

/**
 * When there are more, those added first are dropped.
 */
const MAX_LINES = 30;
/**
 * In ticks, for lines that don't set a duration.
 */
const DEFAULT_DURATION = 600;
/** Older income isn't shown. After a rejoin, the feed also reads events from long ago. */
const MAX_INCOME_AGE_TICKS = 50;

/** What has changed with an update. */
interface FeedUpdate {
  /** The number of new lines. */
  lines: number;
  /** The latest income, if there was any. */
  gold?: bigint;
}

/** The events of one match that concern this page's player. */
export class EventFeed {
  /** Oldest first. */
  events: EventEntry[] = [];
  /** The tick of the last renewal prompt, by alliance id. */
  private readonly alliancesCheckedAt = new Map<number, number>();
  private readonly readNews: () => News;

  constructor(private readonly match: MatchContext) {
    this.readNews = match.game.records.createReader();
  }

  /** Without a living player, the new events are dropped. */
  update(me: PlayerView | null): FeedUpdate {
    // Fetched before the check for a player, because reading is what moves the reader past these
    // records.
    const { ticks } = this.readNews();
    if (!me) return { lines: 0 };
    const { game } = this.match;
    // Compared by identity. A line that is added and removed again within this update doesn't
    // count as new.
    const known = new Set(this.events);
    // Comes before the records, so that a break or an extension among them can still remove a
    // prompt that was just added.
    this.checkForAllianceExpirations(me);
    for (const tick of ticks) this.read({ match: this.match, me }, tick);
    // With a duration of 600, a line from tick 100 is shown up to tick 699 and dropped at 700.
    this.events = this.events
      .filter(
        ({ createdAt, duration = DEFAULT_DURATION, shouldDelete }) =>
          game.ticks() - createdAt < duration && !shouldDelete?.(game),
      )
      .slice(-MAX_LINES);
    // Pending turns count as passed. With 1000 turns to catch up at tick 100, income of tick 100
    // has an age of 1000 and is left out.
    const now = game.ticks() + game.pendingTurns();
    return {
      lines: this.events.filter((event) => !known.has(event)).length,
      gold: ticks
        .filter(({ tick }) => now - tick < MAX_INCOME_AGE_TICKS)
        .flatMap(({ updates }) => updates[GameUpdateType.DisplayEvent])
        .filter((record) => record.goldAmount !== undefined && isAddressed(me, record))
        .at(-1)?.goldAmount,
    };
  }

  remove(isGone: (event: EventEntry) => boolean): void {
    this.events = this.events.filter((event) => !isGone(event));
  }

  private add(line: EventLine, createdAt: number): void {
    // A line function returns nothing for a record that makes no line for this player.
    if (line) this.events.push({ ...line, createdAt });
  }

  /** Reads one type of update after the other, so that a reply comes after its request. */
  private read(reader: EventReader, { tick, updates }: LoggedTick): void {
    // The type parameter ties each kind of update to a function that takes its records.
    const addLines = <K extends keyof LoggedUpdates>(
      kind: K,
      lineOf: (reader: EventReader, record: UpdateOf<K>) => EventLine,
    ): void => {
      const records: readonly UpdateOf<K>[] = updates[kind];
      for (const record of records) this.add(lineOf(reader, record), tick);
    };
    addLines(GameUpdateType.DisplayEvent, displayEventLine);
    addLines(GameUpdateType.DisplayChatEvent, chatLine);
    addLines(GameUpdateType.AllianceRequest, allianceRequestLine);
    // Whatever the answer was, the recipient's request line goes. It is found by the requestor,
    // whose small id it carries as `focusID`.
    for (const { request } of updates[GameUpdateType.AllianceRequestReply]) {
      if (request.recipientID !== reader.me.smallID()) continue;
      this.remove(
        ({ type, focusID }) =>
          type === MessageType.ALLIANCE_REQUEST && focusID === request.requestorID,
      );
    }
    addLines(GameUpdateType.AllianceRequestReply, allianceReplyLine);
    for (const { allianceID } of updates[GameUpdateType.BrokeAlliance]) {
      this.forgetAlliance(allianceID);
    }
    addLines(GameUpdateType.BrokeAlliance, brokenAllianceLine);
    addLines(GameUpdateType.TargetPlayer, targetLine);
    addLines(GameUpdateType.Emoji, emojiLine);
    addLines(GameUpdateType.UnitIncoming, incomingUnitLine);
    addLines(GameUpdateType.AllianceExpired, expiredAllianceLine);
    // Only the player's own extension removes the prompt. If the other side extends first, the
    // question stays.
    for (const { playerID, allianceID } of updates[GameUpdateType.AllianceExtension]) {
      if (playerID === reader.me.smallID()) this.dropRenewalPrompt(allianceID);
    }
  }

  /** Asks once to renew an alliance, shortly before it ends. */
  private checkForAllianceExpirations(me: PlayerView): void {
    const { game } = this.match;
    const now = game.ticks();
    const offset = game.config().allianceExtensionPromptOffset();
    const alliances = me.alliances();
    // Alliances that have ended are forgotten first. Deleting the current key while going through
    // a Map is allowed.
    for (const id of this.alliancesCheckedAt.keys()) {
      if (!alliances.some((alliance) => alliance.id === id)) this.forgetAlliance(id);
    }
    for (const alliance of alliances) {
      const checkedAt = this.alliancesCheckedAt.get(alliance.id) ?? 0;
      // With an offset of 300 and an end at tick 1000, the prompt comes at tick 700. Until tick
      // 1000, the noted 700 is at least `now - offset`, so there is no second prompt.
      if (alliance.expiresAt > now + offset || checkedAt >= now - offset) continue;
      this.alliancesCheckedAt.set(alliance.id, now);
      this.add(renewalLine(this.match, alliance), now);
    }
  }

  private forgetAlliance(id: number): void {
    this.alliancesCheckedAt.delete(id);
    this.dropRenewalPrompt(id);
  }

  /**
   * Leaves the noted tick in place, so the question isn't asked again at the next update.
   * `forgetAlliance` clears both.
   */
  private dropRenewalPrompt(id: number): void {
    this.remove(({ allianceID }) => allianceID === id);
  }
}
