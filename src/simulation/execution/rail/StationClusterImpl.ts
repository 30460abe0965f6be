/*
 * Groups stations and picks trade destinations among them. Membership is stored twice, in the
 * cluster's set and in the station's own reference, and the methods here change both together.
 */
import { UnitType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { Player } from "../../model/Player";
import type { StationCluster } from "../../model/Rail";
import type { TrainStationImpl } from "./TrainStationImpl";

export class StationClusterImpl implements StationCluster {
  readonly stations = new Set<TrainStationImpl>();

  size(): number {
    return this.stations.size;
  }

  /** Also removes the station from its old cluster. */
  addStation(station: TrainStationImpl): void {
    const before = station.getCluster();
    // Without this, the station would move to the end of the set, and the order in which
    // destinations are drawn would change.
    if (before === this) return;
    before?.stations.delete(station);
    station.setCluster(this);
    this.stations.add(station);
  }

  removeStation(station: TrainStationImpl): void {
    this.stations.delete(station);
    station.setCluster(null);
  }

  addStations(stations: Iterable<TrainStationImpl>): void {
    for (const station of stations) this.addStation(station);
  }

  hasAnyTradeDestination(player: Player): boolean {
    for (const station of this.stations) {
      if (isTradeStation(station) && station.tradeAvailable(player)) return true;
    }
    return false;
  }

  /**
   * Draws in one pass without a list. If `chance(n)` is true once in n times, all candidates are
   * equally likely: of three, the first stays with 1 × 1/2 × 2/3 = 1/3. The result can be the
   * station that the train would start from.
   */
  randomTradeDestination(player: Player, random: SeededRandom): TrainStationImpl | null {
    let destination: TrainStationImpl | null = null;
    let available = 0;
    for (const station of this.stations) {
      if (!isTradeStation(station) || !station.tradeAvailable(player)) continue;
      available++;
      if (random.chance(available)) destination = station;
    }
    return destination;
  }
}

function isTradeStation(station: TrainStationImpl): boolean {
  return station.unit.type() !== UnitType.Factory;
}
