import { clamp } from "../../basics/numbers";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import { type PathFinder, PathStatus, type StepResult } from "../PathFinder";
import type { Point } from "./CubicBezier";
import { DistanceBasedBezierCurve } from "./DistanceBasedBezierCurve";

const MIN_ARC_HEIGHT = 50;

export interface ParabolaOptions {
  /** The distance between two points of the arc, in tiles. */
  increment?: number;
  /** If false, the path is a straight line. */
  distanceBasedHeight?: boolean;
  /** Whether the arc bends to the top of the map. */
  directionUp?: boolean;
}

/** Finds the arc of a nuke. Needs only a map, so that the page can draw the arc before a launch. */
export class ParabolaUniversalPathFinder implements PathFinder<TileRef> {
  private readonly options: Required<ParabolaOptions>;
  private curve: DistanceBasedBezierCurve | null = null;
  private lastTo: TileRef | null = null;

  constructor(
    private readonly map: ReadonlyGameMap,
    { increment = 3, distanceBasedHeight = true, directionUp = true }: ParabolaOptions = {},
  ) {
    this.options = { increment, distanceBasedHeight, directionUp };
  }

  createCurve(from: TileRef, to: TileRef): DistanceBasedBezierCurve {
    const { map } = this;
    const { increment, distanceBasedHeight, directionUp } = this.options;
    const start = { x: map.x(from), y: map.y(from) };
    const end = { x: map.x(to), y: map.y(to) };
    const dx = end.x - start.x;
    const dy = end.y - start.y;
    const distance = Math.sqrt(dx * dx + dy * dy);
    const height = distanceBasedHeight ? Math.max(distance / 3, MIN_ARC_HEIGHT) : 0;
    const lift = directionUp ? -height : height;
    const onMap = (y: number) => clamp(y, 0, map.height() - 1);
    return new DistanceBasedBezierCurve(
      start,
      { x: start.x + dx / 4, y: onMap(start.y + dy / 4 + lift) },
      { x: start.x + (dx * 3) / 4, y: onMap(start.y + (dy * 3) / 4 + lift) },
      end,
      increment,
    );
  }

  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] {
    if (typeof from !== "number") {
      throw new Error("ParabolaUniversalPathFinder does not support multiple start points");
    }
    return this.createCurve(from, to)
      .getAllPoints()
      .map((point) => this.tileAt(point));
  }

  /** `from` is always the launch tile, not the current one. `speed` is in tiles per call. */
  next(from: TileRef, to: TileRef, speed = 1): StepResult<TileRef> {
    if (this.curve === null || this.lastTo !== to) {
      this.curve = this.createCurve(from, to);
      this.lastTo = to;
    }
    const point = this.curve.increment(speed);
    return point === null
      ? { status: PathStatus.COMPLETE, node: to }
      : { status: PathStatus.NEXT, node: this.tileAt(point) };
  }

  /** The index of the current point in `findPath`. */
  currentIndex(): number {
    return this.curve?.getCurrentIndex() ?? 0;
  }

  private tileAt({ x, y }: Point): TileRef {
    return this.map.ref(Math.floor(x), Math.floor(y));
  }
}
