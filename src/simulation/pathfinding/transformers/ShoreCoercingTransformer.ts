import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { PathFinder } from "../PathFinder";

/** Lets ships set out from land and arrive there: the search runs between the waters beside it. */
export class ShoreCoercingTransformer implements PathFinder<TileRef> {
  private readonly beside = new Uint32Array(4);
  private readonly around = new Uint32Array(4);

  constructor(
    private readonly inner: PathFinder<TileRef>,
    private readonly map: ReadonlyGameMap,
  ) {}

  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] | null {
    const waterStarts: TileRef[] = [];
    const startOfWater = new Map<TileRef, TileRef>();
    for (const start of typeof from === "number" ? [from] : from) {
      const water = this.waterAt(start);
      if (water === null) continue;
      waterStarts.push(water);
      startOfWater.set(water, start);
    }
    if (waterStarts.length === 0) return null;
    const waterGoal = this.waterAt(to);
    if (waterGoal === null) return null;

    const path = this.inner.findPath(
      waterStarts.length === 1 ? waterStarts[0] : waterStarts,
      waterGoal,
    );
    if (path === null || path.length === 0) return null;
    const start = startOfWater.get(path[0]) ?? path[0];
    if (start !== path[0]) path.unshift(start);
    if (to !== path[path.length - 1] && to !== waterGoal) path.push(to);
    return path;
  }

  /** The tile itself or, beside land, the water tile that lies most open. */
  private waterAt(tile: TileRef): TileRef | null {
    const { map, beside } = this;
    if (map.isWater(tile)) return tile;
    let best: TileRef | null = null;
    let bestOpenness = -1;
    const n = map.neighborsInto(tile, beside);
    for (let i = 0; i < n; i++) {
      if (!map.isWater(beside[i])) continue;
      const openness = this.openness(beside[i]);
      if (openness > bestOpenness) {
        best = beside[i];
        bestOpenness = openness;
      }
    }
    return best;
  }

  private openness(water: TileRef): number {
    const { map, around } = this;
    let openness = 0;
    const n = map.neighborsInto(water, around);
    for (let i = 0; i < n; i++) if (map.isWater(around[i])) openness++;
    return openness;
  }
}
