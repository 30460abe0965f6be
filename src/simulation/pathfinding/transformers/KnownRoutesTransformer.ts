import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { TilePathFinder } from "../PathFinder";
import { KnownWays } from "./KnownWays";

/** In steps. Those who plan shorter routes chase a ship, and never come the same way again. */
const LONG_ROUTE = 300;

/** Remembers the long routes: trade ships sail the same ones again and again. */
export class KnownRoutesTransformer implements TilePathFinder {
  private readonly routes: KnownWays<Uint32Array | null>;

  constructor(
    private readonly inner: TilePathFinder,
    private readonly map: ReadonlyGameMap,
  ) {
    this.routes = new KnownWays(map);
  }

  findPath(from: TileRef | readonly TileRef[], to: TileRef): Uint32Array | null {
    const find = () => this.inner.findPath(from, to);
    const isLong = typeof from === "number" && this.map.manhattanDist(from, to) >= LONG_ROUTE;
    return isLong ? this.routes.get(from, to, find) : find();
  }
}
