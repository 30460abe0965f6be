/*
 * Stands in for the railway and the waters with classes that hold no state: changes do nothing,
 * and queries give fixed answers, mostly empty ones.
 */
import type { TileRef } from "../board/GameMap";
import type { RailNetwork } from "../model/Rail";
import type { Waters } from "../state/GameImpl";

// Until the real ones are there.

export class NoRailways implements RailNetwork {
  stations() {
    return new Set<never>();
  }
  findStation() {
    return null;
  }
  removeStation() {}
  recomputeClusters() {}
  overlappingRailroads(): number[] {
    return [];
  }
  canSnapToExistingRailway() {
    return false;
  }
  computeGhostRailPaths(): TileRef[][] {
    return [];
  }
}

export class NoWaters implements Waters {
  queueTile() {}
  tick(): TileRef[] {
    return [];
  }
  waterGraphVersion() {
    return 0;
  }
  miniWaterHPA() {
    return null;
  }
  miniWaterGraph() {
    return null;
  }
  getWaterComponent() {
    return 0;
  }
  /**
   * True fits getWaterComponent, which answers 0 for every tile.
   */
  hasWaterComponent() {
    return true;
  }
}
