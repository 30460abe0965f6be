/*
 * Makes a unit a node of the railway. The station stores only its railroads and its cluster, and
 * asks the unit for tile, owner and activity at each call, so a capture takes effect at once.
 * Neighbors are derived from the railroads.
 */
import type { TileRef } from "../../board/GameMap";
import type { Player } from "../../model/Player";
import type { TrainStation } from "../../model/Rail";
import type { Unit } from "../../model/Unit";
import type { RailroadImpl } from "./RailroadImpl";
import type { StationClusterImpl } from "./StationClusterImpl";

export class TrainStationImpl implements TrainStation {
  private readonly railroads = new Set<RailroadImpl>();
  private cluster: StationClusterImpl | null = null;

  constructor(
    readonly id: number,
    readonly unit: Unit,
  ) {}

  tile(): TileRef {
    return this.unit.tile();
  }

  isActive(): boolean {
    return this.unit.isActive();
  }

  tradeAvailable(player: Player): boolean {
    const owner = this.unit.owner();
    return owner === player || owner.canTrade(player);
  }

  /**
   * Changes this end only. The station at the other end needs the same call, or the railroad can
   * be followed in one direction only.
   */
  addRailroad(railroad: RailroadImpl): void {
    this.railroads.add(railroad);
  }

  removeRailroad(railroad: RailroadImpl): void {
    this.railroads.delete(railroad);
  }

  getRailroads(): ReadonlySet<RailroadImpl> {
    return this.railroads;
  }

  /** If several railroads lead to the station, the newest one. */
  getRailroadTo(station: TrainStation): RailroadImpl | null {
    let found: RailroadImpl | null = null;
    for (const railroad of this.railroads) {
      // A set iterates in insertion order, so the last match is the railroad added last.
      if (railroad.otherEnd(this) === station) found = railroad;
    }
    return found;
  }

  /**
   * Contains a station twice if two railroads lead to it.
   */
  neighbors(): TrainStationImpl[] {
    return Array.from(this.railroads, (railroad) => railroad.otherEnd(this));
  }

  getCluster(): StationClusterImpl | null {
    return this.cluster;
  }

  /** Only for `StationClusterImpl`, which also updates its list of stations. */
  setCluster(cluster: StationClusterImpl | null): void {
    this.cluster = cluster;
  }
}
