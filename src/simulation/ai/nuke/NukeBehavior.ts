/*
 * Decides on each call whether a nation launches nuclear bombs, at whom and where. `maybeSendNuke`
 * takes a target, picks a bomb type the nation can pay for, and lets `NukeAim` score random tiles
 * and structures of the target. On Impossible, if no place scores above zero, it plans a salvo
 * against a SAM launcher instead, or upgrades a silo when missiles are lacking. Every launch goes
 * through `sendNuke`, which updates the launch history, the assumed costs and the gold reservation
 * that later decisions read.
 */
import { Difficulty, GameMode, PlayerType, UnitType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import { byDistanceTo } from "../../board/geometry";
import { UpgradeStructureExecution } from "../../execution/commands/UpgradeStructureExecution";
import { EMOJI_NUKE } from "../../execution/diplomacy/emoji";
import { NukeExecution } from "../../execution/nuke/NukeExecution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { isHardOrImpossible } from "../../rules/difficulty";
import type { AttackBehavior } from "../attack/AttackBehavior";
import type { EmojiBehavior } from "../diplomacy/EmojiBehavior";
import { GoldReservations } from "../GoldReservations";
import { randTerritoryTileArray } from "../randTerritoryTile";
import { troopsOf } from "../strength";
import { type BombType, flightPath, type Launch, NukeAim } from "./NukeAim";
import { findBestNukeTarget } from "./nukeTargets";
import { hostileSams, isTrajectoryInterceptable, reaches, samCover } from "./samReach";
import { type LaunchSlot, planSalvo } from "./samSalvo";

const RECENT_LAUNCH_TICKS = 600;

export class NukeBehavior {
  private readonly difficulty: Difficulty;
  /** Whether the nation uses atom bombs only under heavy attack. */
  private readonly isHydroNation: boolean;
  private readonly goldReservations: GoldReservations;
  /**
   * Replaced by a shorter list when old launches are removed, so hand it to `NukeAim` only after
   * that step.
   */
  private recentlySentNukes: Launch[] = [];
  /** Rise with every launch, so that the nation saves gold for a MIRV. */
  private readonly perceivedCosts: Record<BombType, bigint>;

  constructor(
    private readonly random: SeededRandom,
    private readonly game: Game,
    private readonly player: Player,
    private readonly attackBehavior: AttackBehavior,
    private readonly emojiBehavior: EmojiBehavior,
  ) {
    this.difficulty = game.config().gameConfig().difficulty;
    // Drawn once, so the preference stays the same for the life of this object. The draw also
    // moves the shared generator on, so its place among other draws affects what follows.
    this.isHydroNation = random.chance(3);
    this.goldReservations = game.singleton(GoldReservations);
    this.perceivedCosts = {
      [UnitType.AtomBomb]: this.player.costOf(UnitType.AtomBomb),
      [UnitType.HydrogenBomb]: this.player.costOf(UnitType.HydrogenBomb),
    };
  }

  maybeSendNuke(): void {
    const { random, game, player, attackBehavior } = this;
    const target = findBestNukeTarget(random, game, player, attackBehavior);
    if (target === null || player.units(UnitType.MissileSilo).length === 0) return;
    if (target.type() === PlayerType.Bot || player.isOnSameTeam(target)) return;
    if (!attackBehavior.shouldAttack(target)) return;
    const type = this.affordableBomb();
    if (type === null) return;

    const isImpossible = this.difficulty === Difficulty.Impossible;
    // The random list may repeat tiles or be shorter than asked, and the set removes repeats so
    // that no place is scored twice.
    const places = new Set(randTerritoryTileArray(random, game, target, isImpossible ? 30 : 10));
    this.removeOldNukeEvents();
    const aim = new NukeAim(game, player, target, type, this.recentlySentNukes);
    for (const structure of aim.targetStructures) places.add(structure.tile());
    const best = aim.findBest(places);
    // Below Impossible the best place is bombed even with a score of zero or less. On Impossible
    // such a place, or none at all, leads to the attack on SAM launchers.
    if (best !== null && (best.score > 0 || !isImpossible)) this.sendNuke(best.tile, type, target);
    else if (isImpossible) this.maybeDestroyEnemySam(target);
  }

  /**
   * Prefers the hydrogen bomb. Null means that nothing is launched in this call, which also rules
   * out a salvo against SAM launchers.
   */
  private affordableBomb(): BombType | null {
    if (this.canAfford(UnitType.HydrogenBomb)) return UnitType.HydrogenBomb;
    if (this.isHydroNation && !this.isUnderHeavyAttack()) return null;
    return this.canAfford(UnitType.AtomBomb) ? UnitType.AtomBomb : null;
  }

  private canAfford(type: BombType): boolean {
    if (this.game.config().isUnitDisabled(type)) return false;
    return this.goldReservations.available(this.player) >= this.getPerceivedNukeCost(type);
  }

  /**
   * The assumed cost only decides whether to launch. It starts from the price at construction and
   * changes only with launches, not with later prices.
   */
  private getPerceivedNukeCost(type: BombType): bigint {
    return this.isSavingForMirv() ? this.perceivedCosts[type] : this.player.costOf(type);
  }

  private isSavingForMirv(): boolean {
    const { game, player, difficulty } = this;
    const config = game.config();
    if (game.players().length === 2 || config.isUnitDisabled(UnitType.MIRV)) return false;
    if (config.gameConfig().gameMode === GameMode.Team) return false;
    // Total gold is compared here, including reserved gold. Above the price of a MIRV and a
    // hydrogen bomb together, a bomb no longer delays the MIRV.
    if (
      player.gold() >
      this.player.costOf(UnitType.MIRV) + this.player.costOf(UnitType.HydrogenBomb)
    )
      return false;
    return !(isHardOrImpossible(difficulty) && this.isUnderHeavyAttack());
  }

  /**
   * Equal numbers count: 1000 attacking troops against 1000 at home are a heavy attack.
   */
  private isUnderHeavyAttack(): boolean {
    return troopsOf(this.player.incomingAttacks()) >= this.player.troops();
  }

  private removeOldNukeEvents(): void {
    const now = this.game.ticks();
    // A launch exactly 600 ticks old is kept, one of 601 ticks is dropped.
    this.recentlySentNukes = this.recentlySentNukes.filter(
      ({ tick }) => now - tick <= RECENT_LAUNCH_TICKS,
    );
  }

  private sendNuke(tile: TileRef, type: BombType, target: Player, waitTicks = 0): void {
    const { game, player, perceivedCosts } = this;
    this.recentlySentNukes.push({ tick: game.ticks(), tile, type });
    // An atom bomb assumed to cost 750,000 counts as 1,125,000 after one launch and 1,687,500
    // after two. Multiplying before dividing matters, as bigint division drops the fraction: 150n
    // / 100n would be 1n.
    const growth = type === UnitType.AtomBomb ? 150n : 125n;
    perceivedCosts[type] = (perceivedCosts[type] * growth) / 100n;
    game.addExecution(new NukeExecution(type, player, tile, waitTicks));
    // The launch is only queued at this point, so the reservation keeps its price from being
    // planned for something else in the meantime.
    this.goldReservations.reserve(player, type);
    this.emojiBehavior.maybeSendEmoji(target, EMOJI_NUKE);
  }

  /** Fires more atom bombs at a SAM launcher than the launchers around it can shoot down. */
  private maybeDestroyEnemySam(target: Player): void {
    const { game, player } = this;
    if (game.config().isUnitDisabled(UnitType.AtomBomb)) return;
    // While an atom bomb of this player exists, no further salvo is planned.
    if (player.units(UnitType.AtomBomb).length > 0) return;
    const silos = player.units(UnitType.MissileSilo).filter((silo) => !silo.isUnderConstruction());
    if (silos.length === 0) return;

    const enemySams = hostileSams(game, player);
    // Half a reload time is the span in which the bombs must arrive. A cooldown of 75 ticks gives
    // a window of 37.
    const window = Math.floor(game.config().SAMCooldown() / 2);
    const price = this.player.costOf(UnitType.AtomBomb);
    let lacksSlots = false;
    // Sorted on a copy, with the lowest level first, since such a launcher has fewer shots of its
    // own to exhaust.
    for (const sam of [...target.units(UnitType.SAMLauncher)].sort(byLevel)) {
      const covering = enemySams.filter((other) => reaches(game, other, sam.tile()));
      const shots = covering.reduce((levels, other) => levels + other.level(), 0);
      // One bomb more than there are shots, and a spare for every five: 1 shot needs 2 bombs, 4
      // shots need 5 + 1 = 6 and 5 shots need 6 + 1 = 7.
      const bombs = shots + 1 + Math.floor((shots + 1) / 5);
      // The covering launchers are already counted in `shots`. Only the rest can make a missile
      // useless on its way.
      const others = enemySams.filter((other) => !covering.includes(other));
      const delays = planSalvo(this.launchSlots(silos, sam, others), bombs, window);
      if (delays === null) {
        lacksSlots = true;
      } else if (this.goldReservations.available(player) >= BigInt(delays.length) * price) {
        for (const wait of delays) this.sendNuke(sam.tile(), UnitType.AtomBomb, target, wait);
        return;
      }
    }
    // Reached only if no salvo was sent. Lack of gold alone does not lead to an upgrade.
    if (lacksSlots) this.maybeUpgradeBestProtectedSilo();
  }

  /** All loaded missiles. The nearest silo fires first, until it is empty. */
  private launchSlots(silos: readonly Unit[], sam: Unit, others: readonly Unit[]): LaunchSlot[] {
    const { game } = this;
    return [...silos].sort(byDistanceTo(game, sam.tile())).flatMap((silo) => {
      // A level holds one missile, and the queue lists those still reloading: level 5 with two in
      // the queue leaves three slots.
      const ready = silo.level() - silo.missileTimerQueue().length;
      if (ready <= 0) return [];
      const path = flightPath(game, silo.tile(), sam.tile());
      const canBeIntercepted = isTrajectoryInterceptable(game, path, others);
      return new Array<LaunchSlot>(ready).fill({ flightTicks: path.length, canBeIntercepted });
    });
  }

  private maybeUpgradeBestProtectedSilo(): void {
    const { game, player } = this;
    let best: Unit | null = null;
    // Below zero, so that a silo without any cover can still be chosen. Of silos with equal cover
    // the first one wins.
    let bestCover = -1;
    for (const silo of player.units(UnitType.MissileSilo)) {
      if (!player.canUpgradeUnit(silo)) continue;
      const cover = samCover(game, player, silo.tile());
      if (cover <= bestCover) continue;
      best = silo;
      bestCover = cover;
    }
    if (best !== null) game.addExecution(new UpgradeStructureExecution(player, best.id()));
  }
}

function byLevel(a: Unit, b: Unit): number {
  return a.level() - b.level();
}
