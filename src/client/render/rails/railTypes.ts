/*
 * Turns the path of a railroad into one rail type per tile, judged by the steps between neighbours
 * in the path. Inner tiles compare the step in with the step out, while the ends look at their
 * single neighbour.
 */
import type { TileRef } from "../../../protocol/match/terrain";
import type { ReadonlyGameMap } from "../../../simulation/board/ReadonlyGameMap";

/** The direction of a rail on its tile. A corner is named after the two sides that it connects. */
export enum RailType {
  VERTICAL = 0,
  HORIZONTAL = 1,
  TOP_LEFT = 2,
  TOP_RIGHT = 3,
  BOTTOM_LEFT = 4,
  BOTTOM_RIGHT = 5,
}

export interface TypedRailTile {
  readonly tile: TileRef;
  readonly type: RailType;
}

type Places = Pick<ReadonlyGameMap, "x" | "y">;

export function railTilesWithTypes(map: Places, path: readonly TileRef[]): TypedRailTile[] {
  const last = path.length - 1;
  return path.map((tile, i) => {
    if (i > 0 && i < last) {
      return { tile, type: railSegmentType(map, path[i - 1], tile, path[i + 1]) };
    }
    // In a path of one tile, `Math.min(1, last)` is 0, so the tile is its own neighbour and
    // becomes vertical.
    const neighbor = i === 0 ? path[Math.min(1, last)] : path[i - 1];
    return { tile, type: railEndType(map, tile, neighbor) };
  });
}

export function railEndType(map: Places, end: TileRef, neighbor: TileRef): RailType {
  const isBeside = map.x(end) !== map.x(neighbor) && map.y(end) === map.y(neighbor);
  return isBeside ? RailType.HORIZONTAL : RailType.VERTICAL;
}

export function railSegmentType(
  map: Places,
  previous: TileRef,
  current: TileRef,
  next: TileRef,
): RailType {
  // Since y grows downwards, a step right (1, 0) followed by a step down (0, 1) enters from the
  // left and leaves at the bottom: `cornerType(-1, 1)` gives BOTTOM_LEFT.
  const inX = map.x(current) - map.x(previous);
  const inY = map.y(current) - map.y(previous);
  const outX = map.x(next) - map.x(current);
  const outY = map.y(next) - map.y(current);
  if (inX === outX && inY === outY) {
    if (inX !== 0) return RailType.HORIZONTAL;
    if (inY !== 0) return RailType.VERTICAL;
  } else if ((inX === 0) !== (outX === 0)) {
    // A corner connects the side where the railroad enters the tile with that where it leaves.
    const corner = inX === 0 ? cornerType(outX, -inY) : cornerType(-inX, outY);
    if (corner !== undefined) return corner;
  }
  console.debug(`Invalid rail segment: ${inX}:${inY}, ${outX}:${outY}`);
  return RailType.VERTICAL;
}

function cornerType(x: number, y: number): RailType | undefined {
  // A repeated tile or a jump of several tiles has no corner, and its segment falls back to
  // vertical.
  if (Math.abs(x) !== 1 || Math.abs(y) !== 1) return undefined;
  if (y < 0) return x < 0 ? RailType.TOP_LEFT : RailType.TOP_RIGHT;
  return x < 0 ? RailType.BOTTOM_LEFT : RailType.BOTTOM_RIGHT;
}
