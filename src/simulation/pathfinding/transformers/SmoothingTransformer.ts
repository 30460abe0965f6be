import { DebugSpan } from "../../basics/DebugSpan";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { PathFinder } from "../PathFinder";
import type { AStarWaterBounded } from "../search/AStarWaterBounded";
import { boxAround } from "../search/TileBox";
import { KnownWays } from "./KnownWays";
import { isOpen, walkLine } from "./lineWalk";

const REFINED_LENGTH = 50;
const REFINEMENT_MARGIN = 10;
/** In steps. Those who plan shorter routes chase a ship, and never come the same way again. */
const LONG_ROUTE = 150;
const OPEN_SEA = 3;

/** Straightens a path wherever one tile can see a later one, and searches its ends anew. */
export class SmoothingTransformer implements PathFinder<TileRef> {
  /**
   * The ends of long routes, by the two tiles that they join. The ships of a port mostly share
   * them, whatever their destination.
   */
  private readonly approaches: KnownWays<readonly TileRef[] | null>;

  constructor(
    private readonly inner: PathFinder<TileRef>,
    private readonly map: ReadonlyGameMap,
    private readonly endSearch: AStarWaterBounded,
  ) {
    this.approaches = new KnownWays(map);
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
   * Whether all the rest could only end in the straight line: the path is short enough to be
   * searched anew as a whole, makes no detour, and there is no coast to keep away from. So it
   * is with many routes of warships, which plan anew at every move of their prey.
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

  /** Cuts corners over water that lies at least `minMagnitude` off the coast. */
  private straighten(path: readonly TileRef[], minMagnitude: number): TileRef[] {
    const last = path.length - 1;
    const result: TileRef[] = [];
    for (let i = 0; i < last; ) {
      const next = this.furthestVisible(path, i, minMagnitude);
      // A path that comes back to a tile keeps it twice.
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

  /** Takes for granted that whatever lies before a visible tile is visible too. */
  private furthestVisible(path: readonly TileRef[], from: number, minMagnitude: number): number {
    const { map } = this;
    let furthest = from + 1;
    if (!isOpen(map, path[from], minMagnitude)) return furthest;
    let low = from + 1;
    let high = path.length - 1;
    while (low <= high) {
      const middle = (low + high) >> 1;
      const seen = path[middle];
      if (isOpen(map, seen, minMagnitude) && walkLine(map, path[from], seen, minMagnitude)) {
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

  /** Where the path has run its refined length from one end, or the other end. */
  private indexAfter(path: readonly TileRef[], end: number, step: 1 | -1): number {
    const otherEnd = path.length - 1 - end;
    let index = end;
    for (let length = 0; index !== otherEnd && length < REFINED_LENGTH; index += step) {
      length += this.map.manhattanDist(path[index], path[index + step]);
    }
    return index;
  }

  /** From one end of the path to the tile up to which it is searched anew. */
  private searchEnd(path: readonly TileRef[], end: number, to: number): readonly TileRef[] | null {
    const search = () => this.searchSegment(path[end], path[to]);
    return path.length < LONG_ROUTE ? search() : this.approaches.get(path[end], path[to], search);
  }

  private searchSegment(from: TileRef, to: TileRef): TileRef[] | null {
    const { map } = this;
    return this.endSearch.searchBounded(from, to, boxAround(map, [from, to], REFINEMENT_MARGIN));
  }
}
