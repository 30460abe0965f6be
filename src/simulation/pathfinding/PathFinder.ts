import type { TileRef } from "../board/GameMap";

export enum PathStatus {
  NEXT = 0,
  /** The unit has arrived. */
  COMPLETE = 2,
  NOT_FOUND = 3,
}

export type StepResult<Node> =
  | { status: PathStatus.NEXT; node: Node }
  | { status: PathStatus.COMPLETE; node: Node }
  | { status: PathStatus.NOT_FOUND };

/**
 * Finds paths, which include the start and the goal. Returns null if there is none. If there are
 * several starts, the path begins at the best of them.
 *
 * Callers may change a path that is a plain array.
 */
export interface PathFinder<Node, Path = Node[]> {
  findPath(from: Node | readonly Node[], to: Node): Path | null;
}

/** Finds paths over the tiles of the map. Callers must not change these paths: they are shared. */
export type TilePathFinder = PathFinder<TileRef, Uint32Array>;

/** Moves one unit along a path, one tile with each call. */
export interface PathStepper extends TilePathFinder {
  /**
   * The unit has arrived when it is within `arriveDistance` of `to`. The result then contains the
   * unit's own tile. The next call may change the result object.
   */
  next(from: TileRef, to: TileRef, arriveDistance?: number): StepResult<TileRef>;
}
