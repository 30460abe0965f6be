/*
 * Assigns each message type to the one category under which players can filter it, using a fixed
 * table behind a single function.
 */
import { MessageType } from "../vocabulary";

/** The categories by which a player can filter the event list. */
export enum MessageCategory {
  ATTACK = "ATTACK",
  /**
   * Holds only the inbound warnings. SAM_HIT and SAM_MISS count as ATTACK.
   */
  NUKE = "NUKE",
  ALLIANCE = "ALLIANCE",
  /**
   * Also covers gold and troops sent between players, not just income from trade.
   */
  TRADE = "TRADE",
  CHAT = "CHAT",
}

/**
 * The Record type demands an entry for every member of MessageType, so a new member without a
 * category fails type checking instead of yielding undefined at run time.
 */
const categories: Readonly<Record<MessageType, MessageCategory>> = {
  [MessageType.ATTACK_FAILED]: MessageCategory.ATTACK,
  [MessageType.ATTACK_CANCELLED]: MessageCategory.ATTACK,
  [MessageType.ATTACK_REQUEST]: MessageCategory.ATTACK,
  [MessageType.CONQUERED_PLAYER]: MessageCategory.ATTACK,
  [MessageType.MIRV_INBOUND]: MessageCategory.NUKE,
  [MessageType.NUKE_INBOUND]: MessageCategory.NUKE,
  [MessageType.HYDROGEN_BOMB_INBOUND]: MessageCategory.NUKE,
  [MessageType.NAVAL_INVASION_INBOUND]: MessageCategory.ATTACK,
  [MessageType.SAM_MISS]: MessageCategory.ATTACK,
  [MessageType.SAM_HIT]: MessageCategory.ATTACK,
  [MessageType.CAPTURED_ENEMY_UNIT]: MessageCategory.ATTACK,
  [MessageType.UNIT_CAPTURED_BY_ENEMY]: MessageCategory.ATTACK,
  [MessageType.UNIT_DESTROYED]: MessageCategory.ATTACK,
  [MessageType.ALLIANCE_ACCEPTED]: MessageCategory.ALLIANCE,
  [MessageType.ALLIANCE_REJECTED]: MessageCategory.ALLIANCE,
  [MessageType.ALLIANCE_REQUEST]: MessageCategory.ALLIANCE,
  [MessageType.ALLIANCE_BROKEN]: MessageCategory.ALLIANCE,
  [MessageType.ALLIANCE_EXPIRED]: MessageCategory.ALLIANCE,
  [MessageType.SENT_GOLD_TO_PLAYER]: MessageCategory.TRADE,
  [MessageType.RECEIVED_GOLD_FROM_PLAYER]: MessageCategory.TRADE,
  [MessageType.RECEIVED_GOLD_FROM_TRADE]: MessageCategory.TRADE,
  [MessageType.SENT_TROOPS_TO_PLAYER]: MessageCategory.TRADE,
  [MessageType.RECEIVED_TROOPS_FROM_PLAYER]: MessageCategory.TRADE,
  [MessageType.CHAT]: MessageCategory.CHAT,
  [MessageType.RENEW_ALLIANCE]: MessageCategory.ALLIANCE,
};

/**
 * A plain lookup without a fallback: a value from outside the enum, forced in by a cast, would
 * give undefined despite the return type.
 */
export function messageCategoryOf(type: MessageType): MessageCategory {
  return categories[type];
}
