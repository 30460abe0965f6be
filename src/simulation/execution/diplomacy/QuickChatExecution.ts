import { quickChatKeys } from "../../../protocol/match/quickChat";
import type { Player } from "../../model/Player";
import { DeedTowardsPlayer } from "./DeedTowardsPlayer";

export class QuickChatExecution extends DeedTowardsPlayer {
  constructor(
    sender: Player,
    recipientID: string,
    /** The category and the phrase, joined by a dot. */
    private readonly quickChatKey: string,
    /** Whom the phrase names, if anybody. */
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
    if (target !== undefined && !game.hasPlayer(target)) {
      console.warn(`QuickChatExecution: target ${target} not found`);
      return;
    }
    const [category, key] = quickChatKey.split(".");
    game.displayChat(key, category, target, recipient.id(), true, sender.id());
    game.displayChat(key, category, target, sender.id(), false, recipient.id());
    console.log(`[QuickChat] ${sender.name()} → ${recipient.displayName()}: ${category},${key}`);
  }
}
