/*
 * Composes a path finder from a core and layers around it, each of which may change the path type.
 * `build` puts the debug span outermost, so it covers the whole search.
 */
import { DebugSpan } from "../basics/DebugSpan";
import type { PathFinder } from "./PathFinder";

/** Wraps transformers around a path finder. The first transformer added is the innermost. */
export class PathFinderBuilder<Node, Path = Node[]> {
  private constructor(private readonly finder: PathFinder<Node, Path>) {}

  static create<Node>(core: PathFinder<Node>): PathFinderBuilder<Node> {
    return new PathFinderBuilder(core);
  }

  /**
   * Leaves this builder as it was, so the transformer takes effect only in the returned one.
   */
  wrap<NewPath>(
    transformer: (inner: PathFinder<Node, Path>) => PathFinder<Node, NewPath>,
  ): PathFinderBuilder<Node, NewPath> {
    return new PathFinderBuilder(transformer(this.finder));
  }

  build(): PathFinder<Node, Path> {
    const { finder } = this;
    return {
      findPath: (from, to) => DebugSpan.wrap("findPath", () => finder.findPath(from, to)),
    };
  }
}
