import type { UnitType } from "../../protocol/vocabulary";
import type { TileRef } from "../board/GameMap";
import type { Unit } from "./Unit";

/** A railroad between two stations. Its tiles lead from `from` to `to`. */
export interface Railroad {
  readonly id: number;
  readonly from: TrainStation;
  readonly to: TrainStation;
  readonly tiles: readonly TileRef[];
}

/** A City, Port or Factory where trains stop. */
export interface TrainStation {
  readonly id: number;
  readonly unit: Unit;
  tile(): TileRef;
  neighbors(): TrainStation[];
  getRailroads(): ReadonlySet<Railroad>;
  getCluster(): StationCluster | null;
}

/** All stations that are connected by railroads. */
export interface StationCluster {
  readonly stations: ReadonlySet<TrainStation>;
}

/** The railway, as the game state, the build menu and the computer players use it. */
export interface RailNetwork {
  stations(): ReadonlySet<TrainStation>;
  /** Removes the station of a unit with all its railroads. */
  removeStation(unit: Unit): void;
  /** Splits clusters that lost a connection. */
  recomputeClusters(): void;
  /** Ids of the railroads close to a tile. */
  overlappingRailroads(tile: TileRef): number[];
  /** The tiles of each railroad that a planned structure would get. */
  computeGhostRailPaths(type: UnitType, tile: TileRef): TileRef[][];
}
