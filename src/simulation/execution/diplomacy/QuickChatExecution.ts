/*
 * Shows a predefined chat phrase to both its sender and its recipient. The key must be in the list
 * of known phrases, and a named target must exist, or nothing is shown.
 */
import { quickChatKeys } from "../../../protocol/match/quickChat";
import type { Player } from "../../model/Player";
import { PlayerToPlayerExecution } from "./PlayerToPlayerExecution";

export class QuickChatExecution extends PlayerToPlayerExecution {
  constructor(
    sender: Player,
    recipientID: string,
    /** The category and the phrase, joined by a dot. */
    private readonly quickChatKey: string,
    /** The id of the player whom the phrase names. */
    private readonly target?: string,
  ) {
    super(sender, recipientID, "QuickChatExecution: recipient");
  }

  protected act(recipient: Player): void {
    const { game, player: sender, quickChatKey, target } = this;
    if (!quickChatKeys.includes(quickChatKey)) {
      console.warn(`QuickChatExecution: phrase ${quickChatKey} not found`);
      return;
    }
    // Phrases that name nobody leave the target undefined and pass.
    if (target !== undefined && !game.hasPlayer(target)) {
      console.warn(`QuickChatExecution: target ${target} not found`);
      return;
    }
    const [category, key] = quickChatKey.split(".");
    // Each side gets its own copy: the flag is true for the recipient's and false for the
    // sender's, and the last id is the other party.
    game.displayChat(key, category, target, recipient.id(), true, sender.id());
    game.displayChat(key, category, target, sender.id(), false, recipient.id());
    console.log(`[QuickChat] ${sender.name()} → ${recipient.displayName()}: ${category},${key}`);
  }
}
