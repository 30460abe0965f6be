/*
 * Sends an emoji to one player or to everyone, and lets a single recipient answer. init resolves
 * the recipient, and the first tick sends the emoji and queues the answer as another execution
 * with the roles swapped.
 */
import { AllPlayers, emojiTable } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../basics/SeededRandom";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { respondToEmoji } from "./emoji";

export class EmojiExecution implements Execution {
  private active = true;
  private game!: Game;
  private random!: SeededRandom;
  private recipient: Player | typeof AllPlayers = AllPlayers;

  constructor(
    private readonly requestor: Player,
    /** The id of a player, or "AllPlayers". */
    private readonly recipientID: string,
    /** An index in `emojiTable`. */
    private readonly emoji: number,
  ) {}

  init(game: Game, ticks: number): void {
    this.game = game;
    this.random = new SeededRandom(ticks);
    // The recipient field already holds AllPlayers, so there is nothing to look up.
    if (this.recipientID === AllPlayers) return;
    if (game.hasPlayer(this.recipientID)) {
      this.recipient = game.player(this.recipientID);
    } else {
      console.warn(`EmojiExecution: recipient ${this.recipientID} not found`);
      this.active = false;
    }
  }

  tick(): void {
    // Cleared first, so that the execution ends whichever branch follows.
    this.active = false;
    const { game, random, requestor, recipient } = this;
    const emoji = emojiTable[this.emoji];
    // An index outside the table yields undefined and is only logged.
    if (emoji === undefined) {
      console.warn(`cannot send emoji ${this.emoji} from ${requestor} to ${recipient}`);
    } else if (requestor.canSendEmoji(recipient)) {
      requestor.sendEmoji(recipient, emoji);
      // Nobody answers an emoji that was sent to everyone.
      if (recipient === AllPlayers) return;
      const answer = respondToEmoji(game, random, requestor, recipient, emoji);
      if (answer !== null) {
        // The answer is subject to the same sending check as the original.
        game.addExecution(new EmojiExecution(recipient, requestor.id(), answer));
      }
    } else {
      console.warn(`cannot send emoji from ${requestor} to ${recipient}`);
    }
  }

  isActive(): boolean {
    return this.active;
  }
}
