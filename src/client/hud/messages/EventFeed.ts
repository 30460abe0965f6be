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
  emojiLine,
  expiredAllianceLine,
  incomingUnitLine,
  isAddressed,
  type Readership,
  renewalLine,
  targetLine,
} from "./eventLines";

const MAX_LINES = 30;
const DEFAULT_DURATION = 600;
/** After a rejoin the income of long ago is read as well. */
const INCOME_IS_NEWS_TICKS = 50;

/** What one look at the match brought. */
interface Novelties {
  lines: number;
  /** The latest income, if there was any. */
  gold?: bigint;
}

/** The news of one match, for the player at this screen. */
export class EventFeed {
  /** Oldest first. */
  events: EventEntry[] = [];
  /** The tick of the last renewal prompt, by alliance id. */
  private readonly alliancesCheckedAt = new Map<number, number>();
  private readonly readNews: () => News;

  constructor(private readonly match: MatchContext) {
    this.readNews = match.game.records.createReader();
  }

  /** Whoever does not play hears nothing, then or later. */
  update(me: PlayerView | null): Novelties {
    const { ticks } = this.readNews();
    if (!me) return { lines: 0 };
    const { game } = this.match;
    const known = new Set(this.events);
    this.checkForAllianceExpirations(me);
    for (const tick of ticks) this.read({ match: this.match, me }, tick);
    this.events = this.events
      .filter(
        ({ createdAt, duration = DEFAULT_DURATION, shouldDelete }) =>
          game.ticks() - createdAt < duration && !shouldDelete?.(game),
      )
      .slice(-MAX_LINES);
    const now = game.ticks() + game.pendingTurns();
    return {
      lines: this.events.filter((event) => !known.has(event)).length,
      gold: ticks
        .filter(({ tick }) => now - tick < INCOME_IS_NEWS_TICKS)
        .flatMap(({ updates }) => updates[GameUpdateType.DisplayEvent])
        .filter((record) => record.goldAmount !== undefined && isAddressed(me, record))
        .at(-1)?.goldAmount,
    };
  }

  remove(isGone: (event: EventEntry) => boolean): void {
    this.events = this.events.filter((event) => !isGone(event));
  }

  private add(line: EventLine, createdAt: number): void {
    if (line) this.events.push({ ...line, createdAt });
  }

  /** One kind after the other, so that an answer finds its question. */
  private read(reader: Readership, { tick, updates }: LoggedTick): void {
    const tell = <K extends keyof LoggedUpdates>(
      kind: K,
      lineOf: (reader: Readership, record: UpdateOf<K>) => EventLine,
    ): void => {
      const records: readonly UpdateOf<K>[] = updates[kind];
      for (const record of records) this.add(lineOf(reader, record), tick);
    };
    tell(GameUpdateType.DisplayEvent, displayEventLine);
    tell(GameUpdateType.DisplayChatEvent, chatLine);
    tell(GameUpdateType.AllianceRequest, allianceRequestLine);
    for (const { request } of updates[GameUpdateType.AllianceRequestReply]) {
      if (request.recipientID !== reader.me.smallID()) continue;
      this.remove(
        ({ type, focusID }) =>
          type === MessageType.ALLIANCE_REQUEST && focusID === request.requestorID,
      );
    }
    tell(GameUpdateType.AllianceRequestReply, allianceReplyLine);
    for (const { allianceID } of updates[GameUpdateType.BrokeAlliance]) {
      this.forgetAlliance(allianceID);
    }
    tell(GameUpdateType.BrokeAlliance, brokenAllianceLine);
    tell(GameUpdateType.TargetPlayer, targetLine);
    tell(GameUpdateType.Emoji, emojiLine);
    tell(GameUpdateType.UnitIncoming, incomingUnitLine);
    tell(GameUpdateType.AllianceExpired, expiredAllianceLine);
    for (const { playerID, allianceID } of updates[GameUpdateType.AllianceExtension]) {
      if (playerID === reader.me.smallID()) this.dropRenewalPrompt(allianceID);
    }
  }

  /** Asks in time, and not again before the alliance has ended. */
  private checkForAllianceExpirations(me: PlayerView): void {
    const { game } = this.match;
    const now = game.ticks();
    const offset = game.config().allianceExtensionPromptOffset();
    const alliances = me.alliances();
    for (const id of this.alliancesCheckedAt.keys()) {
      if (!alliances.some((alliance) => alliance.id === id)) this.forgetAlliance(id);
    }
    for (const alliance of alliances) {
      const checkedAt = this.alliancesCheckedAt.get(alliance.id) ?? 0;
      if (alliance.expiresAt > now + offset || checkedAt >= now - offset) continue;
      this.alliancesCheckedAt.set(alliance.id, now);
      this.add(renewalLine(this.match, alliance), now);
    }
  }

  private forgetAlliance(id: number): void {
    this.alliancesCheckedAt.delete(id);
    this.dropRenewalPrompt(id);
  }

  private dropRenewalPrompt(id: number): void {
    this.remove(({ allianceID }) => allianceID === id);
  }
}
