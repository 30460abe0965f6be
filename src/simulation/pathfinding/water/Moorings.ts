import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";

/** Where ships meet the land: in the water beside it that lies most open. */
export class Moorings {
  private readonly beside = new Uint32Array(4);
  private readonly around = new Uint32Array(4);

  constructor(private readonly map: ReadonlyGameMap) {}

  /** A tile of water is its own. */
  waterAt(tile: TileRef): TileRef | null {
    const { map, beside } = this;
    if (map.isWater(tile)) return tile;
    let best: TileRef | null = null;
    const n = map.neighborsInto(tile, beside);
    for (let i = 0; i < n; i++) {
      const next = beside[i];
      if (!map.isWater(next)) continue;
      if (best === null || this.openness(next) > this.openness(best)) best = next;
    }
    return best;
  }

  private openness(water: TileRef): number {
    const { map, around } = this;
    let openness = 0;
    const n = map.neighborsInto(water, around);
    for (let i = 0; i < n; i++) if (map.isWater(around[i])) openness++;
    return openness;
  }
}
