import type { ReadonlyGameMap, TileRef } from "../board/GameMap";
import { PathStatus, type PathStepper, type StepResult, type TilePathFinder } from "./PathFinder";

/** `secondStrideBits` has one bit for each step, and engines are fastest with small integers. */
const MAX_STEPS_AHEAD = 30;

/** Returns a path tile by tile. Searches again if the goal changes or the unit leaves the path. */
export class SteppingPathFinder implements PathStepper {
  private path: Uint32Array | null = null;
  private pathIndex = 0;
  private lastTo = -1;
  private searchesDone = 0;
  /**
   * The next `stepsAhead` steps, stored so that they need no access to `path`. Each step adds
   * `firstStride` to the tile, or `secondStride` if its bit is set. The lowest bit comes first.
   */
  private stepsAhead = 0;
  private secondStrideBits = 0;
  private firstStride = 0;
  private secondStride = 0;
  /** The result of `next`, reused because ships take millions of steps in a match. */
  private readonly step = { status: PathStatus.NEXT as const, node: 0 };

  constructor(
    private finder: TilePathFinder,
    private readonly map: Pick<ReadonlyGameMap, "isValidRef" | "manhattanDist">,
  ) {}

  next(from: TileRef, to: TileRef, arriveDistance = 0): StepResult<TileRef> {
    if (!this.areOnMap(from, to)) return { status: PathStatus.NOT_FOUND };
    if (from === to) return { status: PathStatus.COMPLETE, node: to };
    if (arriveDistance > 0 && this.map.manhattanDist(from, to) <= arriveDistance) {
      return { status: PathStatus.COMPLETE, node: from };
    }

    if (this.stepsAhead > 0 && from === this.step.node && to === this.lastTo) {
      this.stepsAhead--;
      this.pathIndex++;
      this.step.node += (this.secondStrideBits & 1) === 0 ? this.firstStride : this.secondStride;
      this.secondStrideBits >>= 1;
      return this.step;
    }

    const path = this.pathFor(from, to);
    if (path === null) return { status: PathStatus.NOT_FOUND };
    if (this.pathIndex >= path.length) return { status: PathStatus.COMPLETE, node: to };
    this.step.node = path[this.pathIndex++];
    this.storeNextSteps(path);
    return this.step;
  }

  /** The path that `next` will follow, beginning with `from`. */
  remainingPath(from: TileRef, to: TileRef): Uint32Array | null {
    if (!this.areOnMap(from, to)) return null;
    const path = this.pathFor(from, to);
    if (path === null) return null;
    return this.pathIndex > 0 ? path.subarray(this.pathIndex - 1) : Uint32Array.of(from, ...path);
  }

  /** When this number has changed, `next` may follow another path. */
  searchCount(): number {
    return this.searchesDone;
  }

  /** Finds any path. Doesn't affect `next`. */
  findPath(from: TileRef | readonly TileRef[], to: TileRef): Uint32Array | null {
    const starts = typeof from === "number" ? [from] : from;
    if (!starts.some((start) => this.areOnMap(start, to))) return null;
    return this.finder.findPath(from, to);
  }

  /** Drops the current path. `finder` will search the next one. */
  protected replaceFinder(finder: TilePathFinder): void {
    this.finder = finder;
    this.path = null;
    this.stepsAhead = 0;
  }

  /**
   * Stores the next steps in a few numbers. Hundreds of ships move in every tick, and reading all
   * their paths is slow. A straight line has only two different strides, so many steps fit.
   */
  private storeNextSteps(path: Uint32Array): void {
    const last = this.pathIndex - 1;
    const steps = Math.min(MAX_STEPS_AHEAD, path.length - this.pathIndex);
    if (steps === 0) return;
    this.firstStride = path[last + 1] - path[last];
    this.secondStride = this.firstStride;
    this.secondStrideBits = 0;
    let count = 0;
    for (; count < steps; count++) {
      const stride = path[last + count + 1] - path[last + count];
      if (stride === this.firstStride) continue;
      if (this.secondStride === this.firstStride) this.secondStride = stride;
      if (stride !== this.secondStride) break;
      this.secondStrideBits |= 1 << count;
    }
    this.stepsAhead = count;
  }

  private areOnMap(from: TileRef, to: TileRef): boolean {
    return this.map.isValidRef(from) && this.map.isValidRef(to);
  }

  private pathFor(from: TileRef, to: TileRef): Uint32Array | null {
    if (this.lastTo !== to || !this.isOnPath(from)) this.path = null;
    this.lastTo = to;
    this.path ??= this.search(from, to);
    return this.path;
  }

  /** False if the unit moved without `next`. */
  private isOnPath(from: TileRef): boolean {
    return this.path === null || this.pathIndex === 0 || this.path[this.pathIndex - 1] === from;
  }

  private search(from: TileRef, to: TileRef): Uint32Array | null {
    this.searchesDone++;
    this.stepsAhead = 0;
    try {
      const path = this.finder.findPath(from, to);
      this.pathIndex = path !== null && path[0] === from ? 1 : 0;
      return path;
    } catch (error) {
      console.error("PathFinder threw an error during findPath", error);
      return null;
    }
  }
}
