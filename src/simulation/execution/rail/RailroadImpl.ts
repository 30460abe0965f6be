/*
 * Holds one stretch of track between two stations, with its tiles stored once, in the order from
 * `from` to `to`. Callers name a station, and the methods derive the other end or the travel order
 * from it.
 */
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { Railroad } from "../../model/Rail";
import type { TrainStationImpl } from "./TrainStationImpl";

export class RailroadImpl implements Railroad {
  constructor(
    readonly id: number,
    readonly from: TrainStationImpl,
    readonly to: TrainStationImpl,
    readonly tiles: readonly TileRef[],
  ) {}

  otherEnd(station: TrainStationImpl): TrainStationImpl {
    return station === this.from ? this.to : this.from;
  }

  /** The tiles in the order in which a train to `end` passes them. */
  tilesToward(end: TrainStationImpl): readonly TileRef[] {
    // Copies the list first, because `reverse` works in place and would flip the railroad's own
    // tiles.
    return end === this.to ? this.tiles : [...this.tiles].reverse();
  }

  /**
   * Returns -1 if there are no tiles. On a tie, the lowest index wins.
   */
  getClosestTileIndex(map: ReadonlyGameMap, tile: TileRef): number {
    let closest = -1;
    let shortest = Number.POSITIVE_INFINITY;
    this.tiles.forEach((railTile, index) => {
      const distance = map.euclideanDistSquared(railTile, tile);
      if (distance >= shortest) return;
      closest = index;
      shortest = distance;
    });
    return closest;
  }
}
