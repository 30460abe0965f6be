import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";

/** Finds the water tile where a ship starts or lands at a shore. */
export class AdjacentWater {
  private readonly neighbors = new Uint32Array(4);
  private readonly neighborsOfWater = new Uint32Array(4);

  constructor(private readonly map: ReadonlyGameMap) {}

  /** The neighbor with the most water around it. For a water tile, the tile itself. */
  find(tile: TileRef): TileRef | null {
    const { map, neighbors } = this;
    if (map.isWater(tile)) return tile;
    let best: TileRef | null = null;
    const n = map.neighborsInto(tile, neighbors);
    for (let i = 0; i < n; i++) {
      const next = neighbors[i];
      if (!map.isWater(next)) continue;
      if (best === null || this.countWaterAround(next) > this.countWaterAround(best)) best = next;
    }
    return best;
  }

  private countWaterAround(water: TileRef): number {
    const { map, neighborsOfWater } = this;
    let count = 0;
    const n = map.neighborsInto(water, neighborsOfWater);
    for (let i = 0; i < n; i++) if (map.isWater(neighborsOfWater[i])) count++;
    return count;
  }
}
