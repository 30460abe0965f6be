import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { TileBox } from "./TileBox";
import { WaterSearch } from "./WaterSearch";

/** Searches the water inside boxes of at most `capacity` tiles. */
export class AStarWaterBounded {
  private readonly search: WaterSearch;

  constructor(map: ReadonlyGameMap, capacity: number) {
    this.search = new WaterSearch(map, {
      capacity,
      queueCapacity: capacity * 4,
      heuristicWeight: 3,
      shorePenalty: 300,
      maxIterations: 100_000,
    });
  }

  /** Returns null if there is no path, or if the box is too large. */
  searchBounded(from: TileRef | readonly TileRef[], to: TileRef, box: TileBox): TileRef[] | null {
    return this.search.findPath(from, to, box);
  }
}
