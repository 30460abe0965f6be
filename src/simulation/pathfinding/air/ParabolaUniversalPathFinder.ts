import { clamp } from "../../basics/numbers";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import { type PathFinder, PathStatus, type StepResult } from "../PathFinder";
import type { Point } from "./CubicBezier";
import { DistanceBasedBezierCurve } from "./DistanceBasedBezierCurve";

const MIN_ARC_HEIGHT = 50;

export interface ParabolaOptions {
  /** How far apart the points of the arc lie, in tiles. */
  increment?: number;
  /** Off, the flight is a straight line. */
  distanceBasedHeight?: boolean;
  /** Whether the arc bends toward the top of the map. */
  directionUp?: boolean;
}

/** The arc of a bomb. It needs nothing but a map, so the page can draw it ahead of a launch. */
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

  /** `from` is the launch tile in every call of a flight; `speed` is in tiles. */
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

  /** The index of the point that the flight has reached. */
  currentIndex(): number {
    return this.curve?.getCurrentIndex() ?? 0;
  }

  private tileAt({ x, y }: Point): TileRef {
    return this.map.ref(Math.floor(x), Math.floor(y));
  }
}
