/*
 * Chooses the CSS class for the text color of a game message. A message type leads to a named
 * color, and that name to its class, so one class can be changed for all types that share it. A
 * type without an entry is logged and shown in white.
 */
import { MessageType } from "../../../protocol/vocabulary";

export const messageColorClasses = {
  fail: "text-red-400",
  warn: "text-yellow-400",
  success: "text-green-400",
  info: "text-gray-200",
  blue: "text-blue-400",
  white: "text-white",
} as const;

/**
 * The `Record` type makes a missing message type a compile error.
 */
const colorByMessageType: Record<MessageType, keyof typeof messageColorClasses> = {
  [MessageType.SAM_HIT]: "success",
  [MessageType.CAPTURED_ENEMY_UNIT]: "success",
  [MessageType.RECEIVED_GOLD_FROM_TRADE]: "success",
  [MessageType.CONQUERED_PLAYER]: "success",
  [MessageType.ATTACK_FAILED]: "fail",
  [MessageType.ALLIANCE_REJECTED]: "fail",
  [MessageType.ALLIANCE_BROKEN]: "fail",
  [MessageType.UNIT_CAPTURED_BY_ENEMY]: "fail",
  [MessageType.UNIT_DESTROYED]: "fail",
  [MessageType.ATTACK_CANCELLED]: "blue",
  [MessageType.ATTACK_REQUEST]: "blue",
  [MessageType.ALLIANCE_ACCEPTED]: "blue",
  [MessageType.SENT_GOLD_TO_PLAYER]: "blue",
  [MessageType.SENT_TROOPS_TO_PLAYER]: "blue",
  [MessageType.RECEIVED_GOLD_FROM_PLAYER]: "blue",
  [MessageType.RECEIVED_TROOPS_FROM_PLAYER]: "blue",
  [MessageType.MIRV_INBOUND]: "warn",
  [MessageType.NUKE_INBOUND]: "warn",
  [MessageType.HYDROGEN_BOMB_INBOUND]: "warn",
  [MessageType.SAM_MISS]: "warn",
  [MessageType.ALLIANCE_EXPIRED]: "warn",
  [MessageType.NAVAL_INVASION_INBOUND]: "warn",
  [MessageType.RENEW_ALLIANCE]: "warn",
  [MessageType.CHAT]: "info",
  [MessageType.ALLIANCE_REQUEST]: "info",
};

export function messageTypeColorClass(messageType: MessageType): string {
  // The cast admits undefined, because a value at run time may lie outside the enum; the type
  // alone would promise a color.
  const color = colorByMessageType[messageType] as keyof typeof messageColorClasses | undefined;
  if (color) return messageColorClasses[color];
  console.warn(`Message type ${messageType} has no explicit color`);
  return messageColorClasses.white;
}
