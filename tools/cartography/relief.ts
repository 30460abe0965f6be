import { seaTile } from "../maps/terrainColors";
import type { Heights } from "./heights";
import type { MapFrame } from "./MapFrame";
import type { MapPlan, Relief } from "./MapPlan";
import { hills, ridges } from "./noise";

const usualRelief: Relief = { plains: 420, highland: 1250, peaks: 4200 };

/** The known heights have a value every 20 km; anything finer is made up to match. */
const finestKnown = 20;

export function raiseLand(
  plan: MapPlan,
  frame: MapFrame,
  tiles: Uint8Array,
  heights: Heights,
): void {
  const relief = plan.relief ?? usualRelief;
  const { width, height, kilometresPerTile } = frame;
  const octaves = Math.max(2, Math.ceil(Math.log2(finestKnown / kilometresPerTile)) + 2);
  let tile = 0;
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++, tile++) {
      if (tiles[tile]! >= seaTile) {
        continue;
      }
      const [longitude, latitude] = frame.toGlobe(x + 0.5, y + 0.5);
      const known = heights(longitude, latitude);
      const east = (x * kilometresPerTile) / (1.6 * finestKnown);
      const south = (y * kilometresPerTile) / (1.6 * finestKnown);
      const crests = ridges(east, south, octaves, 7) - 0.55;
      const rolling = hills(east, south, octaves, 40);
      const metres =
        known + crests * 0.9 * known * (known / (known + 700)) + rolling * (40 + 0.1 * known);
      tiles[tile] = magnitudeOf(Math.max(0, metres), relief);
    }
  }
}

export function magnitudeOf(metres: number, { plains, highland, peaks }: Relief): number {
  if (metres < plains) {
    return Math.floor((10 * metres) / plains);
  }
  if (metres < highland) {
    return 10 + Math.floor((10 * (metres - plains)) / (highland - plains));
  }
  return Math.min(30, 20 + Math.floor((11 * (metres - highland)) / (peaks - highland)));
}
