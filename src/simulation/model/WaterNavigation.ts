import type { TileRef } from "../board/GameMap";
import type { AbstractGraph } from "../pathfinding/water/AbstractGraph";
import type { AStarWaterHierarchical } from "../pathfinding/water/AStarWaterHierarchical";

/** What is known of the match's waters. Land can become water during a match. */
export interface WaterNavigation {
  /** Rises whenever the graph was made anew. */
  waterGraphVersion(): number;
  miniWaterHPA(): AStarWaterHierarchical | null;
  miniWaterGraph(): AbstractGraph | null;
  /** The body of water at or beside a tile: null without water, 0 when no graph is kept. */
  getWaterComponent(tile: TileRef): number | null;
  hasWaterComponent(tile: TileRef, component: number): boolean;
}
