/*
 * Decides when a computer player sends an emoji, and queues it on the game as an execution.
 * Callers either ask for one kind for one target or run the casual round, which tries a series of
 * occasions, several of them behind a random draw. The maybeSend methods for a single target pass
 * through a limit per human that is kept in a shared map, while the casual occasions mostly go
 * straight to the sending step. That step still asks the player whether the emoji is allowed.
 */
import { AllPlayers, GameMode, PlayerType, Relation } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import { EmojiExecution } from "../../execution/diplomacy/EmojiExecution";
import {
  EMOJI_ANGRY,
  EMOJI_ANNOY_TRAITORS,
  EMOJI_BRAG,
  EMOJI_CHARM_ALLIES,
  EMOJI_CONFUSED,
  EMOJI_CONGRATULATE,
  EMOJI_GREET,
  EMOJI_HECKLE,
  EMOJI_LOVE,
  EMOJI_OVERWHELMED,
  EMOJI_RAT,
  EMOJI_YAWN,
  type EmojiGroup,
} from "../../execution/diplomacy/emoji";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { largest, troopsOf } from "../strength";

/** In ticks. Limits the unrequested emojis to each human. */
const MIN_EMOJI_INTERVAL = 300;
const LAST_GREETING_TICK = 600;
const FIRST_RAT_TICK = 6000;

export class EmojiBehavior {
  /**
   * Tick of the last recorded emoji for each human. Only `shouldSendEmoji` with `record` writes
   * here, so direct calls of `sendEmoji` leave it unchanged.
   */
  private readonly lastEmojiSent = new Map<Player, number>();
  private gameOver = false;

  constructor(
    private readonly random: SeededRandom,
    private readonly game: Game,
    private readonly player: Player,
  ) {}

  /** Sends nothing if the target got an emoji recently. */
  maybeSendEmoji(target: Player, group: EmojiGroup): void {
    if (this.shouldSendEmoji(target)) this.sendEmoji(target, group);
  }

  /**
   * The interval is used up before the random draw, so a lost draw also keeps this human from
   * getting another limited emoji for a while.
   */
  maybeSendAttackEmoji(target: Player): void {
    if (!this.shouldSendEmoji(target)) return;
    if (this.player.relation(target) >= Relation.Neutral) {
      if (this.random.chance(2)) this.sendEmoji(target, EMOJI_HECKLE);
    } else if (this.random.chance(4)) {
      this.sendEmoji(target, EMOJI_ANGRY);
    }
  }

  sendEmoji(target: Player | typeof AllPlayers, group: EmojiGroup): void {
    // Passes `false` because `maybeSendEmoji` has already recorded this tick. A second recorded
    // check would compute 0 <= 300 and refuse the emoji that was just approved.
    if (!this.shouldSendEmoji(target, false) || !this.player.canSendEmoji(target)) return;
    const recipient = target === AllPlayers ? AllPlayers : target.id();
    const emoji = this.random.randElement(group);
    this.game.addExecution(new EmojiExecution(this.player, recipient, emoji));
  }

  /**
   * With `record`, each human gets at most one emoji in `MIN_EMOJI_INTERVAL` ticks, and the result
   * `true` counts as that emoji.
   */
  shouldSendEmoji(target: Player | typeof AllPlayers, record = true): boolean {
    // Must come first, since `AllPlayers` is not a player and has no type to ask for. It also lets
    // bots address everyone, though not a single human.
    if (target === AllPlayers) return true;
    if (this.player.type() === PlayerType.Bot || target.type() !== PlayerType.Human) return false;
    if (!record) return true;
    const now = this.game.ticks();
    // A human without an entry counts as served at tick -300, so tick 0 gives 300 <= 300 and is
    // refused, while tick 1 passes. After an emoji at tick 1000, tick 1300 is refused and 1301
    // passes.
    if (now - (this.lastEmojiSent.get(target) ?? -MIN_EMOJI_INTERVAL) <= MIN_EMOJI_INTERVAL)
      return false;
    this.lastEmojiSent.set(target, now);
    return true;
  }

  /**
   * The order of the checks fixes the order of the draws from the seeded random source, so moving
   * one changes the later results. When a winner appears, the remaining checks still run once, and
   * later calls stop at the flag.
   */
  maybeSendCasualEmoji(): void {
    if (this.gameOver) return;
    this.checkOverwhelmedByAttacks();
    this.checkVerySmallAttack();
    this.congratulateWinner();
    this.brag();
    this.charmAllies();
    this.annoyTraitors();
    this.findRat();
    this.greetNearbyPlayers();
  }

  private checkOverwhelmedByAttacks(): void {
    if (!this.random.chance(16)) return;
    const attacks = this.player.incomingAttacks();
    // The length check matters for a player with 0 troops, where 0 >= 0 would hold without any
    // attack. With 1,000 own troops, the attackers need 3,000.
    if (attacks.length > 0 && troopsOf(attacks) >= 3 * this.player.troops()) {
      this.sendEmoji(AllPlayers, EMOJI_OVERWHELMED);
    }
  }

  private checkVerySmallAttack(): void {
    if (!this.random.chance(8)) return;
    const troops = this.player.troops();
    for (const attack of this.player.incomingAttacks()) {
      const attacker = attack.attacker();
      if (attacker.type() !== PlayerType.Human || attack.troops() >= 0.1 * troops) continue;
      // The limit per human applies here, so two tiny attacks by the same human in one tick bring
      // one emoji at most. With 50,000 own troops, an attack of 4,999 is tiny and one of 5,000 is
      // not.
      this.maybeSendEmoji(attacker, this.random.chance(2) ? EMOJI_CONFUSED : EMOJI_YAWN);
    }
  }

  private congratulateWinner(): void {
    const winner = this.game.getWinner();
    if (winner === null) return;
    // Set as soon as there is a winner, even if this player sends no congratulation.
    this.gameOver = true;
    if (this.game.config().gameConfig().gameMode === GameMode.Team) {
      if (winner !== this.player.team()) this.sendEmoji(AllPlayers, EMOJI_CONGRATULATE);
    } else if (typeof winner !== "string") {
      const nations = this.game.players().filter((player) => player.type() === PlayerType.Nation);
      // Each computer player has its own instance, so this test leaves the congratulation to the
      // largest nation.
      if (largest(nations) === this.player) this.sendEmoji(winner, EMOJI_CONGRATULATE);
    }
  }

  private brag(): void {
    if (!this.random.chance(300)) return;
    if (largest(this.game.players()) === this.player) this.sendEmoji(AllPlayers, EMOJI_BRAG);
  }

  private charmAllies(): void {
    if (!this.random.chance(250)) return;
    const ally = this.pickHuman(this.player.allies());
    if (ally === null) return;
    this.sendEmoji(ally, this.random.chance(3) ? EMOJI_LOVE : EMOJI_CHARM_ALLIES);
  }

  private annoyTraitors(): void {
    if (!this.random.chance(40)) return;
    const traitor = this.pickHuman(
      this.game.players(),
      (player) => player.isTraitor() && !player.isFriendly(this.player),
    );
    if (traitor !== null) this.sendEmoji(traitor, EMOJI_ANNOY_TRAITORS);
  }

  /** Sends a rat to a human who survives on very little land. */
  private findRat(): void {
    if (this.game.ticks() < FIRST_RAT_TICK || !this.random.chance(10_000)) return;
    const tiny = this.game.numLandTiles() * 0.01;
    const rat = this.pickHuman(this.game.players(), (player) => player.numTilesOwned() < tiny);
    if (rat !== null) this.sendEmoji(rat, EMOJI_RAT);
  }

  private greetNearbyPlayers(): void {
    if (this.game.ticks() > LAST_GREETING_TICK || !this.random.chance(250)) return;
    const neighbors = this.player.neighbors().filter((neighbor) => neighbor.isPlayer());
    const neighbor = this.pickHuman(neighbors);
    if (neighbor !== null) this.sendEmoji(neighbor, EMOJI_GREET);
  }

  private pickHuman(
    players: readonly Player[],
    accept: (player: Player) => boolean = () => true,
  ): Player | null {
    const humans = players.filter((player) => player.type() === PlayerType.Human && accept(player));
    // An empty list returns null before anything is drawn, so it does not advance the random
    // source.
    return humans.length === 0 ? null : this.random.randElement(humans);
  }
}
