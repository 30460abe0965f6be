/*
 * Sends troops to another player, whose relation to the sender improves by 50 if the gift is large
 * enough. prepare limits the amount to the room the recipient has left, and act transfers it a
 * tick later and lets the recipient answer.
 */
import { SeededRandom } from "../../basics/SeededRandom";
import type { Player } from "../../model/Player";
import { byDifficulty } from "../../rules/difficulty";
import { answerGift } from "./answerGift";
import { EMOJI_BORED, EMOJI_LOVE } from "./emoji";
import { PlayerToPlayerExecution } from "./PlayerToPlayerExecution";

export class DonateTroopExecution extends PlayerToPlayerExecution {
  private random!: SeededRandom;
  private amount = 0;

  constructor(
    sender: Player,
    recipientID: string,
    /** Null lets the rules choose the number. */
    private readonly troops: number | null = null,
  ) {
    super(sender, recipientID, "DonateTroopExecution recipient");
  }

  protected override prepare(recipient: Player, ticks: number): void {
    const rules = this.game.config();
    this.random = new SeededRandom(ticks);
    // Only null falls back to the default, so a requested zero stays zero.
    const wanted = this.troops ?? rules.defaultDonationAmount(this.player);
    const maxReceived = rules.maxTroops(recipient) - recipient.troops();
    this.amount = Number.isFinite(wanted) ? Math.min(wanted, maxReceived) : 0;
  }

  protected act(recipient: Player): void {
    const { game, random, player: sender } = this;
    // Drawn before the transfer, even if that fails, from the same generator that answerGift
    // receives afterwards. Moving this call would change the sequence.
    const minTroops = this.getMinTroopsForRelationUpdate(recipient);
    const given = sender.canDonateTroops(recipient)
      ? sender.donateTroops(recipient, this.amount)
      : 0;
    if (given === 0) {
      console.warn(`cannot send troops from ${sender} to ${recipient}`);
      return;
    }
    const isLargeGift = given >= minTroops;
    if (isLargeGift) recipient.updateRelation(sender, 50);
    answerGift(game, random, recipient, sender, isLargeGift ? EMOJI_LOVE : EMOJI_BORED);
  }

  /** On higher levels, nations want larger gifts. */
  private getMinTroopsForRelationUpdate(recipient: Player): number {
    const { difficulty } = this.game.config().gameConfig();
    const cap = this.game.config().maxTroops(recipient);
    // With a maximum of 100,000 troops, the divisors 13 and 11 give a threshold between about
    // 7,692 and 9,091, while 7 and 5 give one between about 14,286 and 20,000.
    return this.random.nextInt(
      cap / byDifficulty(difficulty, [13, 11, 9, 7]),
      cap / byDifficulty(difficulty, [11, 9, 7, 5]),
    );
  }
}
