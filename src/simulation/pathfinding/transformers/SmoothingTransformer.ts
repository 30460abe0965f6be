import { DebugSpan } from "../../basics/DebugSpan";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { PathFinder } from "../PathFinder";
import type { AStarWaterBounded } from "../search/AStarWaterBounded";
import { boxAround } from "../search/TileBox";
import { isOpen, walkLine } from "./lineWalk";
import { PathCache } from "./PathCache";

/** The length of the searched part at each end of a path, in tiles. */
const REFINED_LENGTH = 50;
const REFINEMENT_MARGIN = 10;
/** In tiles. Shorter paths are mostly those of warships that chase a ship, and rarely repeat. */
const MIN_CACHED_LENGTH = 150;
/** Water with this magnitude is far enough from the coast. */
const OPEN_SEA = 3;

/** Replaces detours by straight lines over water, and searches better paths for both ends. */
export class SmoothingTransformer implements PathFinder<TileRef> {
  /**
   * The refined ends of long paths. Ships of one port mostly share them, even with different
   * destinations.
   */
  private readonly refinedEnds: PathCache<readonly TileRef[] | null>;

  constructor(
    private readonly inner: PathFinder<TileRef>,
    private readonly map: ReadonlyGameMap,
    private readonly endSearch: AStarWaterBounded,
  ) {
    this.refinedEnds = new PathCache(map);
  }

  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] | null {
    const path = this.inner.findPath(from, to);
    return DebugSpan.wrap("smoothingTransformer", () => path && this.smooth(path));
  }

  private smooth(path: TileRef[]): TileRef[] {
    if (path.length <= 2) return path;
    if (this.isDirectOverOpenSea(path)) return this.lineBetween(path[0], path[path.length - 1]);
    const straight = DebugSpan.wrap("smoother:los", () => this.straighten(path, 2));
    DebugSpan.wrap("smoother:refine", () => this.refineEnds(straight));
    return DebugSpan.wrap("smoother:los2", () => this.straighten(straight, OPEN_SEA));
  }

  /**
   * Whether the full smoothing would give the straight line anyway: the path is short, has no
   * detours, and no coast is near. Saves much time for warships that chase a ship, and so need a
   * new path with every move of their target.
   */
  private isDirectOverOpenSea(path: readonly TileRef[]): boolean {
    const { map } = this;
    const steps = path.length - 1;
    const from = path[0];
    const to = path[steps];
    if (steps > REFINED_LENGTH || map.manhattanDist(from, to) !== steps) return false;
    const { minX, maxX, minY, maxY } = boxAround(map, [from, to], 0);
    for (let y = minY; y <= maxY; y++) {
      const row = y * map.width();
      for (let x = minX; x <= maxX; x++) if (!isOpen(map, row + x, OPEN_SEA)) return false;
    }
    return true;
  }

  private lineBetween(from: TileRef, to: TileRef): TileRef[] {
    const line: TileRef[] = [];
    walkLine(this.map, from, to, 0, line);
    return line;
  }

  /** Replaces detours by straight lines over water with at least `minMagnitude`. */
  private straighten(path: readonly TileRef[], minMagnitude: number): TileRef[] {
    const last = path.length - 1;
    const result: TileRef[] = [];
    for (let i = 0; i < last; ) {
      const next = this.furthestVisible(path, i, minMagnitude);
      // If the path returns to the same tile, both entries stay.
      if (next === i + 1 || path[next] === path[i]) {
        result.push(path[i]);
      } else {
        walkLine(this.map, path[i], path[next], 0, result);
        result.pop();
      }
      i = next;
    }
    result.push(path[last]);
    return result;
  }

  /** A binary search. Assumes that all tiles before a visible one are visible too. */
  private furthestVisible(path: readonly TileRef[], from: number, minMagnitude: number): number {
    const { map } = this;
    let furthest = from + 1;
    if (!isOpen(map, path[from], minMagnitude)) return furthest;
    let low = from + 1;
    let high = path.length - 1;
    while (low <= high) {
      const middle = (low + high) >> 1;
      const tile = path[middle];
      if (isOpen(map, tile, minMagnitude) && walkLine(map, path[from], tile, minMagnitude)) {
        furthest = middle;
        low = middle + 1;
      } else {
        high = middle - 1;
      }
    }
    return furthest;
  }

  private refineEnds(path: TileRef[]): void {
    const head = this.indexAfter(path, 0, 1);
    const start = head > 1 ? this.searchEnd(path, 0, head) : null;
    if (start) path.splice(0, head + 1, ...start);

    const last = path.length - 1;
    const tail = this.indexAfter(path, last, -1);
    const end = tail < last - 1 ? this.searchEnd(path, last, tail) : null;
    if (end) path.splice(tail, last + 1 - tail, ...[...end].reverse());
  }

  /** The index `REFINED_LENGTH` tiles from one end of the path, or the other end if nearer. */
  private indexAfter(path: readonly TileRef[], end: number, step: 1 | -1): number {
    const otherEnd = path.length - 1 - end;
    let index = end;
    for (let length = 0; index !== otherEnd && length < REFINED_LENGTH; index += step) {
      length += this.map.manhattanDist(path[index], path[index + step]);
    }
    return index;
  }

  /** Searches a better path from one end to the tile with the index `to`. */
  private searchEnd(path: readonly TileRef[], end: number, to: number): readonly TileRef[] | null {
    const search = () => this.searchSegment(path[end], path[to]);
    return path.length < MIN_CACHED_LENGTH
      ? search()
      : this.refinedEnds.get(path[end], path[to], search);
  }

  private searchSegment(from: TileRef, to: TileRef): TileRef[] | null {
    const { map } = this;
    return this.endSearch.searchBounded(from, to, boxAround(map, [from, to], REFINEMENT_MARGIN));
  }
}
