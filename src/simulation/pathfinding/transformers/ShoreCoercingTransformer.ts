/*
 * Moves both ends to water, runs the inner search, then adds the original ends to its path where
 * they differ. Starts without water are dropped, and without a usable start or goal the result is
 * null.
 */
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { PathFinder } from "../PathFinder";
import { AdjacentWater } from "../water/AdjacentWater";

/** Allows starts and goals on land. The search itself uses the water beside them. */
export class ShoreCoercingTransformer implements PathFinder<TileRef> {
  private readonly adjacentWater: AdjacentWater;

  constructor(
    private readonly inner: PathFinder<TileRef>,
    map: ReadonlyGameMap,
  ) {
    this.adjacentWater = new AdjacentWater(map);
  }

  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] | null {
    const { adjacentWater } = this;
    const starts = typeof from === "number" ? [from] : from;
    // Keeps the nulls, so that each index still matches `starts`.
    const waters = starts.map((start) => adjacentWater.find(start));
    const waterStarts = waters.filter((water) => water !== null);
    if (waterStarts.length === 0) return null;
    const waterGoal = adjacentWater.find(to);
    if (waterGoal === null) return null;

    const path = this.inner.findPath(
      waterStarts.length === 1 ? waterStarts[0] : waterStarts,
      waterGoal,
    );
    if (path === null || path.length === 0) return null;
    // If several starts share this water tile, the last one wins.
    const start = starts[waters.lastIndexOf(path[0])] ?? path[0];
    if (start !== path[0]) path.unshift(start);
    // A goal that is its own water is not added, even if the path ends elsewhere.
    if (to !== path[path.length - 1] && to !== waterGoal) path.push(to);
    return path;
  }
}
