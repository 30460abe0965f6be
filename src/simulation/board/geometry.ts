import type { SpawnArea } from "../../protocol/match/terrain";
import { Cell } from "./Cell";
import type { ReadonlyGameMap, TileFilter, TileRef } from "./GameMap";

/** The cells `min` and `max` are inside the box. */
export interface BoundingBox {
  min: Cell;
  max: Cell;
}

export function tileBoundingBox(map: ReadonlyGameMap, tiles: ArrayLike<TileRef>): BoundingBox {
  let minX = Number.POSITIVE_INFINITY;
  let minY = Number.POSITIVE_INFINITY;
  let maxX = Number.NEGATIVE_INFINITY;
  let maxY = Number.NEGATIVE_INFINITY;
  for (let i = 0; i < tiles.length; i++) {
    const x = map.x(tiles[i]);
    const y = map.y(tiles[i]);
    if (x < minX) minX = x;
    if (x > maxX) maxX = x;
    if (y < minY) minY = y;
    if (y > maxY) maxY = y;
  }
  return { min: new Cell(minX, minY), max: new Cell(maxX, maxY) };
}

export function boxCenter({ min, max }: BoundingBox): Cell {
  return new Cell(min.x + Math.floor((max.x - min.x) / 2), min.y + Math.floor((max.y - min.y) / 2));
}

export function boxContains(outer: BoundingBox, inner: BoundingBox): boolean {
  return (
    outer.min.x <= inner.min.x &&
    outer.min.y <= inner.min.y &&
    outer.max.x >= inner.max.x &&
    outer.max.y >= inner.max.y
  );
}

export function areaContains(area: SpawnArea, { x, y }: Cell): boolean {
  return x >= area.x && x < area.x + area.width && y >= area.y && y < area.y + area.height;
}

/** Whether all tiles on the outline of a square pass. Ignores positions outside the map. */
export function everyOnSquareRing(
  map: ReadonlyGameMap,
  center: TileRef,
  radius: number,
  passes: (tile: TileRef) => boolean,
): boolean {
  const x = map.x(center);
  const y = map.y(center);
  const fails = (column: number, row: number) =>
    map.isValidCoord(column, row) && !passes(map.ref(column, row));
  // Checks the four sides together and begins at the corners, which are the most likely to fail.
  for (let i = -radius; i < radius; i++) {
    if (fails(x + i, y - radius) || fails(x + radius, y + i)) return false;
    if (fails(x - i, y + radius) || fails(x - radius, y - i)) return false;
  }
  return true;
}

/** A comparison for `sort` that puts the nearest unit first. */
export function byDistanceTo(
  map: ReadonlyGameMap,
  target: TileRef,
): (a: { tile(): TileRef }, b: { tile(): TileRef }) => number {
  return (a, b) => map.manhattanDist(a.tile(), target) - map.manhattanDist(b.tile(), target);
}

/** The tile nearest to the target, the first of several, with its distance. */
export function closestTileTo(
  map: ReadonlyGameMap,
  tiles: ArrayLike<TileRef>,
  target: TileRef,
): [tile: TileRef | null, distance: number] {
  let closest: TileRef | null = null;
  let shortest = Number.POSITIVE_INFINITY;
  const x = map.x(target);
  const y = map.y(target);
  for (let i = 0; i < tiles.length; i++) {
    const rows = Math.abs(map.y(tiles[i]) - y);
    if (rows >= shortest) continue;
    const distance = rows + Math.abs(map.x(tiles[i]) - x);
    if (distance >= shortest) continue;
    closest = tiles[i];
    shortest = distance;
  }
  return [closest, shortest];
}

/**
 * A pair of tiles that are close to each other, `x` from the first list and `y` from the second.
 * Not always the closest pair: for speed, both lists are only compared once from west to east.
 */
export function closestTwoTiles(
  map: ReadonlyGameMap,
  first: readonly TileRef[],
  second: readonly TileRef[],
): { x: TileRef; y: TileRef } | null {
  if (first.length === 0 || second.length === 0) return null;
  const as = sortFromWest(map, first);
  const bs = sortFromWest(map, second);

  let closest = { x: as[0], y: bs[0] };
  let shortest = Number.POSITIVE_INFINITY;
  let i = 0;
  let j = 0;
  while (i < as.length && j < bs.length) {
    const distance = map.manhattanDist(as[i], bs[j]);
    if (distance < shortest) {
      shortest = distance;
      closest = { x: as[i], y: bs[j] };
    }
    if (i === as.length - 1) j++;
    else if (j === bs.length - 1 || map.x(as[i]) < map.x(bs[j])) i++;
    else j++;
  }
  return closest;
}

/** Sorts the tiles by column with a stable counting sort. Needs at least one tile. */
function sortFromWest(map: ReadonlyGameMap, tiles: readonly TileRef[]): Uint32Array {
  let west = map.width();
  let east = 0;
  for (const tile of tiles) {
    const x = map.x(tile);
    if (x < west) west = x;
    if (x > east) east = x;
  }
  const offsets = new Uint32Array(east - west + 2);
  for (const tile of tiles) offsets[map.x(tile) - west + 1]++;
  for (let column = 1; column < offsets.length; column++) offsets[column] += offsets[column - 1];
  const sorted = new Uint32Array(tiles.length);
  for (const tile of tiles) sorted[offsets[map.x(tile) - west]++] = tile;
  return sorted;
}

/** The middle of the player's land. If another player owns it, the nearest border tile. */
export function centralBorderTile(
  map: ReadonlyGameMap,
  player: { smallID(): number; borderTiles(): { toArray(): Uint32Array } },
): TileRef | null {
  const border = player.borderTiles().toArray();
  const box = tileBoundingBox(map, border);
  if (box.min.x > box.max.x) return null;
  const { x, y } = boxCenter(box);
  const center = map.ref(x, y);
  if (map.ownerID(center) === player.smallID()) return center;

  let closest: TileRef | null = null;
  let shortest = Number.POSITIVE_INFINITY;
  for (const tile of border) {
    const distance = map.euclideanDistSquared(tile, center);
    if (distance < shortest) {
      closest = tile;
      shortest = distance;
    }
  }
  return closest;
}

/**
 * Passes the tiles of a circle. With `fromCorner`, the top left corner of the `center` tile is the
 * center of the circle, in place of the tile's middle. This gives circles of even width.
 */
export function circleFilter(center: TileRef, radius: number, fromCorner = false): TileFilter {
  const limit = radius * radius;
  if (!fromCorner) return (map, tile) => map.euclideanDistSquared(center, tile) <= limit;
  return (map, tile) => {
    const dx = map.x(tile) - map.x(center) + 0.5;
    const dy = map.y(tile) - map.y(center) + 0.5;
    return dx * dx + dy * dy <= limit;
  };
}

/** Passes the tiles of a diamond. `fromCorner` works as in `circleFilter`. */
export function manhattanFilter(center: TileRef, distance: number, fromCorner = false): TileFilter {
  if (!fromCorner) return (map, tile) => map.manhattanDist(center, tile) <= distance;
  return (map, tile) => {
    const dx = map.x(tile) - map.x(center) + 0.5;
    const dy = map.y(tile) - map.y(center) + 0.5;
    return Math.abs(dx) + Math.abs(dy) <= distance;
  };
}
