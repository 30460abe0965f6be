/*
 * Finds train routes by running `AStar` on station ids and turning the resulting ids back into
 * stations. Starts outside the cluster of the goal are dropped before the search. The adapter
 * reads the register live, while the search object is kept between calls and replaced when the
 * register has grown.
 */
import type { ReadonlyGameMap } from "../../board/GameMap";
import type { TrainStation } from "../../model/Rail";
import type { PathFinder } from "../PathFinder";
import { AStar, type GraphAdapter } from "../search/AStar";

const MAX_NEIGHBORS = 32;

export interface StationRegister<Station extends TrainStation = TrainStation> {
  /** The largest id so far, plus 1. Removed stations count too. */
  count(): number;
  getById(id: number): Station | undefined;
}

/** Finds paths of trains from station to station, inside one cluster. */
export class AStarStations<Station extends TrainStation> implements PathFinder<Station> {
  private readonly adapter: StationGraphAdapter;
  private aStar: AStar | null = null;
  private stationCount = 0;

  constructor(
    map: ReadonlyGameMap,
    private readonly stations: StationRegister<Station>,
  ) {
    this.adapter = new StationGraphAdapter(map, stations);
  }

  findPath(from: Station | readonly Station[], to: Station): Station[] | null {
    const cluster = to.getCluster();
    // A single station has an `id` and an array doesn't, which tells the two forms of `from`
    // apart.
    const starts = ("id" in from ? [from] : from).filter(
      (station) => station.getCluster() === cluster,
    );
    // Returns early when no start shares the cluster, which saves a search through a whole network
    // that can't reach the goal.
    if (starts.length === 0) return null;

    const path = this.search().findPath(
      starts.map((station) => station.id),
      to.id,
    );
    return path?.map((id) => this.stations.getById(id)!) ?? null;
  }

  /** Creates a new search when there are new stations, because its arrays have a fixed size. */
  private search(): AStar {
    const count = this.stations.count();
    // If the count rises from 10 to 11, the old arrays have no place for id 10. Without new
    // stations, the same search is used again.
    if (this.aStar === null || count > this.stationCount) {
      this.aStar = new AStar({ adapter: this.adapter });
      this.stationCount = count;
    }
    return this.aStar;
  }
}

class StationGraphAdapter implements GraphAdapter {
  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly stations: StationRegister,
  ) {}

  numNodes(): number {
    return this.stations.count();
  }

  maxNeighbors(): number {
    return MAX_NEIGHBORS;
  }

  maxPriority(): number {
    return this.map.width() + this.map.height();
  }

  /** Leaves out the neighbors beyond `MAX_NEIGHBORS`. */
  neighbors(id: number, buffer: Int32Array): number {
    const neighbors = this.stations.getById(id)?.neighbors() ?? [];
    // The buffer has room for `MAX_NEIGHBORS` ids, so a higher count would make the search read
    // past its end.
    const count = Math.min(neighbors.length, MAX_NEIGHBORS);
    for (let i = 0; i < count; i++) buffer[i] = neighbors[i].id;
    return count;
  }

  cost(): number {
    // Each hop costs 1, but the heuristic counts tiles. Closeness to the goal thus outweighs the
    // number of stops, and the route may have more stops than necessary.
    return 1;
  }

  heuristic(id: number, goalId: number): number {
    const station = this.stations.getById(id);
    const goal = this.stations.getById(goalId);
    // An estimate of 0 lets the search go on when an id has no station.
    return station && goal ? this.map.manhattanDist(station.tile(), goal.tile()) : 0;
  }
}
