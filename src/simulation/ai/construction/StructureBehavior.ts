/*
 * Decides what a nation builds or upgrades next. Each call of `handleStructures` goes through the
 * planned types by priority, compares the number owned with a share of the city count, checks the
 * gold and places one order, falling back to a city. Tiles come from `StructureSites`; on crowded
 * land an existing structure is upgraded instead. While the player saves for bombs, prices are
 * inflated, which slows down building. An order is a queued execution together with a reservation
 * of its gold.
 */
import { type Difficulty, structureTypes, UnitType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import { UpgradeStructureExecution } from "../../execution/commands/UpgradeStructureExecution";
import { ConstructionExecution } from "../../execution/construction/ConstructionExecution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { byDifficulty } from "../../rules/difficulty";
import { hasCoast } from "../frontier";
import { GoldReservations } from "../GoldReservations";
import { coveringSams } from "../nuke/samReach";
import { StructureSites } from "./StructureSites";

interface StructureRatio {
  /**
   * The planned number is the city count times this, rounded down: with 0.75, one city gives 0,
   * two give 1 and four give 3.
   */
  ratioPerCity: number;
  /** How much each owned structure raises the perceived cost of the next one. */
  perceivedCostIncreasePerOwned: number;
}

const MAX_SILOS = 3;
const TILES_PER_DEFENSE_POST = 5000;
/** With less land for each structure, the player upgrades structures first. */
const TILES_PER_STRUCTURE = 1500;
/** If cities are disabled, this much land counts as a city. */
const TILES_PER_CITY = 2000;

/** In the order of their priority. If none is needed, the player builds a city. */
const plannedTypes = [
  UnitType.DefensePost,
  UnitType.Port,
  UnitType.Factory,
  UnitType.SAMLauncher,
  UnitType.MissileSilo,
] as const;

/**
 * Cities have no entry: they aren't limited by a share, and their perceived cost uses the default
 * increase of 1.
 */
function getStructureRatios(difficulty: Difficulty): ReadonlyMap<UnitType, StructureRatio> {
  const samRatio = byDifficulty(difficulty, [0.15, 0.2, 0.25, 0.3]);
  return new Map([
    [UnitType.Port, { ratioPerCity: 0.75, perceivedCostIncreasePerOwned: 1 }],
    [UnitType.Factory, { ratioPerCity: 0.75, perceivedCostIncreasePerOwned: 1 }],
    [UnitType.DefensePost, { ratioPerCity: 0.25, perceivedCostIncreasePerOwned: 1 }],
    [UnitType.SAMLauncher, { ratioPerCity: samRatio, perceivedCostIncreasePerOwned: 0.5 }],
    [UnitType.MissileSilo, { ratioPerCity: 0.2, perceivedCostIncreasePerOwned: 1 }],
  ]);
}

export class StructureBehavior {
  private readonly difficulty: Difficulty;
  private readonly ratios: ReadonlyMap<UnitType, StructureRatio>;

  constructor(
    private readonly random: SeededRandom,
    private readonly game: Game,
    private readonly player: Player,
  ) {
    this.difficulty = game.config().gameConfig().difficulty;
    this.ratios = getStructureRatios(this.difficulty);
  }

  /** Orders at most one new structure or upgrade. Returns whether it has ordered one. */
  handleStructures(): boolean {
    const { game, player } = this;
    const sites = new StructureSites(this.random, game, player);
    const hasCities = this.isEnabled(UnitType.City);
    // Without cities the land stands in for them: 7,000 tiles count as 3. The minimum of 1 applies
    // to very small land.
    const cityCount = hasCities
      ? player.unitsOwned(UnitType.City)
      : Math.max(1, Math.floor(player.numTilesOwned() / TILES_PER_CITY));
    // A type that is wanted but finds no place doesn't end the search; the next one gets its turn.
    for (const type of plannedTypes) {
      if (!this.isUseful(type) || !this.shouldBuildStructure(type, cityCount)) continue;
      if (this.maybeSpawnStructure(type, sites)) return true;
    }
    // Cities have no upper limit here. Only the gold and a free place decide.
    if (!hasCities || !this.canSpareCost(UnitType.City)) return false;
    return this.maybeSpawnStructure(UnitType.City, sites);
  }

  private isEnabled(type: UnitType): boolean {
    return !this.game.config().isUnitDisabled(type);
  }

  private isUseful(type: UnitType): boolean {
    if (!this.isEnabled(type)) return false;
    // SAMs and silos are tied together: both are pointless unless silos and at least one kind of
    // bomb are enabled.
    if (type !== UnitType.MissileSilo && type !== UnitType.SAMLauncher) return true;
    return (
      this.isEnabled(UnitType.MissileSilo) &&
      [UnitType.AtomBomb, UnitType.HydrogenBomb, UnitType.MIRV].some((bomb) => this.isEnabled(bomb))
    );
  }

  private shouldBuildStructure(type: UnitType, cityCount: number): boolean {
    const { game, player } = this;
    const ratio = this.ratios.get(type)?.ratioPerCity ?? 0;
    const owned = player.unitsOwned(type);
    // Eight cities with a ratio of 0.25 allow two posts, so a third isn't planned. A type without
    // a ratio gets 0 and is never planned.
    if (owned >= Math.floor(cityCount * ratio) || !this.canSpareCost(type)) return false;
    if (type === UnitType.MissileSilo && owned >= MAX_SILOS) return false;
    if (type === UnitType.DefensePost) {
      const tiles = player.numTilesOwned();
      // Limits posts by land as well. On 12,000 tiles, 2 posts are 1 per 6000 and another is
      // allowed; 3 are 1 per 4000 and enough. The check for 0 tiles avoids a division by 0.
      if (tiles > 0 && owned / tiles >= 1 / TILES_PER_DEFENSE_POST) return false;
    }
    // `hasCoast` searches the whole border, so it is only called if needed.
    if (type === UnitType.Port) return hasCoast(game, player);
    if (type !== UnitType.Factory || !this.isEnabled(UnitType.Port)) return true;
    // With ports available, factories get only a third of their share: for eight cities floor(8 *
    // 0.2475) = 1 instead of 6. The full share holds inland. The order of the two conditions
    // avoids the border search while the lower limit isn't reached.
    return owned < Math.floor(cityCount * (ratio * 0.33)) || !hasCoast(game, player);
  }

  private maybeSpawnStructure(type: UnitType, sites: StructureSites): boolean {
    const { game, player } = this;
    // On dense land an upgrade comes first. A new structure is still built if the player has none
    // of this type.
    if (player.canUpgradeUnitType(type) && this.isDense()) {
      const existing = player.units(type);
      const unit = this.findBestStructureToUpgrade(existing);
      if (unit !== null) {
        game.addExecution(new UpgradeStructureExecution(player, unit.id()));
        game.singleton(GoldReservations).reserve(player, type);
        return true;
      }
      // Structures of this type exist but none can be upgraded now. Returning false keeps dense
      // land from filling up further and lets the caller try the next type.
      if (existing.length > 0) return false;
    }
    const tile = sites.structureSpawnTile(type);
    if (tile === null) return false;
    game.addExecution(new ConstructionExecution(player, type, tile));
    // As with upgrades, the reservation goes with the order, because the execution is only queued
    // at this point.
    game.singleton(GoldReservations).reserve(player, type);
    return true;
  }

  private isDense(): boolean {
    // Counts structures, not their levels, so upgrades don't make the land any denser. On 15,000
    // tiles the limit is 10, and the eleventh structure makes it dense.
    const structures = this.player.units(...structureTypes.types).length;
    return structures > this.player.numTilesOwned() / TILES_PER_STRUCTURE;
  }

  private canSpareCost(type: UnitType): boolean {
    return this.player.gold() >= this.getPerceivedCost(type);
  }

  /** Higher than the real cost while the player saves for bombs. */
  private getPerceivedCost(type: UnitType): bigint {
    const { player } = this;
    const cost = this.player.costOf(type);
    const target = this.getSaveUpTarget();
    // Once the gold reaches the savings target, the real cost applies again and building is no
    // longer slowed.
    if (player.gold() >= target) return cost;
    const increase = this.ratios.get(type)?.perceivedCostIncreasePerOwned ?? 1;
    // With a cost of 100,000 and three owned, an increase of 1 gives 400,000 and one of 0.5 gives
    // 250,000. The fractional factor needs a `Number`, and `Math.ceil` is required because
    // `BigInt` throws on fractions.
    return BigInt(Math.ceil(Number(cost) * (1 + increase * player.unitsOwned(type))));
  }

  private getSaveUpTarget(): bigint {
    // The most powerful enabled bomb sets the target. A target of 0 switches the higher prices
    // off, since any amount of gold reaches it.
    if (!this.isEnabled(UnitType.MissileSilo)) return 0n;
    if (this.isEnabled(UnitType.MIRV)) {
      return this.player.costOf(UnitType.MIRV) + this.player.costOf(UnitType.HydrogenBomb);
    }
    if (this.isEnabled(UnitType.HydrogenBomb))
      return 5n * this.player.costOf(UnitType.HydrogenBomb);
    if (this.isEnabled(UnitType.AtomBomb)) return 20n * this.player.costOf(UnitType.AtomBomb);
    return 0n;
  }

  /** Usually the best protected structure, but on lower levels often a random one. */
  private findBestStructureToUpgrade(units: readonly Unit[]): Unit | null {
    const { random, game, player } = this;
    const upgradable = units.filter((unit) => player.canUpgradeUnit(unit));
    if (upgradable.length === 0) return null;
    // The percentage of turns with a purely random choice, falling from 70 to 10 as the difficulty
    // rises.
    if (random.nextInt(0, 100) < byDifficulty(this.difficulty, [70, 40, 25, 10])) {
      return random.randElement(upgradable);
    }
    const ranked = upgradable
      .map((unit) => {
        // The small random part orders structures with equal cover. It stays below the 10 points
        // of a single SAM, so it can't outweigh one more launcher of level 1.
        let score = random.nextInt(0, 5);
        for (const sam of coveringSams(game, player, unit.tile())) {
          // A SAM of level 1 adds 10 points and one of level 3 adds 10 + 2 * 7.5 = 25, so one
          // strong launcher beats two weak ones.
          score += 10 + (sam.level() - 1) * 7.5;
        }
        return { unit, score };
      })
      .sort((a, b) => b.score - a.score)
      .map(({ unit }) => unit);
    // Even the ranked choice varies: a draw decides between the best structure and one of the next
    // two. With two structures, index 1 is the only alternative.
    if (ranked.length === 1 || !random.chance(2)) return ranked[0];
    return ranked[ranked.length === 2 ? 1 : random.nextInt(1, 3)];
  }
}
