import { GameMap, type TileRef } from "../board/GameMap";

const LAND = 1 << 7;
const OCEAN = 1 << 5;
const MAX_MAGNITUDE = 31;

/** All other characters are plains, so that a letter can name the owner of a tile. */
const terrainOf: Readonly<Record<string, number>> = {
  "~": OCEAN,
  "=": 0,
  "+": LAND | 10,
  "^": LAND | 20,
  "#": LAND | MAX_MAGNITUDE,
};

/** Draws the rows of a map with a function, for maps too large to write by hand. */
export function drawRows(
  width: number,
  height: number,
  character: (x: number, y: number) => string,
): string[] {
  return Array.from({ length: height }, (_, y) =>
    Array.from({ length: width }, (_, x) => character(x, y)).join(""),
  );
}

export function plains(width: number, height: number): string[] {
  return drawRows(width, height, () => ".");
}

/**
 * Makes a map and its mini map from rows of text: "~" is ocean, "=" lake, "+" highland,
 * "^" mountain, "#" impassable land.
 */
export function drawnMaps(rows: readonly string[]): { map: GameMap; miniMap: GameMap } {
  const width = rows[0].length;
  const height = rows.length;
  const byteAt = (x: number, y: number) => terrainOf[rows[y][x]] ?? LAND;
  const map = mapOf(width, height, byteAt);

  const miniMap = mapOf(Math.ceil(width / 2), Math.ceil(height / 2), (x, y) => {
    const block: number[] = [];
    for (const row of [2 * y, 2 * y + 1]) {
      for (const column of [2 * x, 2 * x + 1]) {
        if (map.isValidCoord(column, row)) block.push(byteAt(column, row));
      }
    }
    const waters = block.filter((byte) => (byte & LAND) === 0);
    const lands = block.filter((byte) => (byte & LAND) !== 0);
    return waters.length >= Math.min(3, block.length) ? waters[0] : lands[0];
  });
  return { map, miniMap };
}

export function drawnMap(...rows: string[]): GameMap {
  return drawnMaps(rows).map;
}

function mapOf(width: number, height: number, byteAt: (x: number, y: number) => number): GameMap {
  const terrain = new Uint8Array(width * height);
  let landTiles = 0;
  for (let tile = 0; tile < terrain.length; tile++) {
    terrain[tile] = byteAt(tile % width, Math.floor(tile / width));
    if (terrain[tile] & LAND) landTiles++;
  }
  const map = new GameMap(width, height, terrain, landTiles);
  markShores(map);
  return map;
}

/** Sets the shoreline bit of all coasts, and the magnitude of water from its distance to land. */
function markShores(map: GameMap): void {
  const steps = new Map<TileRef, number>();
  map.forEachTile((tile) => {
    if (map.isImpassable(tile)) return;
    const isOppositeShore = (other: TileRef) =>
      !map.isImpassable(other) && map.isLand(other) !== map.isLand(tile);
    if (!map.neighbors(tile).some(isOppositeShore)) return;
    map.setShorelineBit(tile);
    if (map.isWater(tile)) steps.set(tile, 0);
  });
  for (const [tile, distance] of steps) {
    for (const next of map.neighbors(tile)) {
      if (map.isWater(next) && !steps.has(next)) steps.set(next, distance + 1);
    }
  }
  map.forEachTile((tile) => {
    if (map.isLand(tile)) return;
    const distance = steps.get(tile) ?? Number.POSITIVE_INFINITY;
    map.setMagnitude(tile, Math.min(Math.ceil(distance / 2), MAX_MAGNITUDE));
  });
}
