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
import { Purses } from "../Purses";
import { MirvTargets } from "./MirvTargets";

const MERCY = 300;

/** Whom any computer player of the match fired at: for a while, all others spare the victim. */
class RecentMirvTargets {
  private readonly lastHits = new Map<Player, number>();

  constructor(private readonly game: Game) {}

  wasRecentlyMirved(player: Player): boolean {
    const lastHit = this.lastHits.get(player);
    return lastHit !== undefined && this.game.ticks() - lastHit < MERCY;
  }

  recordMirvHit(player: Player): void {
    this.lastHits.set(player, this.game.ticks());
  }
}

/** When a nation fires a MIRV: in return for one, or before somebody wins. */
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
    this.recentTargets = game.companion(RecentMirvTargets);
  }

  /** Answers whether it ordered one. */
  considerMIRV(): boolean {
    const { random, game, player, targets } = this;
    if (player.units(UnitType.MissileSilo).length === 0) return false;
    if (game.companion(Purses).left(player) < player.costOf(UnitType.MIRV)) return false;
    const { difficulty } = game.config().gameConfig();
    if (random.chance(byDifficulty(difficulty, [2, 4, 8, 16]))) return false;

    const target =
      this.unlessSpared(targets.selectCounterMirvTarget()) ??
      this.unlessSpared(targets.selectVictoryDenialTarget()) ??
      this.unlessSpared(targets.selectSteamrollStopTarget());
    if (target === null) return false;
    return this.maybeSendMIRV(target);
  }

  private unlessSpared(target: Player | null): Player | null {
    return target === null || this.recentTargets.wasRecentlyMirved(target) ? null : target;
  }

  private maybeSendMIRV(target: Player): boolean {
    const { random, game, player, emojiBehavior } = this;
    emojiBehavior.maybeSendAttackEmoji(target);
    const centre = centralBorderTile(game, target);
    if (centre === null || player.canBuild(UnitType.MIRV, centre) === false) return false;
    game.addExecution(new MirvExecution(player, centre));
    this.recentTargets.recordMirvHit(target);
    emojiBehavior.sendEmoji(AllPlayers, EMOJI_NUKE);
    if (random.chance(8) && target.canSendEmoji(AllPlayers)) {
      const emoji = random.randElement(EMOJI_OVERWHELMED);
      game.addExecution(new EmojiExecution(target, AllPlayers, emoji));
    }
    return true;
  }
}
