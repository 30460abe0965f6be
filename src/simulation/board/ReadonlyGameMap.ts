import type { TileRef } from "../../protocol/match/terrain";
import type { TerrainType } from "../../protocol/vocabulary";
import type { Cell } from "./Cell";
import type { TileSet } from "./TileSet";

export type TileFilter = (map: ReadonlyGameMap, tile: TileRef) => boolean;

/**
 * What can be asked about the tiles of a match. The map itself, the game state and
 * the page's mirror of the game all answer it.
 *
 * Apart from `ref`, `isValidRef` and `isValidCoord`, every query trusts its tile.
 */
export interface ReadonlyGameMap {
  width(): number;
  height(): number;
  numLandTiles(): number;
  numTilesWithFallout(): number;

  /** Fails for coordinates outside the map. */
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
  /** On land the height, on water the distance to land. */
  magnitude(tile: TileRef): number;
  terrainByte(tile: TileRef): number;
  terrainType(tile: TileRef): TerrainType;
  cost(tile: TileRef): number;

  ownerID(tile: TileRef): number;
  hasOwner(tile: TileRef): boolean;
  hasFallout(tile: TileRef): boolean;
  hasDefenseBonus(tile: TileRef): boolean;
  tileState(tile: TileRef): number;

  /** Above, below, left, right, as far as they are on the map. */
  neighbors(tile: TileRef): TileRef[];
  /** Writes what `neighbors` gives into `out` and answers how many there are. */
  neighborsInto(tile: TileRef, out: Uint32Array): number;
  isOnEdgeOfMap(tile: TileRef): boolean;
  /** Whether a neighbour belongs to somebody else than the tile does. */
  isBorder(tile: TileRef): boolean;
  forEachTile(visit: (tile: TileRef) => void): void;
  manhattanDist(a: TileRef, b: TileRef): number;
  euclideanDistSquared(a: TileRef, b: TileRef): number;
  /** The tiles of a disc, column by column. */
  circleSearch(
    centre: TileRef,
    radius: number,
    filter?: (tile: TileRef, distSquared: number) => boolean,
  ): TileSet;
  /** The tiles connected to `start` through tiles that pass. The walk goes depth first. */
  bfs(start: TileRef, passes: TileFilter): TileSet;
}
