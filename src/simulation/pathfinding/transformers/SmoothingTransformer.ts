import { DebugSpan } from "../../basics/DebugSpan";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { PathFinder } from "../PathFinder";
import { AStarWaterBounded } from "../search/AStarWaterBounded";
import { boxAround } from "../search/TileBox";
import { isOpen, walkLine } from "./lineWalk";

const REFINED_LENGTH = 50;
const REFINEMENT_MARGIN = 10;
const REFINEMENT_CAPACITY = 10_000;

/** Straightens a path wherever one tile can see a later one, and searches its ends anew. */
export class SmoothingTransformer implements PathFinder<TileRef> {
  private readonly endSearch: AStarWaterBounded;

  constructor(
    private readonly inner: PathFinder<TileRef>,
    private readonly map: ReadonlyGameMap,
  ) {
    this.endSearch = new AStarWaterBounded(map, REFINEMENT_CAPACITY);
  }

  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] | null {
    const path = this.inner.findPath(from, to);
    return DebugSpan.wrap("smoothingTransformer", () => path && this.smooth(path));
  }

  private smooth(path: TileRef[]): TileRef[] {
    if (path.length <= 2) return path;
    const straight = DebugSpan.wrap("smoother:los", () => this.straighten(path, 2));
    const refined = DebugSpan.wrap("smoother:refine", () => this.refineEnds(straight));
    return DebugSpan.wrap("smoother:los2", () => this.straighten(refined, 3));
  }

  /** Cuts corners over water that lies at least `minMagnitude` off the coast. */
  private straighten(path: readonly TileRef[], minMagnitude: number): TileRef[] {
    const last = path.length - 1;
    const result = [path[0]];
    for (let i = 0; i < last; ) {
      const next = this.furthestVisible(path, i, minMagnitude);
      if (next > i + 1) {
        const trace: TileRef[] = [];
        if (walkLine(this.map, path[i], path[next], 0, trace)) {
          for (let k = 1; k < trace.length - 1; k++) result.push(trace[k]);
        }
      }
      i = next;
      result.push(path[i]);
    }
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

  private refineEnds(path: TileRef[]): TileRef[] {
    if (path.length <= 2) return path;
    const head = this.indexAfter(path, 0, 1);
    const start = head > 1 ? this.searchSegment(path[0], path[head]) : null;
    const started = start ? [...start.slice(0, -1), ...path.slice(head)] : path;

    const last = started.length - 1;
    const tail = this.indexAfter(started, last, -1);
    const end = tail < last - 1 ? this.searchSegment(started[last], started[tail]) : null;
    return end ? [...started.slice(0, tail), ...end.reverse()] : started;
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

  private searchSegment(from: TileRef, to: TileRef): TileRef[] | null {
    const { map } = this;
    return this.endSearch.searchBounded(from, to, boxAround(map, [from, to], REFINEMENT_MARGIN));
  }
}
