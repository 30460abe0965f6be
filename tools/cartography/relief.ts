import { seaTile } from "../maps/terrainColors";
import { type Heights, heightSpacing } from "./heights";
import type { MapFrame } from "./MapFrame";
import type { MapPlan, Relief } from "./MapPlan";
import { hills, ridges } from "./noise";

/** How far from the water the land reaches its full height, in tiles. */
const coastalSlope = 9;

/** Raises the land to its heights. What lies between the known heights is made up to match. */
export function raiseLand(
  plan: MapPlan,
  frame: MapFrame,
  tiles: Uint8Array,
  heights: Heights,
): void {
  const { width, height, kilometresPerTile } = frame;
  const metres = new Float32Array(tiles.length);
  const inland = distanceToWater(tiles, width);
  const octaves = Math.max(2, Math.ceil(Math.log2((1.5 * heightSpacing) / kilometresPerTile)));
  let tile = 0;
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++, tile++) {
      if (tiles[tile]! >= seaTile) {
        continue;
      }
      const [longitude, latitude] = frame.toGlobe(x + 0.5, y + 0.5);
      const coast = Math.sqrt(Math.min(1, inland[tile]! / coastalSlope));
      if (plan.ground) {
        metres[tile] = plan.ground(longitude, latitude) * coast;
        continue;
      }
      const known = heights.at(longitude, latitude);
      const rough = heights.roughness(longitude, latitude);
      const east = (x * kilometresPerTile) / (1.5 * heightSpacing);
      const south = (y * kilometresPerTile) / (1.5 * heightSpacing);
      const crests = (ridges(east, south, octaves, 7) - 0.6) * 1.3 * rough;
      const rolling = hills(east, south, octaves, 40) * (30 + 0.15 * rough + 0.05 * known);
      metres[tile] = Math.max(0, (known + crests + rolling) * coast);
    }
  }
  const relief = plan.relief ?? suitableRelief(metres, tiles);
  for (let land = 0; land < tiles.length; land++) {
    if (tiles[land]! < seaTile) {
      tiles[land] = magnitudeOf(metres[land]!, relief);
    }
  }
}

/** Shares the land out so that flat countries have their hills and high ones their plains. */
function suitableRelief(metres: Float32Array, tiles: Uint8Array): Relief {
  const sorted = metres.filter((_, tile) => tiles[tile]! < seaTile).sort();
  const share = (part: number) => sorted[Math.floor(part * (sorted.length - 1))] ?? 0;
  const clamp = (value: number, least: number, most: number) =>
    Math.max(least, Math.min(most, value));
  const plains = clamp(share(0.58), 90, 800);
  const highland = clamp(share(0.86), Math.max(300, 2 * plains), 2600);
  return { plains, highland, peaks: Math.max(share(0.998), 1.5 * highland) };
}

function magnitudeOf(metres: number, { plains, highland, peaks }: Relief): number {
  if (metres < plains) {
    return Math.floor((10 * metres) / plains);
  }
  if (metres < highland) {
    return 10 + Math.floor((10 * (metres - plains)) / (highland - plains));
  }
  return Math.min(30, 20 + Math.floor((11 * (metres - highland)) / (peaks - highland)));
}

/** Steps from each land tile to the nearest water, up to the width of the coastal slope. */
function distanceToWater(tiles: Uint8Array, width: number): Uint8Array {
  const distance = Uint8Array.from(tiles, (tile) => (tile >= seaTile ? 0 : coastalSlope));
  const relax = (tile: number, near: number) => {
    distance[tile] = Math.min(distance[tile]!, (distance[near] ?? coastalSlope) + 1);
  };
  for (let tile = 0; tile < tiles.length; tile++) {
    relax(tile, tile - width);
    relax(tile, tile - 1);
  }
  for (let tile = tiles.length - 1; tile >= 0; tile--) {
    relax(tile, tile + width);
    relax(tile, tile + 1);
  }
  return distance;
}
