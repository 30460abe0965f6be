/*
 * Replaces the 0 of each land tile with a magnitude from 0 to 30. Heights in metres are first
 * worked out for the whole map, from the plan's `ground` or from known heights with noise, and are
 * lowered near water. Only then are limits chosen and metres turned into magnitudes, because
 * `suitableRelief` needs the heights of all land.
 */
import { seaTile } from "../maps/terrainColors";
import { type Heights, heightSpacing } from "./heights";
import type { MapFrame } from "./MapFrame";
import type { MapPlan, Relief } from "./MapPlan";
import { hills, ridges } from "./noise";

/** From the water, the land rises to its full height over this distance, but at least 9 tiles. */
const coastalSlopeKilometres = 1.1;
const minCoastalSlope = 9;

/** Gives land its heights. Noise adds the details between the known heights. */
export function raiseLand(
  plan: MapPlan,
  frame: MapFrame,
  tiles: Uint8Array,
  heights: Heights,
): void {
  const { width, height, kilometresPerTile } = frame;
  const metres = new Float32Array(tiles.length);
  // In tiles, between 9 and 40: at 0.1 km per tile, the slope is 11 tiles long.
  const coastalSlope = Math.max(
    minCoastalSlope,
    Math.min(40, Math.round(coastalSlopeKilometres / kilometresPerTile)),
  );
  const inland = distanceToWater(tiles, width, coastalSlope);
  // Maps of a city or a small island show single hills, which are missing in the known heights.
  const closeness = Math.max(0, Math.min(1, (0.45 - kilometresPerTile) / 0.3));
  // Each octave roughly halves the size of the hills, starting from 30 km, so small tiles need
  // more of them: 5 at 1 km per tile.
  const octaves = Math.max(2, Math.ceil(Math.log2((1.5 * heightSpacing) / kilometresPerTile)));
  let tile = 0;
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++, tile++) {
      if (tiles[tile] >= seaTile) {
        continue;
      }
      const [longitude, latitude] = frame.toGlobe(x + 0.5, y + 0.5);
      // The root makes the shore steep and the land behind it flatter: with a slope of 9 tiles,
      // the first tile already has a third of its height.
      const coast = Math.sqrt(Math.min(1, inland[tile] / coastalSlope));
      if (plan.ground) {
        metres[tile] = Math.max(0, plan.ground(longitude, latitude)) * coast;
        continue;
      }
      const known = heights.at(longitude, latitude);
      const rough = heights.roughness(longitude, latitude);
      const east = (x * kilometresPerTile) / (1.5 * heightSpacing);
      const south = (y * kilometresPerTile) / (1.5 * heightSpacing);
      // Taking away 0.6 lets the noise cut valleys as well as raise crests. With a roughness of
      // 1000 m, it adds between -780 and 520 m.
      const crests = (ridges(east, south, octaves, 7) - 0.6) * 1.3 * rough;
      const rolling = hills(east, south, octaves, 40) * (30 + 0.15 * rough + 0.05 * known);
      const near = closeness * (70 + 0.5 * rough + 0.3 * known);
      // `near` is 0 from 0.45 km per tile upwards, which skips the costly second noise.
      const single = near && near * (1.9 * ridges(4.5 * east, 4.5 * south, octaves - 2, 23) - 0.9);
      metres[tile] = Math.max(0, (known + crests + rolling + single) * coast);
    }
  }
  const relief = plan.relief ?? suitableRelief(metres, tiles);
  for (let land = 0; land < tiles.length; land++) {
    if (tiles[land] < seaTile) {
      tiles[land] = magnitudeOf(metres[land], relief);
    }
  }
}

/** Chooses limits that give flat countries some hills, and high countries some plains. */
function suitableRelief(metres: Float32Array, tiles: Uint8Array): Relief {
  const sorted = metres.filter((_, tile) => tiles[tile] < seaTile).sort();
  // Without any land the index is -1, and the share falls back to 0.
  const share = (part: number) => sorted[Math.floor(part * (sorted.length - 1))] ?? 0;
  const clamp = (value: number, min: number, max: number) => Math.max(min, Math.min(max, value));
  const plains = clamp(share(0.58), 90, 800);
  // Twice `plains` is at most 1600, so the lower limit stays below 2600. The gaps between the
  // three limits also keep `magnitudeOf` from dividing by 0.
  const highland = clamp(share(0.86), Math.max(300, 2 * plains), 2600);
  return { plains, highland, peaks: Math.max(share(0.998), 1.5 * highland) };
}

/**
 * Plains give 0 to 9, highland 10 to 19 and mountains 20 to 30. With limits of 100, 300 and 450, a
 * height of 200 m gives 15 and 375 m gives 25.
 */
function magnitudeOf(metres: number, { plains, highland, peaks }: Relief): number {
  if (metres < plains) {
    return Math.floor((10 * metres) / plains);
  }
  if (metres < highland) {
    return 10 + Math.floor((10 * (metres - plains)) / (highland - plains));
  }
  return Math.min(30, 20 + Math.floor((11 * (metres - highland)) / (peaks - highland)));
}

/** Steps from each land tile to the nearest water, but at most `max`. */
function distanceToWater(tiles: Uint8Array, width: number, max: number): Uint8Array {
  const distance = Uint8Array.from(tiles, (tile) => (tile >= seaTile ? 0 : max));
  const relax = (tile: number, near: number) => {
    distance[tile] = Math.min(distance[tile], (distance[near] ?? max) + 1);
  };
  // The first pass carries distances down and to the right, the second up and to the left;
  // together they reach the nearest water in any direction. At the side edges a tile is compared
  // with itself, which changes nothing, so the edge of the map doesn't count as water.
  for (let tile = 0; tile < tiles.length; tile++) {
    relax(tile, tile - width);
    relax(tile, tile % width > 0 ? tile - 1 : tile);
  }
  for (let tile = tiles.length - 1; tile >= 0; tile--) {
    relax(tile, tile + width);
    relax(tile, (tile + 1) % width > 0 ? tile + 1 : tile);
  }
  return distance;
}
