/*
 * Rates tiles for a single bomb and finds the best one that is allowed. The score adds up the
 * structures in the blast and takes off something for a long flight and for earlier launches
 * nearby. A place that beats the best score so far must then pass slower checks of land, silo,
 * team mates and, on the higher levels, interception. Settings, silos and target structures are
 * read once at construction, so an instance does not notice structures that are built or lost
 * later.
 */
import { Difficulty, GameMode, type StructureType, UnitType } from "../../../protocol/vocabulary";
import type { TileRef } from "../../board/GameMap";
import { closestTileTo, everyOnSquareRing } from "../../board/geometry";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { ParabolaUniversalPathFinder } from "../../pathfinding/air/ParabolaUniversalPathFinder";
import { isHardOrImpossible } from "../../rules/difficulty";
import type { NukeMagnitude } from "../../rules/nukes";
import { hostileSams, isTrajectoryInterceptable } from "./samReach";

export type BombType = UnitType.AtomBomb | UnitType.HydrogenBomb;

/**
 * `NukeAim` reads the tile and the type, but not the tick.
 */
export interface Launch {
  tick: number;
  tile: TileRef;
  type: BombType;
}

/**
 * The first part of the type demands a value for each kind of structure, while the second allows a
 * lookup with any unit type. SAM launchers are 0 here because `worthOfOutrangedSams` counts them
 * separately.
 */
const worthPerLevel: Readonly<Record<StructureType, number> & Partial<Record<UnitType, number>>> = {
  [UnitType.City]: 25_000,
  [UnitType.DefensePost]: 5_000,
  [UnitType.MissileSilo]: 50_000,
  [UnitType.Port]: 15_000,
  [UnitType.Factory]: 15_000,
  [UnitType.SAMLauncher]: 0,
};

/**
 * Squared, so that it can be compared with squared distances without a root.
 */
const NEAR_SAM_SQUARED = 50 * 50;
const LOSS_PER_TILE_OF_FLIGHT = 30;

/** Finds the tile where one bomb does the most damage. Every bomb needs a new instance. */
export class NukeAim {
  private readonly difficulty: Difficulty;
  private readonly isTeamGame: boolean;
  private readonly magnitude: NukeMagnitude;
  /** Sorted from west to east. */
  private readonly silos: readonly TileRef[];
  readonly targetStructures: readonly Unit[];

  constructor(
    private readonly game: Game,
    private readonly player: Player,
    private readonly target: Player,
    private readonly type: BombType,
    private readonly recentlySentNukes: readonly Launch[],
  ) {
    const { difficulty, gameMode } = game.config().gameConfig();
    this.difficulty = difficulty;
    this.isTeamGame = gameMode === GameMode.Team;
    this.magnitude = game.config().nukeMagnitudes(type);
    // `map` creates a new array, so the sort does not reorder the player's own list of units.
    this.silos = player
      .units(UnitType.MissileSilo)
      .map((silo) => silo.tile())
      .sort((a, b) => game.x(a) - game.x(b));
    this.targetStructures = target.structures();
  }

  /** The tile with the highest score, or null if no tile is possible. */
  findBest(places: Iterable<TileRef>): { tile: TileRef; score: number } | null {
    let best: TileRef | null = null;
    // Lets a tile with score 0 win, but not the -1 that `nukeTileScore` returns near a SAM
    // launcher. On equal scores the earlier place stays.
    let bestScore = -1;
    for (const tile of places) {
      const score = this.nukeTileScore(tile);
      // `isGoodPlace` is slower than the score, so it comes second.
      if (score <= bestScore || !this.isGoodPlace(tile)) continue;
      best = tile;
      bestScore = score;
    }
    return best === null ? null : { tile: best, score: bestScore };
  }

  nukeTileScore(tile: TileRef): number {
    const { game, difficulty, recentlySentNukes } = this;
    if (difficulty === Difficulty.Medium && this.isNearSamOfTarget(tile)) return -1;
    let score = this.worthInBlast(tile);
    if (difficulty === Difficulty.Impossible && this.type === UnitType.HydrogenBomb) {
      score += this.worthOfOutrangedSams(tile);
    }
    const loss = LOSS_PER_TILE_OF_FLIGHT * this.distanceFromSilo(tile);
    // A long flight takes away at most 80% of the worth. For 25,000 at 1,000 tiles, the loss of
    // 30,000 would give -5,000, so the score is 5,000.
    score = Math.max(0.2 * score, score - loss);
    // Has to come after the lower limit above, which would otherwise cancel the penalty. The
    // radius is that of the earlier bomb, not of the new one.
    for (const launch of recentlySentNukes) {
      const { inner } = game.config().nukeMagnitudes(launch.type);
      if (game.euclideanDistSquared(tile, launch.tile) <= inner * inner) score -= 1_000_000;
    }
    return score;
  }

  /**
   * Each level counts in full: a city of level 2 and a port of level 1 give 50,000 + 15,000 =
   * 65,000. A structure exactly at the outer radius still counts.
   */
  private worthInBlast(tile: TileRef): number {
    const { outer } = this.magnitude;
    let worth = 0;
    for (const structure of this.targetStructures) {
      if (this.game.euclideanDistSquared(tile, structure.tile()) > outer * outer) continue;
      worth += structure.level() * (worthPerLevel[structure.type()] ?? 0);
    }
    return worth;
  }

  private isNearSamOfTarget(tile: TileRef): boolean {
    return this.targetStructures.some(
      (structure) =>
        structure.type() === UnitType.SAMLauncher &&
        this.game.euclideanDistSquared(tile, structure.tile()) <= NEAR_SAM_SQUARED,
    );
  }

  /** The value of SAM launchers that the blast hits, but whose range does not reach its centre. */
  private worthOfOutrangedSams(tile: TileRef): number {
    const { game } = this;
    let worth = 0;
    const nearby = game.nearbyUnits(tile, this.magnitude.outer, UnitType.SAMLauncher);
    for (const { unit, distSquared } of nearby) {
      const level = unit.level();
      const range = game.config().samRange(level);
      // A launcher of level 2 adds 200,000 if its range ends before the centre. From level 5 on,
      // launchers add nothing.
      if (level < 5 && distSquared > range * range) worth += 100_000 * level;
    }
    return worth;
  }

  /**
   * Measures the straight line from the nearest silo, not the curved flight. It needs a player who
   * had a silo at construction, and throws otherwise.
   */
  private distanceFromSilo(tile: TileRef): number {
    const [silo] = closestTileTo(this.game, this.silos, tile);
    if (silo === null) throw new Error("Missing result");
    return Math.sqrt(this.game.euclideanDistSquared(silo, tile));
  }

  private isGoodPlace(tile: TileRef): boolean {
    const { outer } = this.magnitude;
    // Two square rings stand in for the whole blast area, which saves testing every tile inside.
    // With an outer radius of 25, the rings have radius 25 and 12.
    if (!this.isValidRing(tile, outer) || !this.isValidRing(tile, Math.floor(outer / 2))) {
      return false;
    }
    // `canBuild` returns the tile of the launching silo, which is where the flight path below
    // starts. Compare it with `false`, since a tile can be 0.
    const silo = this.player.canBuild(this.type, tile);
    if (silo === false || this.isTeammateAlreadyNukingThisSpot(tile)) return false;
    return !isHardOrImpossible(this.difficulty) || !this.isInterceptable(silo, tile);
  }

  private isValidRing(tile: TileRef, radius: number): boolean {
    return everyOnSquareRing(this.game, tile, radius, (place) => this.isValidNukeTile(place));
  }

  /**
   * On lower levels, only the target's land is valid. On higher levels, unowned land is, too, and
   * in team games the land of all enemies.
   */
  private isValidNukeTile(tile: TileRef): boolean {
    const { game, player, target } = this;
    if (game.ownerID(tile) === target.smallID()) return true;
    if (!isHardOrImpossible(this.difficulty)) return false;
    const owner = game.owner(tile);
    if (!owner.isPlayer()) return true;
    // Reached on Hard and Impossible only. The nation's own land and that of friends stay invalid
    // in team games as well.
    return this.isTeamGame && owner !== player && !player.isFriendly(owner);
  }

  private isTeammateAlreadyNukingThisSpot(tile: TileRef): boolean {
    const { game, player } = this;
    if (!this.isTeamGame || this.difficulty === Difficulty.Easy) return false;
    return game.units(UnitType.AtomBomb, UnitType.HydrogenBomb).some((bomb) => {
      const goal = bomb.targetTile();
      if (goal === undefined || !player.isFriendly(bomb.owner())) return false;
      // The sum of both inner radii keeps the inner blasts apart. With radii of 12 and 12, a goal
      // 24 tiles away is refused and one 25 away is accepted.
      const reach = this.magnitude.inner + game.config().nukeMagnitudes(bomb.type()).inner;
      return game.euclideanDistSquared(tile, goal) <= reach * reach;
    });
  }

  private isInterceptable(silo: TileRef, tile: TileRef): boolean {
    const { game, player } = this;
    const sams = hostileSams(game, player);
    // Without hostile launchers the flight path is not computed at all.
    return sams.length > 0 && isTrajectoryInterceptable(game, flightPath(game, silo, tile), sams);
  }
}

/** The path of a bomb, with one tile for every tick. */
export function flightPath(game: Game, from: TileRef, to: TileRef): TileRef[] {
  // The speed serves as the step length, which is why each tile of the path stands for one tick.
  const increment = game.config().defaultNukeSpeed();
  return new ParabolaUniversalPathFinder(game, { increment }).findPath(from, to);
}
