import type { SpawnArea } from "../../protocol/match/terrain";
import { Cell } from "./Cell";
import type { ReadonlyGameMap, TileFilter, TileRef } from "./GameMap";

/** Both corners belong to the box. */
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

/** Whether all tiles on the outline of a square pass. What lies beside the map is not asked. */
export function everyOnSquareRing(
  map: ReadonlyGameMap,
  centre: TileRef,
  radius: number,
  passes: (tile: TileRef) => boolean,
): boolean {
  const x = map.x(centre);
  const y = map.y(centre);
  const isFine = (column: number, row: number) =>
    !map.isValidCoord(column, row) || passes(map.ref(column, row));
  // All four sides at once, beginning at the corners: they are the first to fail.
  for (let i = -radius; i < radius; i++) {
    if (!isFine(x + i, y - radius) || !isFine(x + radius, y + i)) return false;
    if (!isFine(x - i, y + radius) || !isFine(x - radius, y - i)) return false;
  }
  return true;
}

/** Sorts the units nearest to the target to the front. */
export function byDistanceTo(
  map: ReadonlyGameMap,
  target: TileRef,
): (a: { tile(): TileRef }, b: { tile(): TileRef }) => number {
  return (a, b) => map.manhattanDist(a.tile(), target) - map.manhattanDist(b.tile(), target);
}

/** The first of the tiles that are nearest to the target, with its distance. */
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
 * A close pair of tiles, one of each collection. One sweep from west to east looks
 * at neighbouring pairs only, so a closer pair can be missed.
 */
export function closestTwoTiles(
  map: ReadonlyGameMap,
  first: readonly TileRef[],
  second: readonly TileRef[],
): { x: TileRef; y: TileRef } | null {
  if (first.length === 0 || second.length === 0) return null;
  const as = fromWest(map, first);
  const bs = fromWest(map, second);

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

/** At least one tile, sorted by their columns. Those of one column keep their order. */
function fromWest(map: ReadonlyGameMap, tiles: readonly TileRef[]): Uint32Array {
  let west = map.width();
  let east = 0;
  for (const tile of tiles) {
    const x = map.x(tile);
    if (x < west) west = x;
    if (x > east) east = x;
  }
  const places = new Uint32Array(east - west + 2);
  for (const tile of tiles) places[map.x(tile) - west + 1]++;
  for (let column = 1; column < places.length; column++) places[column] += places[column - 1];
  const sorted = new Uint32Array(tiles.length);
  for (const tile of tiles) sorted[places[map.x(tile) - west]++] = tile;
  return sorted;
}

/** The middle of a player's land if it is the player's own, else the border tile nearest to it. */
export function centralBorderTile(
  map: ReadonlyGameMap,
  player: { smallID(): number; borderTiles(): { toArray(): Uint32Array } },
): TileRef | null {
  const border = player.borderTiles().toArray();
  const box = tileBoundingBox(map, border);
  if (box.min.x > box.max.x) return null;
  const { x, y } = boxCenter(box);
  const centre = map.ref(x, y);
  if (map.ownerID(centre) === player.smallID()) return centre;

  let closest: TileRef | null = null;
  let shortest = Number.POSITIVE_INFINITY;
  for (const tile of border) {
    const distance = map.euclideanDistSquared(tile, centre);
    if (distance < shortest) {
      closest = tile;
      shortest = distance;
    }
  }
  return closest;
}

/**
 * The tiles of a disc. From the corner, distances run from the top left corner of
 * the centre tile to the middle of the tested one, which suits shapes of even width.
 */
export function circleFilter(centre: TileRef, radius: number, fromCorner = false): TileFilter {
  const limit = radius * radius;
  if (!fromCorner) return (map, tile) => map.euclideanDistSquared(centre, tile) <= limit;
  return (map, tile) => {
    const dx = map.x(tile) - map.x(centre) + 0.5;
    const dy = map.y(tile) - map.y(centre) + 0.5;
    return dx * dx + dy * dy <= limit;
  };
}

/** The tiles of a diamond; `fromCorner` as for `circleFilter`. */
export function manhattanFilter(centre: TileRef, distance: number, fromCorner = false): TileFilter {
  if (!fromCorner) return (map, tile) => map.manhattanDist(centre, tile) <= distance;
  return (map, tile) => {
    const dx = map.x(tile) - map.x(centre) + 0.5;
    const dy = map.y(tile) - map.y(centre) + 0.5;
    return Math.abs(dx) + Math.abs(dy) <= distance;
  };
}
