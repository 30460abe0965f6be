import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { TilePathFinder } from "../PathFinder";
import { PathCache } from "./PathCache";

/** In tiles. Shorter paths are mostly those of warships that chase a ship, and rarely repeat. */
const MIN_CACHED_DISTANCE = 300;

/** Caches long paths, because trade ships need the same ones again and again. */
export class CachingTransformer implements TilePathFinder {
  private readonly cache: PathCache<Uint32Array | null>;

  constructor(
    private readonly inner: TilePathFinder,
    private readonly map: ReadonlyGameMap,
  ) {
    this.cache = new PathCache(map);
  }

  findPath(from: TileRef | readonly TileRef[], to: TileRef): Uint32Array | null {
    const find = () => this.inner.findPath(from, to);
    const isLong =
      typeof from === "number" && this.map.manhattanDist(from, to) >= MIN_CACHED_DISTANCE;
    return isLong ? this.cache.get(from, to, find) : find();
  }
}
