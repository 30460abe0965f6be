/*
 * Searches railroad paths with the general `AStar`, for which `RailGraphAdapter` describes the map
 * as a grid with four directions. The adapter decides which steps are possible and what they cost,
 * and the search combines these costs with the estimated distance to the goal.
 */
import { DebugSpan } from "../../basics/DebugSpan";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { PathFinder } from "../PathFinder";
import { AStar, type GraphAdapter } from "../search/AStar";

const WATER_PENALTY = 5;
const DIRECTION_CHANGE_PENALTY = 3;
/**
 * A plain land step costs 1 but is estimated at 2. This draws the search toward the goal, at the
 * price that the path found isn't always the cheapest.
 */
const HEURISTIC_WEIGHT = 2;

/** Finds paths for railroads. Prefers straight ones over land, and allows short bridges. */
export class AStarRail implements PathFinder<TileRef> {
  private readonly aStar: AStar;

  constructor(map: ReadonlyGameMap) {
    this.aStar = new AStar({ adapter: new RailGraphAdapter(map) });
  }

  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] | null {
    return DebugSpan.wrap("AStar.Rail:findPath", () => this.aStar.findPath(from, to));
  }
}

/** The tiles as a graph in which neighbors can be connected by rails. */
export class RailGraphAdapter implements GraphAdapter {
  private readonly width: number;
  private readonly height: number;

  constructor(private readonly map: ReadonlyGameMap) {
    this.width = map.width();
    this.height = map.height();
  }

  numNodes(): number {
    return this.width * this.height;
  }

  maxNeighbors(): number {
    return 4;
  }

  maxPriority(): number {
    // A step into water after a turn costs 1 + 5 + 3 = 9.
    const dearestStep = 1 + WATER_PENALTY + DIRECTION_CHANGE_PENALTY;
    return HEURISTIC_WEIGHT * (this.width + this.height) * dearestStep;
  }

  neighbors(tile: TileRef, buffer: Int32Array): number {
    const { map, width } = this;
    const x = map.x(tile);
    const y = map.y(tile);
    const fromShore = map.isShoreline(tile);
    let count = 0;
    if (y > 0 && this.isTraversable(tile - width, fromShore)) buffer[count++] = tile - width;
    if (y < this.height - 1 && this.isTraversable(tile + width, fromShore)) {
      buffer[count++] = tile + width;
    }
    // Without the checks of `x`, the tile numbers would run on into the row above or below.
    if (x > 0 && this.isTraversable(tile - 1, fromShore)) buffer[count++] = tile - 1;
    if (x < width - 1 && this.isTraversable(tile + 1, fromShore)) buffer[count++] = tile + 1;
    return count;
  }

  cost(from: TileRef, to: TileRef, prev: TileRef): number {
    const terrain = this.map.isWater(to) || this.map.isShoreline(to) ? 1 + WATER_PENALTY : 1;
    // Equal differences of tile numbers mean the same direction. The first step has no previous
    // tile (-1) and so never counts as a turn.
    const turns = prev >= 0 && from - prev !== to - from;
    return turns ? terrain + DIRECTION_CHANGE_PENALTY : terrain;
  }

  heuristic(tile: TileRef, goal: TileRef): number {
    return HEURISTIC_WEIGHT * this.map.manhattanDist(tile, goal);
  }

  /**
   * Open water can be entered only from a shoreline tile, and left only to land or shoreline. This
   * limits the length of bridges.
   */
  private isTraversable(tile: TileRef, fromShore: boolean): boolean {
    return fromShore || this.map.isLand(tile) || this.map.isShoreline(tile);
  }
}
