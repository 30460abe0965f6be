/*
 * Keeps the railway of a match: stations, the railroads between them, and clusters of stations
 * that are connected. A new station first splits railroads that pass close by, and only if there
 * are none does it lay its own to stations in range; then the clusters it touches are merged.
 * Removing a station merely marks its cluster as dirty, and `recomputeClusters` divides it later.
 * Until that call, a cluster can hold stations with no connection between them.
 */
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { UnitType } from "../../../protocol/vocabulary";
import type { TileRef } from "../../board/GameMap";
import type { NearbyUnit } from "../../board/UnitGrid";
import type { Game } from "../../model/Game";
import type { RailNetwork } from "../../model/Rail";
import type { Unit } from "../../model/Unit";
import { RailPathFinderService } from "./RailPathFinderService";
import { RailroadImpl } from "./RailroadImpl";
import { RailroadSpatialGrid } from "./RailroadSpatialGrid";
import { StationClusterImpl } from "./StationClusterImpl";
import { StationManager } from "./StationManager";
import { stationsWithin } from "./stationsWithin";
import type { TrainStationImpl } from "./TrainStationImpl";

/** Stations that are at most this many railroads away get no railroad of their own. */
const MAX_CONNECTION_DISTANCE = 4;
/**
 * Used for splitting, for `overlappingRailroads` and for the preview, so that they agree on which
 * railroads are close.
 */
const STATION_RADIUS = 3;
const GRID_CELL_SIZE = 4;
const MAX_GHOST_PATHS = 5;

/** Get it with `game.singleton(RailNetworkImpl)` to change the railway of a match. */
export class RailNetworkImpl implements RailNetwork {
  private readonly stationManager = new StationManager();
  private readonly paths: RailPathFinderService;
  private readonly railGrid: RailroadSpatialGrid;
  /** Clusters that may have split into parts without a connection. */
  private readonly dirtyClusters = new Set<StationClusterImpl>();
  /**
   * Numbers the railroads. Both parts of a split railroad get new numbers, and none is used twice.
   */
  private nextId = 0;

  constructor(private readonly game: Game) {
    this.paths = new RailPathFinderService(game, this.stationManager);
    this.railGrid = new RailroadSpatialGrid(game, GRID_CELL_SIZE);
  }

  stations(): ReadonlySet<TrainStationImpl> {
    return this.stationManager.getAll();
  }

  findStation(unit: Unit): TrainStationImpl | null {
    return this.stationManager.findStation(unit);
  }

  findStationsPath(from: TrainStationImpl, to: TrainStationImpl): TrainStationImpl[] {
    return this.paths.findStationsPath(from, to);
  }

  /** Makes a structure a station, if it is none yet, and connects it to the railway. */
  connectStation(unit: Unit): TrainStationImpl {
    const known = this.findStation(unit);
    if (known) return known;
    const station = this.stationManager.addStation(unit);
    const clusters = this.snapToRailroads(station);
    // Runs only if no railroad was split. It fills the same set, which is why the next line tests
    // the size again.
    if (clusters.size === 0) this.buildRailroads(station, clusters);
    if (clusters.size === 0) new StationClusterImpl().addStation(station);
    // The station has been added to more than one cluster by now, and it links them, so they must
    // become one.
    if (clusters.size > 1) this.mergeClusters(clusters);
    return station;
  }

  /** Splits every railroad that passes close to the station, and connects both parts to it. */
  private snapToRailroads(station: TrainStationImpl): Set<StationClusterImpl> {
    const clusters = new Set<StationClusterImpl>();
    for (const railroad of this.railGrid.query(station.tile(), STATION_RADIUS)) {
      const cut = railroad.getClosestTileIndex(this.game, station.tile());
      // The railroad merely begins here. A cut at 0 would leave the first part without tiles.
      if (cut === 0) continue;
      const { from, to, tiles } = railroad;
      this.removeRailroad(railroad);
      // The closest tile goes to the second part: 30 tiles cut at 12 become tiles 0 to 11 and 12
      // to 29.
      const first = new RailroadImpl(this.nextId++, from, station, tiles.slice(0, cut));
      const second = new RailroadImpl(this.nextId++, station, to, tiles.slice(cut));
      this.addRailroad(second);
      this.addRailroad(first);
      this.game.addUpdate({
        type: GameUpdateType.RailroadSnapEvent,
        originalId: railroad.id,
        newId1: first.id,
        newId2: second.id,
        tiles1: [...first.tiles],
        tiles2: [...second.tiles],
      });
      // One end is enough, because both ends of a railroad belong to the same cluster.
      joinCluster(station, from, clusters);
    }
    return clusters;
  }

  private buildRailroads(station: TrainStationImpl, clusters: Set<StationClusterImpl>): void {
    let reachable = stationsWithin(station, MAX_CONNECTION_DISTANCE);
    for (const { unit, distSquared } of this.structuresInRange(station.tile())) {
      const other = this.findStation(unit);
      // The list also contains the new station itself, at distance 0, which counts as too close.
      if (!other || reachable.has(other) || this.isTooClose(distSquared)) continue;
      const tiles = this.paths.findTilePath(station.tile(), other.tile());
      // An empty path means that no route was found.
      if (tiles.length === 0) continue;
      const railroad = new RailroadImpl(this.nextId++, station, other, tiles);
      this.game.addUpdate({
        type: GameUpdateType.RailroadConstructionEvent,
        id: railroad.id,
        tiles,
      });
      this.addRailroad(railroad);
      joinCluster(station, other, clusters);
      // The new railroad also brings the neighbours of the other station within reach, so farther
      // structures in the list may no longer need one.
      reachable = stationsWithin(station, MAX_CONNECTION_DISTANCE);
    }
  }

  removeStation(unit: Unit): void {
    const station = this.findStation(unit);
    if (!station) return;
    for (const railroad of station.getRailroads()) {
      this.removeRailroad(railroad);
      this.game.addUpdate({ type: GameUpdateType.RailroadDestructionEvent, id: railroad.id });
    }
    this.stationManager.removeStation(station);
    unit.setTrainStation(false);

    const cluster = station.getCluster();
    if (!cluster) return;
    cluster.removeStation(station);
    // An empty cluster has nothing left to divide. Any other may have lost the station that held
    // it together.
    if (cluster.size() === 0) this.dirtyClusters.delete(cluster);
    else this.dirtyClusters.add(cluster);
  }

  /**
   * Searches the connections of dirty clusters and moves separated parts to new ones. If a station
   * between A and B was removed, A is found alone and moves out, and then B is the last part and
   * stays.
   */
  recomputeClusters(): void {
    for (const cluster of this.dirtyClusters) {
      const remaining = new Set(cluster.stations);
      // Deleting from a set during its loop is allowed, and deleted stations are not visited. Each
      // station reached here therefore starts a part that has not been seen yet.
      for (const station of remaining) {
        const part = stationsWithin(station, Number.POSITIVE_INFINITY);
        for (const joined of part) remaining.delete(joined);
        // The last part stays in the old cluster.
        if (remaining.size > 0) new StationClusterImpl().addStations(part);
      }
    }
    this.dirtyClusters.clear();
  }

  private mergeClusters(clusters: ReadonlySet<StationClusterImpl>): void {
    const merged = new StationClusterImpl();
    for (const cluster of clusters) {
      merged.addStations(cluster.stations);
      // The mark must move to the merged cluster, or a part that was cut off earlier would stay in
      // it for good.
      if (this.dirtyClusters.delete(cluster)) this.dirtyClusters.add(merged);
    }
  }

  overlappingRailroads(tile: TileRef): number[] {
    return Array.from(this.railGrid.query(tile, STATION_RADIUS), (railroad) => railroad.id);
  }

  /**
   * Previews the railroads that `connectStation` would lay, without changing the railway. The
   * result is empty for other types, without a factory in range, and where an existing railroad
   * would be split instead.
   */
  computeGhostRailPaths(type: UnitType, tile: TileRef): TileRef[][] {
    const { game } = this;
    if (type !== UnitType.City && type !== UnitType.Port) return [];
    if (this.railGrid.query(tile, STATION_RADIUS).size > 0) return [];
    const range = game.config().trainStationMaxRange();
    if (!game.hasUnitNearby(tile, range, UnitType.Factory)) return [];

    const ghostPaths: TileRef[][] = [];
    const reachable = new Set<TrainStationImpl>();
    for (const { unit, distSquared } of this.structuresInRange(tile)) {
      if (ghostPaths.length === MAX_GHOST_PATHS) break;
      const station = this.findStation(unit);
      if (!station || reachable.has(station) || this.isTooClose(distSquared)) continue;
      const tiles = this.paths.findTilePath(tile, station.tile());
      if (tiles.length === 0) continue;
      ghostPaths.push(tiles);
      // One less than the limit, because the planned railroad counts too: a station three
      // railroads behind this one would be four away from the new structure.
      for (const near of stationsWithin(station, MAX_CONNECTION_DISTANCE - 1)) reachable.add(near);
    }
    return ghostPaths;
  }

  /** Structures that can be stations, the nearest first. */
  private structuresInRange(tile: TileRef): NearbyUnit<Unit>[] {
    return this.game
      .nearbyUnits(tile, this.game.config().trainStationMaxRange(), [
        UnitType.City,
        UnitType.Factory,
        UnitType.Port,
      ])
      .sort((a, b) => a.distSquared - b.distSquared);
  }

  private isTooClose(distSquared: number): boolean {
    const minRange = this.game.config().trainStationMinRange();
    // Compares squares to avoid a root. The limit itself is too close: with a minimum of 15, a
    // squared distance of 225 is refused and 256 is accepted.
    return distSquared <= minRange * minRange;
  }

  /**
   * Both stations and the grid hold the railroad, so this and `removeRailroad` must change the
   * three together.
   */
  private addRailroad(railroad: RailroadImpl): void {
    railroad.from.addRailroad(railroad);
    railroad.to.addRailroad(railroad);
    this.railGrid.register(railroad);
  }

  private removeRailroad(railroad: RailroadImpl): void {
    railroad.from.removeRailroad(railroad);
    railroad.to.removeRailroad(railroad);
    this.railGrid.unregister(railroad);
  }
}

/**
 * Adds the station to the neighbour's cluster and notes the cluster for a later merge. As a set,
 * `clusters` counts a cluster once even if several railroads lead to it.
 */
function joinCluster(
  station: TrainStationImpl,
  neighbor: TrainStationImpl,
  clusters: Set<StationClusterImpl>,
): void {
  const cluster = neighbor.getCluster();
  if (!cluster) return;
  cluster.addStation(station);
  clusters.add(cluster);
}
