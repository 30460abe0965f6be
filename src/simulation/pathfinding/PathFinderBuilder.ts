import { DebugSpan } from "../basics/DebugSpan";
import type { PathFinder } from "./PathFinder";

/** Stacks transformers around a search: the first one added is the innermost. */
export class PathFinderBuilder<Node> {
  private constructor(private finder: PathFinder<Node>) {}

  static create<Node>(core: PathFinder<Node>): PathFinderBuilder<Node> {
    return new PathFinderBuilder(core);
  }

  wrap(transformer: (inner: PathFinder<Node>) => PathFinder<Node>): this {
    this.finder = transformer(this.finder);
    return this;
  }

  build(): PathFinder<Node> {
    const { finder } = this;
    return {
      findPath: (from, to) => DebugSpan.wrap("findPath", () => finder.findPath(from, to)),
    };
  }
}
