import type { TileRef } from "../../board/GameMap";
import type { ReadonlyGameMap } from "../../board/ReadonlyGameMap";
import type { PathFinder } from "../PathFinder";
import { boxAround, type TileBox } from "./TileBox";
import { WaterSearch } from "./WaterSearch";

/** Searches the water inside a box of at most `capacity` tiles. */
export class AStarWaterBounded implements PathFinder<TileRef> {
  private readonly search: WaterSearch;

  constructor(
    private readonly map: ReadonlyGameMap,
    capacity: number,
  ) {
    this.search = new WaterSearch(map, {
      capacity,
      queueCapacity: capacity * 4,
      heuristicWeight: 3,
      shorePenalty: 300,
      maxIterations: 100_000,
    });
  }

  /** Inside the box that the starts and the goal span. */
  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] | null {
    const starts = typeof from === "number" ? [from] : from;
    return this.search.findPath(starts, to, boxAround(this.map, [...starts, to], 0));
  }

  searchBounded(from: TileRef | readonly TileRef[], to: TileRef, box: TileBox): TileRef[] | null {
    return this.search.findPath(from, to, box);
  }
}
