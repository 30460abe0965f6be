import type { GameMap, TileRef } from "../../board/GameMap";
import type { TileSet } from "../../board/TileSet";
import { boxAround, type TileBox } from "../search/TileBox";

// These functions update the terrain after the tiles `sunk` turned into water. The result is the
// same as in a map file with this water. Each function adds the tiles that it changed to `changed`.

const MAX_DEPTH = 31;
/** In steps from the coast. Beyond this distance, all water has `MAX_DEPTH`. */
const DEEP = MAX_DEPTH * 2;

// Values in place of a distance.
const UNREACHED = 255;
const LAND = 254;
const IMPASSABLE = 253;

/** New water beside the ocean becomes ocean, and so do all lakes connected to it. */
export function joinOcean(map: GameMap, sunk: Uint32Array, changed: TileSet): void {
  const neighbors = new Uint32Array(4);
  const joined: TileRef[] = [];
  sunk.forEach((tile) => {
    const n = map.neighborsInto(tile, neighbors);
    let isAtSea = false;
    for (let i = 0; i < n; i++) isAtSea ||= map.isOcean(neighbors[i]);
    if (isAtSea) joined.push(tile);
  });
  for (const tile of joined) map.setOcean(tile);
  for (let head = 0; head < joined.length; head++) {
    const n = map.neighborsInto(joined[head], neighbors);
    for (let i = 0; i < n; i++) {
      if (!map.isLake(neighbors[i])) continue;
      map.setOcean(neighbors[i]);
      changed.add(neighbors[i]);
      joined.push(neighbors[i]);
    }
  }
}

/** The magnitude of water is half its distance to land, rounded up. */
export function updateDepths(map: GameMap, sunk: Uint32Array, changed: TileSet): void {
  const searched = boxAround(map, sunk, 2 * DEEP);
  const { steps, stride } = stepsToCoast(map, searched);
  const { minX, maxX, minY, maxY } = boxAround(map, sunk, DEEP);
  for (let y = minY; y <= maxY; y++) {
    let index = (y - searched.minY + 1) * stride + minX - searched.minX + 1;
    const rowStart = y * map.width();
    for (let tile = rowStart + minX; tile <= rowStart + maxX; tile++, index++) {
      if (map.isLand(tile)) continue;
      const depth = Math.min((steps[index] + 1) >> 1, MAX_DEPTH);
      if (depth === map.magnitude(tile)) continue;
      map.setMagnitude(tile, depth);
      changed.add(tile);
    }
  }
}

/**
 * The distance to the coast for all water in a box, up to `DEEP`. The result has an edge of
 * impassable tiles around the box, so that the search can't leave it.
 */
function stepsToCoast(map: GameMap, { minX, maxX, minY, maxY }: TileBox) {
  const width = maxX - minX + 1;
  const height = maxY - minY + 1;
  const stride = width + 2;
  const steps = new Uint8Array(stride * (height + 2)).fill(IMPASSABLE);
  for (let y = 0; y < height; y++) {
    let tile = (y + minY) * map.width() + minX;
    let index = (y + 1) * stride + 1;
    for (const end = index + width; index < end; index++, tile++) {
      if (map.isWater(tile)) steps[index] = UNREACHED;
      else if (!map.isImpassable(tile)) steps[index] = LAND;
    }
  }

  const offsets = [-stride, stride, -1, 1];
  const queue = new Uint32Array(width * height);
  let queued = 0;
  for (let index = 0; index < steps.length; index++) {
    if (steps[index] !== UNREACHED) continue;
    for (let i = 0; i < 4; i++) {
      if (steps[index + offsets[i]] !== LAND) continue;
      steps[index] = 0;
      queue[queued++] = index;
      break;
    }
  }
  for (let head = 0; head < queued; head++) {
    const next = steps[queue[head]] + 1;
    if (next === DEEP) break;
    for (let i = 0; i < 4; i++) {
      const index = queue[head] + offsets[i];
      if (steps[index] !== UNREACHED) continue;
      steps[index] = next;
      queue[queued++] = index;
    }
  }
  return { steps, stride };
}

/** Only the new water and its neighbors can have changed their shoreline bit. */
export function updateShorelines(map: GameMap, sunk: Uint32Array, changed: TileSet): void {
  const neighbors = new Uint32Array(4);
  const buffer = new Uint32Array(4);
  const update = (tile: TileRef) => {
    const isShoreline = isAtCoast(map, tile, buffer);
    if (isShoreline === map.isShoreline(tile)) return;
    if (isShoreline) map.setShorelineBit(tile);
    else map.clearShorelineBit(tile);
    changed.add(tile);
  };
  sunk.forEach((tile) => {
    update(tile);
    const n = map.neighborsInto(tile, neighbors);
    for (let i = 0; i < n; i++) update(neighbors[i]);
  });
}

/** Whether land and water meet at the tile. Impassable land has no coast. */
function isAtCoast(map: GameMap, tile: TileRef, neighbors: Uint32Array): boolean {
  if (map.isImpassable(tile)) return false;
  const isLand = map.isLand(tile);
  const n = map.neighborsInto(tile, neighbors);
  for (let i = 0; i < n; i++) {
    if (map.isLand(neighbors[i]) !== isLand && !map.isImpassable(neighbors[i])) return true;
  }
  return false;
}
