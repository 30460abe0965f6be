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
 * A path belongs to the caller, who may change it.
 */
export interface PathFinder<Node> {
  findPath(from: Node | readonly Node[], to: Node): Node[] | null;
}

/** Leads one unit along a path, a node with every call. */
export interface PathStepper<Node> extends PathFinder<Node> {
  /**
   * With an `arriveDistance` the unit has arrived as soon as it is that near;
   * the answer then holds the node where it stands.
   */
  next(from: Node, to: Node, arriveDistance?: number): StepResult<Node>;
}
