import { SeededRandom } from "../../basics/SeededRandom";
import type { Player } from "../../model/Player";
import { byDifficulty } from "../../rules/difficulty";
import { answerGift } from "./answerGift";
import { DeedTowardsPlayer } from "./DeedTowardsPlayer";
import { EMOJI_BORED, EMOJI_LOVE } from "./emoji";

export class DonateTroopExecution extends DeedTowardsPlayer {
  private random!: SeededRandom;
  private amount = 0;

  constructor(
    sender: Player,
    recipientID: string,
    /** Without a number, the share that the rules provide. */
    private readonly troops: number | null = null,
  ) {
    super(sender, recipientID, "DonateTroopExecution recipient");
  }

  protected override prepare(recipient: Player, ticks: number): void {
    const rules = this.game.config();
    this.random = new SeededRandom(ticks);
    const wanted = this.troops ?? rules.defaultDonationAmount(this.player);
    const room = rules.maxTroops(recipient) - recipient.troops();
    this.amount = Number.isFinite(wanted) ? Math.min(wanted, room) : 0;
  }

  protected act(recipient: Player): void {
    const { game, random, player: sender } = this;
    const worthyGift = this.getMinTroopsForRelationUpdate(recipient);
    const given = sender.canDonateTroops(recipient)
      ? sender.donateTroops(recipient, this.amount)
      : 0;
    if (given === 0) {
      console.warn(`cannot send troops from ${sender} to ${recipient}`);
      return;
    }
    const isWorthy = given >= worthyGift;
    if (isWorthy) recipient.updateRelation(sender, 50);
    answerGift(game, random, recipient, sender, isWorthy ? EMOJI_LOVE : EMOJI_BORED);
  }

  /** The harder the match, the larger a part of its army a nation wants to see. */
  private getMinTroopsForRelationUpdate(recipient: Player): number {
    const { difficulty } = this.game.config().gameConfig();
    const cap = this.game.config().maxTroops(recipient);
    return this.random.nextInt(
      cap / byDifficulty(difficulty, [13, 11, 9, 7]),
      cap / byDifficulty(difficulty, [11, 9, 7, 5]),
    );
  }
}
