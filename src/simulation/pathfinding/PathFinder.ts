import type { TileRef } from "../board/GameMap";

/** What a unit learns when it asks for its next step. */
export enum PathStatus {
  NEXT = 0,
  COMPLETE = 2,
  NOT_FOUND = 3,
}

export type StepResult<Node> =
  | { status: PathStatus.NEXT; node: Node }
  | { status: PathStatus.COMPLETE; node: Node }
  | { status: PathStatus.NOT_FOUND };

/**
 * Answers whole paths, both ends included, or null when there is none. Of
 * several starts it picks one: the path begins with it.
 *
 * A path in a plain array belongs to the caller, who may change it.
 */
export interface PathFinder<Node, Path = Node[]> {
  findPath(from: Node | readonly Node[], to: Node): Path | null;
}

/** Answers paths over the tiles of the map, which are long, and shared: nobody may change them. */
export type TilePathFinder = PathFinder<TileRef, Uint32Array>;

/** Leads one unit along a path, a tile with every call. */
export interface PathStepper extends TilePathFinder {
  /**
   * With an `arriveDistance` the unit has arrived as soon as it is that near; the answer
   * then holds the tile where it stands. An answer holds until the next call.
   */
  next(from: TileRef, to: TileRef, arriveDistance?: number): StepResult<TileRef>;
}
