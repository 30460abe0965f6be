import type { ReadonlyGameMap, TileRef } from "../board/GameMap";
import { PathStatus, type PathStepper, type StepResult, type TilePathFinder } from "./PathFinder";

/** One for each bit of a small whole number. */
const MAX_STEPS = 30;

/** Plans a path once and hands it out tile by tile, until the goal or the unit moves. */
export class SteppingPathFinder implements PathStepper {
  private path: Uint32Array | null = null;
  private pathIndex = 0;
  private lastTo = -1;
  private plans = 0;
  /** So many steps need no look at the path: they go `ahead`, or `aside` where `turns` has a bit. */
  private stepsKnown = 0;
  private turns = 0;
  private ahead = 0;
  private aside = 0;
  /** Ships take millions of steps in a match: one answer serves them all. */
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

    if (this.stepsKnown > 0 && from === this.step.node && to === this.lastTo) {
      this.stepsKnown--;
      this.pathIndex++;
      this.step.node += (this.turns & 1) === 0 ? this.ahead : this.aside;
      this.turns >>= 1;
      return this.step;
    }

    const path = this.planFor(from, to);
    if (path === null) return { status: PathStatus.NOT_FOUND };
    if (this.pathIndex >= path.length) return { status: PathStatus.COMPLETE, node: to };
    this.step.node = path[this.pathIndex++];
    this.lookAhead(path);
    return this.step;
  }

  /** The way that `next` will lead from here on, with this tile first. */
  route(from: TileRef, to: TileRef): Uint32Array | null {
    if (!this.areOnMap(from, to)) return null;
    const path = this.planFor(from, to);
    if (path === null) return null;
    return this.pathIndex > 0 ? path.subarray(this.pathIndex - 1) : Uint32Array.of(from, ...path);
  }

  /** Another number means that `next` may lead another way than before. */
  planNumber(): number {
    return this.plans;
  }

  /** A whole path, beside the plan. */
  findPath(from: TileRef | readonly TileRef[], to: TileRef): Uint32Array | null {
    const starts = typeof from === "number" ? [from] : from;
    if (!starts.some((start) => this.areOnMap(start, to))) return null;
    return this.finder.findPath(from, to);
  }

  /** Forgets the plan, and makes the next one with this finder. */
  protected planWith(finder: TilePathFinder): void {
    this.finder = finder;
    this.path = null;
    this.stepsKnown = 0;
  }

  /**
   * Hundreds of ships take a step in every tick, and each look at a path waits for the memory.
   * A line over the map has steps of two kinds only, so that one look tells many of them.
   */
  private lookAhead(path: Uint32Array): void {
    const last = this.pathIndex - 1;
    const steps = Math.min(MAX_STEPS, path.length - this.pathIndex);
    if (steps === 0) return;
    this.ahead = path[last + 1] - path[last];
    this.aside = this.ahead;
    this.turns = 0;
    let known = 0;
    for (; known < steps; known++) {
      const stride = path[last + known + 1] - path[last + known];
      if (stride === this.ahead) continue;
      if (this.aside === this.ahead) this.aside = stride;
      if (stride !== this.aside) break;
      this.turns |= 1 << known;
    }
    this.stepsKnown = known;
  }

  private areOnMap(from: TileRef, to: TileRef): boolean {
    return this.map.isValidRef(from) && this.map.isValidRef(to);
  }

  private planFor(from: TileRef, to: TileRef): Uint32Array | null {
    if (this.lastTo !== to || !this.isOnPlan(from)) this.path = null;
    this.lastTo = to;
    this.path ??= this.search(from, to);
    return this.path;
  }

  /** Something else than the plan may have moved the unit. */
  private isOnPlan(from: TileRef): boolean {
    return this.path === null || this.pathIndex === 0 || this.path[this.pathIndex - 1] === from;
  }

  private search(from: TileRef, to: TileRef): Uint32Array | null {
    this.plans++;
    this.stepsKnown = 0;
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
