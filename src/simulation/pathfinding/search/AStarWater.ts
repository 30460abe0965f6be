/*
 * Sets up one `WaterSearch` for a map and runs every request over a box that covers the whole map,
 * so a call never fails for the size of its box.
 */
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { PathFinder } from "../PathFinder";
import type { TileBox } from "./TileBox";
import { WaterSearch } from "./WaterSearch";

/** Searches the water of a whole map, tile by tile. Used without a large water graph. */
export class AStarWater implements PathFinder<TileRef> {
  private readonly search: WaterSearch;
  private readonly wholeMap: TileBox;

  constructor(map: ReadonlyGameMap) {
    const numTiles = map.width() * map.height();
    this.wholeMap = { minX: 0, maxX: map.width() - 1, minY: 0, maxY: map.height() - 1 };
    // With weight 5 and a step cost of 100, each tile of distance to the goal adds 500 to a
    // priority.
    this.search = new WaterSearch(map, {
      capacity: numTiles,
      queueCapacity: numTiles,
      heuristicWeight: 5,
      shorePenalty: 1000,
      maxIterations: 1_000_000,
    });
  }

  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] | null {
    return this.search.findPath(from, to, this.wholeMap);
  }
}
