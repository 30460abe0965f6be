import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import { closestTileTo } from "../../board/geometry";
import type { PathFinder } from "../PathFinder";

/** A map of odd length has a last row or column that the mini map may lack. */
export function miniTile(map: ReadonlyGameMap, miniMap: ReadonlyGameMap, tile: TileRef): TileRef {
  const x = Math.min(map.x(tile) >> 1, miniMap.width() - 1);
  const y = Math.min(map.y(tile) >> 1, miniMap.height() - 1);
  return y * miniMap.width() + x;
}

/** Searches on the mini map and answers with tiles of the map, twice as wide and high. */
export class MiniMapTransformer implements PathFinder<TileRef> {
  constructor(
    private readonly inner: PathFinder<TileRef>,
    private readonly map: ReadonlyGameMap,
    private readonly miniMap: ReadonlyGameMap,
  ) {}

  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] | null {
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
      typeof from === "number" ? from : (closestTileTo(this.map, from, path[0])[0] ?? path[0]);
    return withEnds(path, start, to);
  }

  private upscale(miniPath: readonly TileRef[]): TileRef[] {
    const { map, miniMap } = this;
    const path: TileRef[] = [];
    let x = miniMap.x(miniPath[0]) * 2;
    let y = miniMap.y(miniPath[0]) * 2;
    for (let i = 1; i < miniPath.length; i++) {
      const nextX = miniMap.x(miniPath[i]) * 2;
      const nextY = miniMap.y(miniPath[i]) * 2;
      const steps = Math.max(Math.abs(nextX - x), Math.abs(nextY - y));
      for (let step = 0; step < steps; step++) {
        path.push(
          map.ref(
            Math.round(x + ((nextX - x) * step) / steps),
            Math.round(y + ((nextY - y) * step) / steps),
          ),
        );
      }
      x = nextX;
      y = nextY;
    }
    path.push(map.ref(x, y));
    return path;
  }
}

/** Cuts or lengthens the path so that it runs from the one tile to the other. */
function withEnds(path: TileRef[], start: TileRef, goal: TileRef): TileRef[] {
  const first = path.indexOf(start);
  const fromStart = first === -1 ? [start, ...path] : path.slice(first);
  const last = fromStart.indexOf(goal);
  if (last === -1) fromStart.push(goal);
  else fromStart.length = last + 1;
  return fromStart;
}
