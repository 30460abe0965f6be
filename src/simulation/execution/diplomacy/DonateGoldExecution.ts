/*
 * Gives gold to another player, who may think better of the sender and answers with an emoji. The
 * amount is settled in prepare and handed over in act, one tick later. The relation gain depends
 * on what was really given, the difficulty and the age of the match.
 */
import { SeededRandom } from "../../basics/SeededRandom";
import type { Player } from "../../model/Player";
import { byDifficulty } from "../../rules/difficulty";
import { answerGift } from "./answerGift";
import { EMOJI_BORED, EMOJI_LOVE, EMOJI_THUMBS_UP, type EmojiGroup } from "./emoji";
import { PlayerToPlayerExecution } from "./PlayerToPlayerExecution";

const RELATION_PER_CHUNK = 5;
const MAX_RELATION_GAIN = 100;

export class DonateGoldExecution extends PlayerToPlayerExecution {
  private random!: SeededRandom;
  /**
   * Stays zero if the requested number is NaN or infinite, which BigInt would refuse with an
   * exception.
   */
  private amount = 0n;

  constructor(
    sender: Player,
    recipientID: string,
    /** Null donates a third of the sender's gold. */
    private readonly gold: number | null = null,
  ) {
    super(sender, recipientID, "DonateGoldExecution recipient");
  }

  protected override prepare(_recipient: Player, ticks: number): void {
    this.random = new SeededRandom(ticks);
    // Division of bigints drops the remainder, so a third of 100 is 33.
    if (this.gold === null) this.amount = this.player.gold() / 3n;
    else if (Number.isFinite(this.gold)) this.amount = BigInt(Math.floor(this.gold));
  }

  protected act(recipient: Player, ticks: number): void {
    const { game, random, player: sender } = this;
    const given = sender.canDonateGold(recipient) ? sender.donateGold(recipient, this.amount) : 0n;
    // Covers both a forbidden donation and one that moved nothing.
    if (given === 0n) {
      console.warn(`cannot send gold from ${sender.name()} to ${recipient.name()}`);
      return;
    }
    const gain = this.calculateRelationUpdate(given, ticks);
    if (gain > 0) recipient.updateRelation(sender, gain);
    answerGift(game, random, recipient, sender, answerTo(gain));
  }

  /** Gifts count less later in the match, because all players have more gold. */
  private calculateRelationUpdate(gold: bigint, ticks: number): number {
    const chunk = this.getGoldChunkSize();
    // With 300 spawn turns and a chunk of 5000, growth is 1 at tick 3300 and a step costs 10,000.
    // A gift of 47,000 then holds 4 whole steps and gains 20.
    const growth = ticks / (3000 + this.game.config().numSpawnPhaseTurns());
    const step = BigInt(Math.round(chunk + chunk * growth));
    // A gift smaller than one step gains nothing, and twenty steps reach the maximum.
    return Math.min(MAX_RELATION_GAIN, RELATION_PER_CHUNK * Number(gold / step));
  }

  private getGoldChunkSize(): number {
    const { difficulty } = this.game.config().gameConfig();
    return byDifficulty(difficulty, [2500, 5000, 12_500, 25_000]);
  }
}

function answerTo(relationGain: number): EmojiGroup {
  if (relationGain >= 50) return EMOJI_LOVE;
  return relationGain > 0 ? EMOJI_THUMBS_UP : EMOJI_BORED;
}
