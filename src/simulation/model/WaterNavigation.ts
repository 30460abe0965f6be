import type { TileRef } from "../board/GameMap";
import type { AbstractGraph } from "../pathfinding/water/AbstractGraph";
import type { AStarWaterHierarchical } from "../pathfinding/water/AStarWaterHierarchical";

/** The water of a match. Land can become water during a match. */
export interface WaterNavigation {
  /** Increases each time the water graph is rebuilt. */
  waterGraphVersion(): number;
  miniWaterHPA(): AStarWaterHierarchical | null;
  miniWaterGraph(): AbstractGraph | null;
  /** The body of water at or next to a tile. Null without water, 0 without a water graph. */
  getWaterComponent(tile: TileRef): number | null;
  hasWaterComponent(tile: TileRef, component: number): boolean;
}
