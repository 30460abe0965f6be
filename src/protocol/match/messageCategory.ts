import { MessageType } from "../vocabulary";

/** The categories by which a player can filter the event list. */
export enum MessageCategory {
  ATTACK = "ATTACK",
  NUKE = "NUKE",
  ALLIANCE = "ALLIANCE",
  TRADE = "TRADE",
  CHAT = "CHAT",
}

export function messageCategoryOf(type: MessageType): MessageCategory {
  switch (type) {
    case MessageType.MIRV_INBOUND:
    case MessageType.NUKE_INBOUND:
    case MessageType.HYDROGEN_BOMB_INBOUND:
      return MessageCategory.NUKE;
    case MessageType.ALLIANCE_ACCEPTED:
    case MessageType.ALLIANCE_REJECTED:
    case MessageType.ALLIANCE_REQUEST:
    case MessageType.ALLIANCE_BROKEN:
    case MessageType.ALLIANCE_EXPIRED:
    case MessageType.RENEW_ALLIANCE:
      return MessageCategory.ALLIANCE;
    case MessageType.SENT_GOLD_TO_PLAYER:
    case MessageType.RECEIVED_GOLD_FROM_PLAYER:
    case MessageType.RECEIVED_GOLD_FROM_TRADE:
    case MessageType.SENT_TROOPS_TO_PLAYER:
    case MessageType.RECEIVED_TROOPS_FROM_PLAYER:
      return MessageCategory.TRADE;
    case MessageType.CHAT:
      return MessageCategory.CHAT;
    default:
      return MessageCategory.ATTACK;
  }
}
