/*
 * Tells both sides of a donation about it. Each function sends two messages, one to the sender
 * with the recipient's name and one to the recipient with the sender's. No troops or gold move
 * here, so the caller has to do the transfer.
 */
import { MessageType } from "../../../protocol/vocabulary";
import { formatNumber, formatTroops } from "../../basics/formatNumber";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

export function announceTroops(
  game: Game,
  sender: Player,
  recipient: Player,
  troops: number,
): void {
  game.displayMessage(
    "events_display.sent_troops_to_player",
    MessageType.SENT_TROOPS_TO_PLAYER,
    sender.id(),
    undefined,
    { troops: formatTroops(troops), name: recipient.name() },
  );
  game.displayMessage(
    "events_display.received_troops_from_player",
    MessageType.RECEIVED_TROOPS_FROM_PLAYER,
    recipient.id(),
    undefined,
    { troops: formatTroops(troops), name: sender.name() },
  );
}

export function announceGold(game: Game, sender: Player, recipient: Player, gold: bigint): void {
  game.displayMessage(
    "events_display.sent_gold_to_player",
    MessageType.SENT_GOLD_TO_PLAYER,
    sender.id(),
    undefined,
    { gold: formatNumber(gold), name: recipient.name() },
  );
  // Passes the raw amount besides the formatted text. The sender's message leaves it undefined, so
  // only the recipient's message carries a gain.
  game.displayMessage(
    "events_display.received_gold_from_player",
    MessageType.RECEIVED_GOLD_FROM_PLAYER,
    recipient.id(),
    gold,
    { gold: formatNumber(gold), name: sender.name() },
  );
}
