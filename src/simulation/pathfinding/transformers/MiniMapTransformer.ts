import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import { closestTileTo } from "../../board/geometry";
import type { PathFinder, TilePathFinder } from "../PathFinder";

/**
 * The tile of the mini map that contains a tile of the map. The mini map may lack the last row or
 * column of a map with an odd height or width: then the nearest tile is returned.
 */
export function miniTile(map: ReadonlyGameMap, miniMap: ReadonlyGameMap, tile: TileRef): TileRef {
  const x = Math.min(map.x(tile) >> 1, miniMap.width() - 1);
  const y = Math.min(map.y(tile) >> 1, miniMap.height() - 1);
  return y * miniMap.width() + x;
}

/** Searches on the mini map, and converts the path to the map, which is twice as wide and high. */
export class MiniMapTransformer implements TilePathFinder {
  constructor(
    private readonly inner: PathFinder<TileRef>,
    private readonly map: ReadonlyGameMap,
    private readonly miniMap: ReadonlyGameMap,
  ) {}

  findPath(from: TileRef | readonly TileRef[], to: TileRef): Uint32Array | null {
    const toMini = (tile: TileRef) => miniTile(this.map, this.miniMap, tile);
    const miniFrom =
      typeof from === "number"
        ? toMini(from)
        : from.length === 1
          ? toMini(from[0])
          : from.map(toMini);
    const miniPath = this.inner.findPath(miniFrom, toMini(to));
    if (miniPath === null || miniPath.length === 0) return null;

    const path = this.upscale(miniPath);
    const start =
      typeof from === "number" ? from : (closestTileTo(this.map, from, path[1])[0] ?? path[1]);
    return withEnds(path, start, to);
  }

  /** Adds a tile between each two. Leaves one free entry at both ends, for `withEnds`. */
  private upscale(miniPath: readonly TileRef[]): Uint32Array {
    const { map, miniMap } = this;
    const path = new Uint32Array(miniPath.length * 2 + 1);
    let length = 0;
    let previous = -1;
    for (const miniTile of miniPath) {
      const tile = map.ref(miniMap.x(miniTile) * 2, miniMap.y(miniTile) * 2);
      // A smoothed path can contain the same tile twice in a row.
      if (tile === previous) continue;
      path[length++] = (previous + tile) / 2;
      path[length++] = tile;
      previous = tile;
    }
    return path.subarray(0, length + 1);
  }
}

/** Replaces the ends of the path. Cuts off the part before `start` or after `goal`, if any. */
function withEnds(path: Uint32Array, start: TileRef, goal: TileRef): Uint32Array {
  path[0] = start;
  path[path.length - 1] = goal;
  const first = Math.max(0, path.indexOf(start, 1));
  return path.subarray(first, path.indexOf(goal, first) + 1);
}
