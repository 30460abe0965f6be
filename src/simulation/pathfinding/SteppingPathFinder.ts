import type { ReadonlyGameMap, TileRef } from "../board/GameMap";
import { PathStatus, type PathStepper, type StepResult, type TilePathFinder } from "./PathFinder";

/** Plans a path once and hands it out tile by tile, until the goal or the unit moves. */
export class SteppingPathFinder implements PathStepper {
  private path: Uint32Array | null = null;
  private pathIndex = 0;
  private lastTo = -1;
  private plans = 0;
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

    const path = this.planFor(from, to);
    if (path === null) return { status: PathStatus.NOT_FOUND };
    if (this.pathIndex >= path.length) return { status: PathStatus.COMPLETE, node: to };
    this.step.node = path[this.pathIndex++];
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
