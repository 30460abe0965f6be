/*
 * Runs `find` once for a pair of ends and returns that same result to later callers.
 */
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";

const MAX_PATHS = 2000;

/** Caches paths by their two ends, until land turns into water. */
export class PathCache<Path> {
  private readonly paths = new Map<number, Path>();
  private numLandTiles = -1;

  constructor(private readonly map: ReadonlyGameMap) {}

  get(from: TileRef, to: TileRef, find: () => Path): Path {
    const { map, paths } = this;
    const numLandTiles = map.numLandTiles();
    // A full cache is emptied as a whole.
    if (paths.size === MAX_PATHS || numLandTiles !== this.numLandTiles) {
      paths.clear();
      this.numLandTiles = numLandTiles;
    }
    const key = from * map.width() * map.height() + to;
    let path = paths.get(key);
    // A null result is stored too, so a failed search is not repeated.
    if (path === undefined) {
      path = find();
      paths.set(key, path);
    }
    return path;
  }
}
