/*
 * Turns updates of the match into lines for one player, the reader. A builder returns null if the
 * update isn't for that player or if it names a player that the game doesn't know. Otherwise it
 * translates a description and adds the type, and often a player to focus on, buttons or a
 * duration. Nothing is stored here: the caller adds `createdAt`, and buttons emit their events on
 * the event bus when their action runs. Descriptions marked with `unsafeDescription` are HTML, so
 * player names in them go through `escapeMarkup` first.
 */
import type {
  AllianceExpiredUpdate,
  AllianceRequestReplyUpdate,
  AllianceRequestUpdate,
  AllianceView,
  BrokeAllianceUpdate,
  DisplayChatEventUpdate,
  DisplayEventUpdate,
  EmojiUpdate,
  TargetPlayerUpdate,
  UnitIncomingUpdate,
} from "../../../protocol/match/gameUpdates";
import { MessageType } from "../../../protocol/vocabulary";
import { quickChatText } from "../../foundation/text/quickChatText";
import { escapeMarkup } from "../../foundation/text/sanitizeEmojiHtml";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import { type TextParams, translate, translateOrKeep } from "../../foundation/text/translate";
import { unitName } from "../../foundation/text/unitName";
import {
  SendAllianceExtensionIntentEvent,
  SendAllianceRejectIntentEvent,
  SendAllianceRequestIntentEvent,
} from "../../session/events/intentEvents";
import { GoToPlayerEvent } from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { MatchRules } from "../../session/view/MatchRules";
import type { PlayerView } from "../../session/view/PlayerView";
import type { EventButton, EventEntry } from "./EventEntry";

/** The line that a player gets for an update. Null if the update doesn't concern the player. */
export type EventLine = Omit<EventEntry, "createdAt"> | null;

/** The match, and the player who gets the lines. */
export interface EventReader {
  match: MatchContext;
  /**
   * Compared by `smallID` with the IDs in updates, but also by identity with views from the game.
   * It must therefore be the same object that `playerOrNull` returns for this player.
   */
  me: PlayerView;
}

const text = (key: TextKeyPart<"events_display.">, params?: TextParams) =>
  translate(`events_display.${key}`, params);

/**
 * A `playerID` of null addresses all players.
 */
export function isAddressed(me: PlayerView, { playerID }: DisplayEventUpdate): boolean {
  return playerID === null || playerID === me.smallID();
}

/**
 * `nameUnit` must run before `escapeParams`: it looks up the name by the raw unit, and the name
 * that it finds is then escaped as well.
 */
export function displayEventLine({ me }: EventReader, record: DisplayEventUpdate): EventLine {
  const { message, messageType, params = {} } = record;
  if (!isAddressed(me, record)) return null;
  return {
    description: translateOrKeep(message, escapeParams(nameUnit(params))),
    unsafeDescription: true,
    type: messageType,
  };
}

export function chatLine(
  { match: { game }, me }: EventReader,
  { playerID, isFrom, category, key, recipient, target }: DisplayChatEventUpdate,
): EventLine {
  if (playerID !== me.smallID()) return null;
  // Unlike `playerID`, the recipient and the target are string IDs for `hasPlayer` and `player`.
  // An unknown recipient becomes an empty name, while an unknown target drops the whole line.
  const nameOf = (id: string) => (game.hasPlayer(id) ? game.player(id).displayName() : "");
  let msg = quickChatText(category, key);
  if (target !== undefined) {
    if (!game.hasPlayer(target)) {
      console.warn(`Failed to resolve player for target ID '${target}'`);
      return null;
    }
    // A function as the replacement inserts the name literally. In a plain string, a name that
    // contains `$&` would be read as a replacement pattern.
    msg = msg.replaceAll("[P1]", () => nameOf(target));
  }
  return {
    description: translate(isFrom ? "chat.from" : "chat.to", { user: nameOf(recipient), msg }),
    type: MessageType.CHAT,
  };
}

/**
 * Only the recipient of the request gets this line. Its duration is 20 less than that of the
 * request: 180 for a request of 200.
 */
export function allianceRequestLine(
  { match: { game, eventBus }, me }: EventReader,
  { requestorID, recipientID }: AllianceRequestUpdate,
): EventLine {
  const requestor = game.playerOrNull(requestorID);
  if (recipientID !== me.smallID() || !requestor) return null;
  return {
    description: text("request_alliance", { name: requestor.displayName() }),
    type: MessageType.ALLIANCE_REQUEST,
    duration: game.config().allianceRequestDuration() - 20,
    priority: 0,
    focusID: requestorID,
    // Evaluated at each call, not when the line is built. It becomes true once the two players are
    // allied, and then the buttons have nothing left to answer.
    shouldDelete: () => requestor.isAlliedWith(me),
    buttons: [
      focusButton({ eventBus }, requestor),
      {
        text: text("accept_alliance"),
        className: "btn",
        // A request in the other direction accepts the first one.
        action: () => eventBus.emit(new SendAllianceRequestIntentEvent(me, requestor)),
      },
      {
        text: text("reject_alliance"),
        className: "btn-info",
        action: () => eventBus.emit(new SendAllianceRejectIntentEvent(requestor)),
      },
    ],
  };
}

/**
 * Goes to the player who made the request, not to the one who replied. The status is translated by
 * itself and then put into the sentence as a parameter.
 */
export function allianceReplyLine(
  { match: { game }, me }: EventReader,
  { request: { requestorID, recipientID }, accepted }: AllianceRequestReplyUpdate,
): EventLine {
  const recipient = game.playerOrNull(recipientID);
  if (requestorID !== me.smallID() || !recipient) return null;
  const status = text(accepted ? "alliance_accepted" : "alliance_rejected");
  return {
    description: text("alliance_request_status", { name: recipient.displayName(), status }),
    type: accepted ? MessageType.ALLIANCE_ACCEPTED : MessageType.ALLIANCE_REJECTED,
    focusID: recipientID,
  };
}

/**
 * The betrayed player and the traitor get different lines, and other players get none. If the
 * betrayed player is disconnected, even the traitor gets no line.
 */
export function brokenAllianceLine(
  { match, me }: EventReader,
  { traitorID, betrayedID }: BrokeAllianceUpdate,
): EventLine {
  const traitor = match.game.playerOrNull(traitorID);
  const betrayed = match.game.playerOrNull(betrayedID);
  if (!traitor || !betrayed || betrayed.isDisconnected()) return null;
  if (betrayed === me) {
    return {
      description: text("betrayed_you", { name: traitor.displayName() }),
      type: MessageType.ALLIANCE_BROKEN,
      focusID: traitorID,
      buttons: [focusButton(match, traitor)],
    };
  }
  // Players who break an alliance with a traitor don't become traitors.
  if (traitor !== me || betrayed.isTraitor()) return null;
  return {
    description: text("betrayal_description", {
      name: betrayed.displayName(),
      ...describePenalty(match.game.config()),
    }),
    type: MessageType.ALLIANCE_BROKEN,
    focusID: betrayedID,
  };
}

function describePenalty(rules: MatchRules) {
  // A duration of 15 gives 1.5, which is cut to 1 and selects the singular text. A duration of 300
  // gives the plural text with 30.
  const seconds = Math.floor(rules.traitorDuration() * 0.1);
  // A debuff of 0.8 is a malus of 20 percent. The rounding is needed because (1 - 0.8) * 100 is
  // 19.999999999999996 in floating point.
  return {
    malusPercent: Math.round((1 - rules.traitorDefenseDebuff()) * 100),
    durationText:
      seconds === 1 ? text("duration_second") : text("duration_seconds_plural", { seconds }),
  };
}

export function targetLine(
  { match: { game }, me }: EventReader,
  { playerID, targetID }: TargetPlayerUpdate,
): EventLine {
  const friend = game.playerOrNull(playerID);
  const target = game.playerOrNull(targetID);
  // The reader's own targets and those of players who aren't friendly give no line. The focus is
  // on the target, not on the friend who asks.
  if (!friend || !target || friend === me || !friend.isFriendly(me)) return null;
  const names = { name: friend.displayName(), target: target.displayName() };
  return {
    description: text("attack_request", names),
    type: MessageType.ATTACK_REQUEST,
    focusID: targetID,
  };
}

export function emojiLine({ match: { game }, me }: EventReader, { emoji }: EmojiUpdate): EventLine {
  const { senderID, recipientID, message } = emoji;
  // Emojis to all players are only shown on the map.
  if (typeof recipientID === "string") return null;
  const line = { unsafeDescription: true, type: MessageType.CHAT };
  // Checked before the sender, so an emoji that the reader sent to themselves would count as
  // received.
  if (recipientID === me.smallID()) {
    const name = escapeMarkup(game.playerOrNull(senderID)?.displayName() ?? "");
    return { ...line, description: `${name}: ${message}`, focusID: senderID };
  }
  if (senderID !== me.smallID()) return null;
  const name = escapeMarkup(game.playerOrNull(recipientID)?.displayName() ?? "");
  return {
    ...line,
    description: text("sent_emoji", { name, emoji: message }),
    focusID: recipientID,
  };
}

/**
 * Unlike in `displayEventLine`, the description isn't marked as HTML, so the params go in without
 * escaping. The line carries the view of the unit instead of a player to focus on.
 */
export function incomingUnitLine(
  { match: { game }, me }: EventReader,
  { playerID, message, params, messageType, unitID }: UnitIncomingUpdate,
): EventLine {
  if (playerID !== me.smallID()) return null;
  return {
    description: translateOrKeep(message, params),
    type: messageType,
    unitView: game.unit(unitID),
  };
}

export function expiredAllianceLine(
  { match: { game }, me }: EventReader,
  { player1ID, player2ID }: AllianceExpiredUpdate,
): EventLine {
  const pair = [player1ID, player2ID];
  if (!pair.includes(me.smallID())) return null;
  // Picks the other player of the pair: with the IDs 3 and 7, reader 7 gets player 3. A dead or
  // unknown ally gives no line.
  const ally = game.playerOrNull(player1ID === me.smallID() ? player2ID : player1ID);
  if (!ally?.isAlive()) return null;
  return {
    description: text("alliance_expired", { name: ally.displayName() }),
    type: MessageType.ALLIANCE_EXPIRED,
    focusID: ally.smallID(),
  };
}

/**
 * Gets no reader, so nothing here checks whose alliance it is. `other` is the kind of ID that
 * `player` takes, which is why the focus uses the `smallID` of the view. The ignore button has an
 * empty action and sends nothing.
 */
export function renewalLine(
  { game, eventBus }: MatchContext,
  { id, other }: AllianceView,
): EventLine {
  if (!game.hasPlayer(other)) return null;
  const ally = game.player(other);
  const name = ally.displayName();
  return {
    description: text("about_to_expire", { name }),
    type: MessageType.RENEW_ALLIANCE,
    duration: game.config().allianceExtensionPromptOffset() - 30,
    focusID: ally.smallID(),
    allianceID: id,
    buttons: [
      focusButton({ eventBus }, ally),
      {
        text: text("renew_alliance", { name }),
        className: "btn",
        action: () => eventBus.emit(new SendAllianceExtensionIntentEvent(ally)),
      },
      { text: text("ignore"), className: "btn-info", action: () => {} },
    ],
  };
}

/**
 * Needs only the event bus, so a caller can pass a whole match or just an object with the bus. Of
 * the buttons built here, only this one sets `preventClose`.
 */
function focusButton(
  { eventBus }: Pick<MatchContext, "eventBus">,
  player: PlayerView,
): EventButton {
  return {
    text: text("focus"),
    className: "btn-gray",
    preventClose: true,
    action: () => eventBus.emit(new GoToPlayerEvent(player)),
  };
}

/**
 * Copies the params when it replaces the unit, so that those of the update itself stay unchanged.
 */
function nameUnit(params: TextParams): TextParams {
  return typeof params.unit === "string" ? { ...params, unit: unitName(params.unit) } : params;
}

/** The line is HTML, so the names in it must be escaped. */
function escapeParams(params: TextParams): TextParams {
  // Values that aren't strings, such as numbers, keep their type.
  return Object.fromEntries(
    Object.entries(params).map(([name, value]) => [
      name,
      typeof value === "string" ? escapeMarkup(value) : value,
    ]),
  );
}
