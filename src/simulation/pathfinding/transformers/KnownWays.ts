import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";

const MAX_WAYS = 2000;

/** Ways between two tiles that ships take again and again. They hold as long as no land sinks. */
export class KnownWays<Way> {
  private readonly ways = new Map<number, Way>();
  private numLandTiles = -1;

  constructor(private readonly map: ReadonlyGameMap) {}

  get(from: TileRef, to: TileRef, find: () => Way): Way {
    const { map, ways } = this;
    const numLandTiles = map.numLandTiles();
    if (ways.size === MAX_WAYS || numLandTiles !== this.numLandTiles) {
      ways.clear();
      this.numLandTiles = numLandTiles;
    }
    const key = from * map.width() * map.height() + to;
    let way = ways.get(key);
    if (way === undefined) {
      way = find();
      ways.set(key, way);
    }
    return way;
  }
}
