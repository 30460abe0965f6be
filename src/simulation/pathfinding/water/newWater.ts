import type { GameMap, TileRef } from "../../board/GameMap";
import type { TileSet } from "../../board/TileSet";
import { boxAround, type TileBox } from "../search/TileBox";

// What a map file says of its waters holds for new water too: whether it is part of
// the ocean, how far the land is, and where the coasts run. Each function adds the
// tiles that it changed.

const MAX_DEPTH = 31;
/** From this many steps off the coast on, the depth is the same. */
const DEEP = MAX_DEPTH * 2;

// What stands for a tile without a distance.
const UNREACHED = 255;
const LAND = 254;
const ROCK = 253;

/** New water at the sea is sea, with every lake that it opens. */
export function joinOcean(map: GameMap, sunk: Uint32Array, changed: TileSet): void {
  const beside = new Uint32Array(4);
  const joined: TileRef[] = [];
  sunk.forEach((tile) => {
    const n = map.neighborsInto(tile, beside);
    let isAtSea = false;
    for (let i = 0; i < n; i++) isAtSea ||= map.isOcean(beside[i]);
    if (isAtSea) joined.push(tile);
  });
  for (const tile of joined) map.setOcean(tile);
  for (let head = 0; head < joined.length; head++) {
    const n = map.neighborsInto(joined[head], beside);
    for (let i = 0; i < n; i++) {
      if (!map.isLake(beside[i])) continue;
      map.setOcean(beside[i]);
      changed.add(beside[i]);
      joined.push(beside[i]);
    }
  }
}

/** The magnitude of water is half its distance to land, rounded up. */
export function renewDepths(map: GameMap, sunk: Uint32Array, changed: TileSet): void {
  const measured = boxAround(map, sunk, 2 * DEEP);
  const { steps, stride } = stepsToCoast(map, measured);
  const { minX, maxX, minY, maxY } = boxAround(map, sunk, DEEP);
  for (let y = minY; y <= maxY; y++) {
    let place = (y - measured.minY + 1) * stride + minX - measured.minX + 1;
    const rowStart = y * map.width();
    for (let tile = rowStart + minX; tile <= rowStart + maxX; tile++, place++) {
      if (map.isLand(tile)) continue;
      const depth = Math.min((steps[place] + 1) >> 1, MAX_DEPTH);
      if (depth === map.magnitude(tile)) continue;
      map.setMagnitude(tile, depth);
      changed.add(tile);
    }
  }
}

/**
 * For the water in a box, counted only as far as it matters. The rows have a rim of
 * rock, so that the search need not look out for their ends.
 */
function stepsToCoast(map: GameMap, { minX, maxX, minY, maxY }: TileBox) {
  const width = maxX - minX + 1;
  const height = maxY - minY + 1;
  const stride = width + 2;
  const steps = new Uint8Array(stride * (height + 2)).fill(ROCK);
  for (let y = 0; y < height; y++) {
    let tile = (y + minY) * map.width() + minX;
    let place = (y + 1) * stride + 1;
    for (const end = place + width; place < end; place++, tile++) {
      if (map.isWater(tile)) steps[place] = UNREACHED;
      else if (!map.isImpassable(tile)) steps[place] = LAND;
    }
  }

  const sides = [-stride, stride, -1, 1];
  const queue = new Uint32Array(width * height);
  let queued = 0;
  for (let place = 0; place < steps.length; place++) {
    if (steps[place] !== UNREACHED) continue;
    for (let side = 0; side < 4; side++) {
      if (steps[place + sides[side]] !== LAND) continue;
      steps[place] = 0;
      queue[queued++] = place;
      break;
    }
  }
  for (let head = 0; head < queued; head++) {
    const next = steps[queue[head]] + 1;
    if (next === DEEP) break;
    for (let side = 0; side < 4; side++) {
      const place = queue[head] + sides[side];
      if (steps[place] !== UNREACHED) continue;
      steps[place] = next;
      queue[queued++] = place;
    }
  }
  return { steps, stride };
}

/** Only the new water itself and what lies beside it can have won or lost a coast. */
export function renewShorelines(map: GameMap, sunk: Uint32Array, changed: TileSet): void {
  const beside = new Uint32Array(4);
  const around = new Uint32Array(4);
  const renew = (tile: TileRef) => {
    const isShoreline = meetsOtherElement(map, tile, beside);
    if (isShoreline === map.isShoreline(tile)) return;
    if (isShoreline) map.setShorelineBit(tile);
    else map.clearShorelineBit(tile);
    changed.add(tile);
  };
  sunk.forEach((tile) => {
    renew(tile);
    const n = map.neighborsInto(tile, around);
    for (let i = 0; i < n; i++) renew(around[i]);
  });
}

/** Impassable land has no coast. */
function meetsOtherElement(map: GameMap, tile: TileRef, beside: Uint32Array): boolean {
  if (map.isImpassable(tile)) return false;
  const isLand = map.isLand(tile);
  const n = map.neighborsInto(tile, beside);
  for (let i = 0; i < n; i++) {
    if (map.isLand(beside[i]) !== isLand && !map.isImpassable(beside[i])) return true;
  }
  return false;
}
