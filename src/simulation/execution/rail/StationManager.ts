/*
 * Creates the stations, numbers them and indexes them by id and by unit. The set and both maps
 * change together, so they agree as long as no unit is added twice: a second station would replace
 * the first in `stationsByUnit`.
 */
import type { Unit } from "../../model/Unit";
import type { StationRegister } from "../../pathfinding/rail/AStarStations";
import { TrainStationImpl } from "./TrainStationImpl";

/** Ids are never reused. */
export class StationManager implements StationRegister {
  private readonly stations = new Set<TrainStationImpl>();
  private readonly stationsById = new Map<number, TrainStationImpl>();
  private readonly stationsByUnit = new Map<Unit, TrainStationImpl>();
  private nextId = 1;

  addStation(unit: Unit): TrainStationImpl {
    const station = new TrainStationImpl(this.nextId++, unit);
    this.stations.add(station);
    this.stationsById.set(station.id, station);
    this.stationsByUnit.set(unit, station);
    return station;
  }

  removeStation(station: TrainStationImpl): void {
    this.stations.delete(station);
    this.stationsById.delete(station.id);
    this.stationsByUnit.delete(station.unit);
  }

  findStation(unit: Unit): TrainStationImpl | null {
    return this.stationsByUnit.get(unit) ?? null;
  }

  getAll(): ReadonlySet<TrainStationImpl> {
    return this.stations;
  }

  getById(id: number): TrainStationImpl | undefined {
    return this.stationsById.get(id);
  }

  /**
   * One more than the highest id so far, not the number of stations. After three additions and one
   * removal it is still 4, enough for an array indexed by id.
   */
  count(): number {
    return this.nextId;
  }
}
