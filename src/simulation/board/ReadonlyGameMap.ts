import type { TileRef } from "../../protocol/match/terrain";
import type { TerrainType } from "../../protocol/vocabulary";
import type { Cell } from "./Cell";
import type { TileSet } from "./TileSet";

export type TileFilter = (map: ReadonlyGameMap, tile: TileRef) => boolean;

/**
 * Queries about the tiles of a match. `GameMap`, the simulation's `Game` and the page's copy of
 * the game implement them.
 *
 * Only `ref`, `isValidRef` and `isValidCoord` check whether a tile is on the map.
 */
export interface ReadonlyGameMap {
  width(): number;
  height(): number;
  numLandTiles(): number;
  numTilesWithFallout(): number;

  /** Throws for coordinates outside the map. */
  ref(x: number, y: number): TileRef;
  isValidRef(ref: number): boolean;
  isValidCoord(x: number, y: number): boolean;
  x(tile: TileRef): number;
  y(tile: TileRef): number;
  cell(tile: TileRef): Cell;

  isLand(tile: TileRef): boolean;
  isWater(tile: TileRef): boolean;
  isOcean(tile: TileRef): boolean;
  isLake(tile: TileRef): boolean;
  /** Land next to water, or water next to land. */
  isShoreline(tile: TileRef): boolean;
  /** Land next to water. */
  isShore(tile: TileRef): boolean;
  /** Land next to the ocean. */
  isOceanShore(tile: TileRef): boolean;
  isImpassable(tile: TileRef): boolean;
  /** The height of land, or half the distance from water to land. From 0 to 31. */
  magnitude(tile: TileRef): number;
  terrainByte(tile: TileRef): number;
  terrainType(tile: TileRef): TerrainType;
  cost(tile: TileRef): number;

  ownerID(tile: TileRef): number;
  hasOwner(tile: TileRef): boolean;
  hasFallout(tile: TileRef): boolean;
  hasDefenseBonus(tile: TileRef): boolean;
  tileState(tile: TileRef): number;

  /** The tiles above, below, left and right, in this order. Fewer at the edge of the map. */
  neighbors(tile: TileRef): TileRef[];
  /** Writes the neighbors into `out`, in the same order, and returns their number. */
  neighborsInto(tile: TileRef, out: Uint32Array): number;
  isOnEdgeOfMap(tile: TileRef): boolean;
  /** Whether the tile and any of its neighbors have different owners. */
  isBorder(tile: TileRef): boolean;
  forEachTile(visit: (tile: TileRef) => void): void;
  manhattanDist(a: TileRef, b: TileRef): number;
  euclideanDistSquared(a: TileRef, b: TileRef): number;
  /** The tiles within `radius`, column by column. */
  circleSearch(
    center: TileRef,
    radius: number,
    filter?: (tile: TileRef, distSquared: number) => boolean,
  ): TileSet;
  /** The tiles connected to `start` through tiles that pass. In spite of its name, depth first. */
  bfs(start: TileRef, passes: TileFilter): TileSet;
}
