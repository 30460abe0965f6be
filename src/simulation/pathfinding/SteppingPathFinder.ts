import { type PathFinder, PathStatus, type PathStepper, type StepResult } from "./PathFinder";

export interface StepperConfig<Node> {
  equals(a: Node, b: Node): boolean;
  distance?(a: Node, b: Node): number;
  /** Settles a step before any search, if it answers. */
  preCheck?(from: Node, to: Node): StepResult<Node> | undefined;
}

/** Plans a path once and hands it out node by node, until the goal or the unit moves. */
export class SteppingPathFinder<Node> implements PathStepper<Node> {
  private path: Node[] | null = null;
  private pathIndex = 0;
  private lastTo: Node | undefined;

  constructor(
    private readonly finder: PathFinder<Node>,
    private readonly config: StepperConfig<Node>,
  ) {}

  next(from: Node, to: Node, arriveDistance = 0): StepResult<Node> {
    const { config } = this;
    const settled = config.preCheck?.(from, to);
    if (settled) return settled;
    if (config.equals(from, to)) return { status: PathStatus.COMPLETE, node: to };
    if (arriveDistance > 0 && config.distance && config.distance(from, to) <= arriveDistance) {
      return { status: PathStatus.COMPLETE, node: from };
    }

    const path = this.planFor(from, to);
    if (path === null) return { status: PathStatus.NOT_FOUND };
    if (this.pathIndex >= path.length) return { status: PathStatus.COMPLETE, node: to };
    return { status: PathStatus.NEXT, node: path[this.pathIndex++] };
  }

  /** The way that `next` will lead from here on, with this node first. */
  route(from: Node, to: Node): Node[] | null {
    if (this.config.preCheck?.(from, to)) return null;
    const path = this.planFor(from, to);
    return path && [from, ...path.slice(this.pathIndex)];
  }

  /** A whole path, beside the plan. */
  findPath(from: Node | readonly Node[], to: Node): Node[] | null {
    const { preCheck } = this.config;
    if (preCheck) {
      const starts = isList(from) ? from : [from];
      const isBarred = (start: Node) => preCheck(start, to)?.status === PathStatus.NOT_FOUND;
      if (starts.every(isBarred)) return null;
    }
    return this.finder.findPath(from, to);
  }

  private planFor(from: Node, to: Node): Node[] | null {
    if (!this.leadsTo(to) || !this.isOnPlan(from)) this.path = null;
    this.lastTo = to;
    this.path ??= this.search(from, to);
    return this.path;
  }

  private leadsTo(to: Node): boolean {
    return this.lastTo !== undefined && this.config.equals(this.lastTo, to);
  }

  /** Something else than the plan may have moved the unit. */
  private isOnPlan(from: Node): boolean {
    if (this.path === null || this.pathIndex === 0) return true;
    return this.config.equals(from, this.path[this.pathIndex - 1]);
  }

  private search(from: Node, to: Node): Node[] | null {
    try {
      const path = this.finder.findPath(from, to);
      const startsHere = path !== null && path.length > 0 && this.config.equals(path[0], from);
      this.pathIndex = startsHere ? 1 : 0;
      return path;
    } catch (error) {
      console.error("PathFinder threw an error during findPath", error);
      return null;
    }
  }
}

function isList<Node>(from: Node | readonly Node[]): from is readonly Node[] {
  return Array.isArray(from);
}
