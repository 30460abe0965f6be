/*
 * Queues the reply to a gift as an `EmojiExecution` from the recipient back to the sender.
 */
import { PlayerType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { EmojiExecution } from "./EmojiExecution";
import type { EmojiGroup } from "./emoji";

/** Lets a nation answer a gift with a random emoji from `answers`. */
export function answerGift(
  game: Game,
  random: SeededRandom,
  recipient: Player,
  sender: Player,
  answers: EmojiGroup,
): void {
  // Returns before the random draw, so a recipient that can't answer leaves the sequence of
  // `random` unchanged.
  if (recipient.type() !== PlayerType.Nation || !recipient.canSendEmoji(sender)) return;
  game.addExecution(new EmojiExecution(recipient, sender.id(), random.randElement(answers)));
}
