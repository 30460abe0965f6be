import type { TileRef } from "../../board/GameMap";
import type { PathFinder } from "../PathFinder";

/** Removes the starts that are not in the same body of water as the goal. */
export class ComponentCheckTransformer implements PathFinder<TileRef> {
  constructor(
    private readonly inner: PathFinder<TileRef>,
    private readonly getComponent: (tile: TileRef) => number,
  ) {}

  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] | null {
    const component = this.getComponent(to);
    const starts = (typeof from === "number" ? [from] : from).filter(
      (start) => this.getComponent(start) === component,
    );
    if (starts.length === 0) return null;
    return this.inner.findPath(starts.length === 1 ? starts[0] : starts, to);
  }
}
