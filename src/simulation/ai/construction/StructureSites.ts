/*
 * Rates random tiles for a structure type and returns the best one that has room.
 * structureSpawnTile draws the candidates, builds one rating function for the type and runs it
 * over them. The ratings add up height, distances and railway links, with most distance terms
 * capped so that no single one outweighs the rest without limit. Structure positions are read when
 * a rating function is built, and reachable stations once per instance, so both go stale when the
 * land changes. Random numbers come from the generator passed in, so the order and number of draws
 * here also affect whatever draws from it next.
 */
import { Difficulty, PlayerType, UnitType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import { closestTileTo } from "../../board/geometry";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { byDifficulty } from "../../rules/difficulty";
import { coastOf } from "../frontier";
import { samCover } from "../nuke/samReach";
import { randTerritoryTileArray } from "../randTerritoryTile";
import { landDepth } from "./landDepth";
import {
  buildReachableStations,
  computeConnectivityScore,
  type ReachableStation,
} from "./railConnections";

const CANDIDATES = 25;

/** Higher values are better. */
type TileValue = (tile: TileRef) => number;

/**
 * Finds tiles for new structures. Keeps data about the land, so every turn needs a new instance.
 */
export class StructureSites {
  private readonly difficulty: Difficulty;
  private readonly borderSpacing: number;
  private readonly structureSpacing: number;
  /**
   * Filled by connectivity when first needed. Null means not built yet, while an empty list is a
   * finished result and is not built again.
   */
  private reachableStations: readonly ReachableStation[] | null = null;

  constructor(
    private readonly random: SeededRandom,
    private readonly game: Game,
    private readonly player: Player,
  ) {
    const config = game.config();
    this.difficulty = config.gameConfig().difficulty;
    // The basic distance for all spacing below. If it were 30, depth behind the border would count
    // up to 30, and the gap between structures up to 60.
    this.borderSpacing = config.nukeMagnitudes(UnitType.AtomBomb).outer;
    this.structureSpacing = 2 * this.borderSpacing;
  }

  /** The best of several random tiles on which the player can build, or null. */
  structureSpawnTile(type: UnitType): TileRef | null {
    const { random, game, player } = this;
    const candidates =
      type === UnitType.Port
        ? this.randCoastalTileArray(CANDIDATES)
        : randTerritoryTileArray(random, game, player, CANDIDATES);
    if (candidates.length === 0) return null;
    const worthOf = this.structureSpawnTileValue(type);
    // The candidates and the rating function, which may both use random numbers, come before this
    // check. Moving it up would shift later draws whenever the type can't be built.
    if (worthOf === null || !player.canBuildUnitType(type)) return null;

    let best: TileRef | null = null;
    let bestValue = 0;
    for (const tile of candidates) {
      const value = worthOf(tile);
      // The first tile with room is taken whatever its value, even 0. After that only a higher
      // value wins, so a tie keeps the earlier tile, and room is checked just for tiles that could
      // win.
      if (best !== null && value <= bestValue) continue;
      if (!player.hasRoomNear(type, tile)) continue;
      best = tile;
      bestValue = value;
    }
    return best;
  }

  private randCoastalTileArray(n: number): TileRef[] {
    const coast = coastOf(this.game, this.player);
    if (coast.length <= n) return coast;
    const drawn: TileRef[] = [];
    while (drawn.length < n) {
      // The splice takes the tile out of the coast, so no entry is drawn twice. It also shortens
      // the array that coastOf returned. The loop can finish because the coast has more than n
      // tiles here.
      drawn.push(...coast.splice(this.random.nextInt(0, coast.length), 1));
    }
    return drawn;
  }

  private structureSpawnTileValue(type: UnitType): TileValue | null {
    switch (type) {
      case UnitType.Port:
        return this.portValue();
      case UnitType.MissileSilo:
        return this.missileSiloValue();
      case UnitType.Factory:
        return this.factoryValue();
      case UnitType.City:
        return this.cityValue();
      case UnitType.DefensePost:
        return this.defensePostValue();
      case UnitType.SAMLauncher:
        return this.samLauncherValue();
      default:
        throw new Error(`Value function not implemented for ${type}`);
    }
  }

  private portValue(): TileValue {
    const spacing = this.structureSpacing;
    const ports = this.tilesOf(UnitType.Port);
    // Without another port the distance is infinite, so the cap gives every candidate the same
    // value and the first one with room wins.
    return (tile) => Math.min(spacing, this.distanceToOther(ports, tile));
  }

  private missileSiloValue(): TileValue {
    const fromSilos = this.awayFromOwnKind(UnitType.MissileSilo);
    return (tile) => this.safety(tile) + fromSilos(tile);
  }

  private factoryValue(): TileValue {
    const reach = this.game.config().trainStationMaxRange();
    // Distance between factories counts up to the train range instead of the usual spacing, so a
    // gap wider than trains can bridge earns nothing more.
    const fromFactories = this.awayFromOwnKind(UnitType.Factory, reach);
    const fromCities = this.awayFrom(UnitType.City);
    const connectivity = this.connectivity();
    return (tile) =>
      this.safety(tile) + fromFactories(tile) + fromCities(tile) + connectivity(tile);
  }

  private cityValue(): TileValue {
    const fromCities = this.awayFromOwnKind(UnitType.City);
    const fromFactories = this.awayFrom(UnitType.Factory);
    const connectivity = this.connectivity();
    return (tile) =>
      this.safety(tile) + fromCities(tile) + fromFactories(tile) + connectivity(tile);
  }

  /** Null without a stronger enemy at the border. */
  private defensePostValue(): TileValue | null {
    const { game, player, borderSpacing } = this;
    const isThreat = (other: Player) =>
      other !== player && other.type() !== PlayerType.Bot && other.troops() > player.troops();
    const isNeeded = game
      .players()
      .some(
        (other) => isThreat(other) && !player.isFriendly(other) && player.sharesBorderWith(other),
      );
    if (!isNeeded) return null;

    const fromPosts = this.awayFromOwnKind(UnitType.DefensePost);
    return (tile) => {
      let value = game.magnitude(tile) + fromPosts(tile);
      const [border, distance] = closestTileTo(game, player.borderTiles().toArray(), tile);
      if (border === null) return value;
      // Peaks at borderSpacing behind the border and falls off on both sides. With a spacing of
      // 30, a distance of 10 adds 10, 30 adds 30, 45 adds 15, and 60 or more adds nothing.
      value += Math.max(0, borderSpacing - Math.abs(borderSpacing - distance));
      const owners = game.neighbors(border).map((next) => game.owner(next));
      // The set counts an owner once, even if several of its tiles touch this border tile. The
      // worse the relation, the larger the bonus.
      for (const other of new Set(owners)) {
        if (!other.isPlayer() || !isThreat(other)) continue;
        value += borderSpacing * (3 - player.relation(other));
      }
      return value;
    };
  }

  private samLauncherValue(): TileValue {
    const { game, player, difficulty, structureSpacing } = this;
    const fromLaunchers = this.awayFromOwnKind(UnitType.SAMLauncher);
    if (difficulty === Difficulty.Easy) return (tile) => this.safety(tile) + fromLaunchers(tile);

    const countsLevels = difficulty !== Difficulty.Medium;
    // Decided once per rating function, so all candidates are compared by the same rule. Easy
    // returns earlier and uses no random number here.
    const countsCover = this.random.nextInt(0, 100) < 25;
    const worthOfStructures = player
      .units(UnitType.City, UnitType.Factory, UnitType.MissileSilo, UnitType.Port)
      .map((unit) => ({
        place: unit.tile(),
        worth:
          (structureSpacing * (countsLevels ? unit.level() : 1)) /
          (countsCover ? 1 + samCover(game, player, unit.tile()) : 1),
      }));
    const range = game.config().defaultSamRange();
    return (tile) => {
      let value = this.safety(tile) + fromLaunchers(tile);
      for (const { place, worth } of worthOfStructures) {
        if (game.euclideanDistSquared(tile, place) <= range * range) value += worth;
      }
      return value;
    };
  }

  /** Higher on high ground and far from the border. */
  private safety(tile: TileRef): number {
    // The depth part is 0 on a border tile and stops growing at borderSpacing.
    return this.game.magnitude(tile) + landDepth(this.game.map(), tile, this.borderSpacing);
  }

  private tilesOf(type: UnitType): TileRef[] {
    return this.player.units(type).map((unit) => unit.tile());
  }

  /**
   * Skips a place on the tile itself, so a structure standing there doesn't count as its own
   * neighbour. Returns infinity if no other place is left, which callers must handle.
   */
  private distanceToOther(places: readonly TileRef[], tile: TileRef): number {
    let shortest = Number.POSITIVE_INFINITY;
    for (const place of places) {
      if (place !== tile) shortest = Math.min(shortest, this.game.manhattanDist(place, tile));
    }
    return shortest;
  }

  /** The distance to the nearest structure of this type, up to `limit`. 0 if there is none. */
  private awayFromOwnKind(type: UnitType, limit = this.structureSpacing): TileValue {
    const places = this.tilesOf(type);
    return (tile) => {
      const distance = this.distanceToOther(places, tile);
      return distance === Number.POSITIVE_INFINITY ? 0 : Math.min(limit, distance);
    };
  }

  private awayFrom(type: UnitType): TileValue {
    const places = this.tilesOf(type);
    if (places.length === 0) return () => 0;
    // Unlike distanceToOther, this counts a structure on the tile itself.
    return (tile) => Math.min(this.structureSpacing, closestTileTo(this.game, places, tile)[1]);
  }

  /** Rates the railway connections of a tile. On lower levels, the player often ignores them. */
  private connectivity(): TileValue {
    if (!this.shouldUseConnectivityScore()) return () => 0;
    this.reachableStations ??= buildReachableStations(this.game, this.player);
    const stations = this.reachableStations;
    // The factor puts the score on the scale of the distances: a station of weight 1 is worth as
    // much as a full gap between structures.
    return (tile) => this.structureSpacing * computeConnectivityScore(this.game, tile, stations);
  }

  private shouldUseConnectivityScore(): boolean {
    // Easy never passes, because no draw is below 0, but it still uses up a random number.
    return this.random.nextInt(0, 100) < byDifficulty(this.difficulty, [0, 60, 75, 100]);
  }
}
