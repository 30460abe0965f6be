/*
 * Lets a nation decide whether to order a MIRV and at whom. It first checks silo, gold and a
 * random refusal, then asks the target selectors in order of priority and skips players who were
 * hit a short time ago. An order queues the launch, records the target and sends emojis. The
 * record of hits is one object per game, so the nations see each other's orders.
 */
import { AllPlayers, UnitType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import { centralBorderTile } from "../../board/geometry";
import { EmojiExecution } from "../../execution/diplomacy/EmojiExecution";
import { EMOJI_NUKE, EMOJI_OVERWHELMED } from "../../execution/diplomacy/emoji";
import { MirvExecution } from "../../execution/nuke/MirvExecution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { byDifficulty } from "../../rules/difficulty";
import type { EmojiBehavior } from "../diplomacy/EmojiBehavior";
import { GoldReservations } from "../GoldReservations";
import { MirvTargets } from "./MirvTargets";

/**
 * A target hit at tick 1000 is spared up to tick 1299 and can be chosen again at 1300.
 */
const SPARE_TICKS = 300;

/** The targets of all computer players. After a MIRV, the others spare its target for some time. */
class RecentMirvTargets {
  private readonly lastHits = new Map<Player, number>();

  constructor(private readonly game: Game) {}

  wasRecentlyMirved(player: Player): boolean {
    const lastHit = this.lastHits.get(player);
    return lastHit !== undefined && this.game.ticks() - lastHit < SPARE_TICKS;
  }

  recordMirvHit(player: Player): void {
    this.lastHits.set(player, this.game.ticks());
  }
}

/** A nation fires a MIRV in return for one, or at a player who is about to win. */
export class MirvBehavior {
  private readonly targets: MirvTargets;
  private readonly recentTargets: RecentMirvTargets;

  constructor(
    private readonly random: SeededRandom,
    private readonly game: Game,
    private readonly player: Player,
    private readonly emojiBehavior: EmojiBehavior,
  ) {
    this.targets = new MirvTargets(game, player);
    // Has to be the game's singleton. With an object of its own, a nation would know just its own
    // hits.
    this.recentTargets = game.singleton(RecentMirvTargets);
  }

  /** Returns whether the nation has ordered a MIRV. */
  considerMIRV(): boolean {
    const { random, game, player, targets } = this;
    if (player.units(UnitType.MissileSilo).length === 0) return false;
    if (game.singleton(GoldReservations).available(player) < player.costOf(UnitType.MIRV))
      return false;
    const { difficulty } = game.config().gameConfig();
    // Comes after the checks for silo and gold, so a nation that cannot fire uses no random draw
    // here.
    if (random.chance(byDifficulty(difficulty, [2, 4, 8, 16]))) return false;

    // A spared target becomes null, so the next selector gets its turn. Selectors after the first
    // usable target do not run.
    const target =
      this.unlessRecentTarget(targets.selectCounterMirvTarget()) ??
      this.unlessRecentTarget(targets.selectVictoryDenialTarget()) ??
      this.unlessRecentTarget(targets.selectSteamrollStopTarget());
    if (target === null) return false;
    return this.maybeSendMIRV(target);
  }

  private unlessRecentTarget(target: Player | null): Player | null {
    return target === null || this.recentTargets.wasRecentlyMirved(target) ? null : target;
  }

  private maybeSendMIRV(target: Player): boolean {
    const { random, game, player, emojiBehavior } = this;
    emojiBehavior.maybeSendAttackEmoji(target);
    const centre = centralBorderTile(game, target);
    // `canBuild` has to be compared with `false`, because it otherwise returns a tile and tile 0
    // is falsy.
    if (centre === null || player.canBuild(UnitType.MIRV, centre) === false) return false;
    game.addExecution(new MirvExecution(player, centre));
    // Recorded when the MIRV is ordered, not when it lands, so a nation that decides later in the
    // same tick already spares this player.
    this.recentTargets.recordMirvHit(target);
    emojiBehavior.sendEmoji(AllPlayers, EMOJI_NUKE);
    if (random.chance(8) && target.canSendEmoji(AllPlayers)) {
      const emoji = random.randElement(EMOJI_OVERWHELMED);
      game.addExecution(new EmojiExecution(target, AllPlayers, emoji));
    }
    return true;
  }
}
