import { lakeTile, seaTile } from "../maps/terrainColors";
import type { MapFrame } from "./MapFrame";
import { hills } from "./noise";

/** In kilometres; well below the spacing of the known corners of a coast. */
const usualWear = 0.22;

/**
 * From close by, the known coasts run straight from one corner to the next. This rounds
 * the corners and gives the shores bays and spits.
 */
export function weatherCoasts(frame: MapFrame, tiles: Uint8Array, wear = usualWear): void {
  const { width, height, kilometresPerTile } = frame;
  const reach = Math.round(wear / kilometresPerTile);
  if (reach < 2) {
    return;
  }
  let land = Float32Array.from(tiles, (tile) => (tile >= seaTile ? 0 : 1));
  for (let pass = 0; pass < 2; pass++) {
    land = blurRows(land, width, 1, height, width, reach);
    land = blurRows(land, height, width, width, 1, reach);
  }
  const scale = kilometresPerTile / 0.9;
  for (let y = 0, tile = 0; y < height; y++) {
    for (let x = 0; x < width; x++, tile++) {
      const share = land[tile];
      if (share > 0.1 && share < 0.9) {
        const isLand = share + 0.42 * hills(x * scale, y * scale, 5, 71) > 0.5;
        if (isLand) {
          tiles[tile] = 0;
        } else if (tiles[tile] < seaTile) {
          tiles[tile] = lakeTile;
        }
      }
    }
  }
}

/** The running mean along lines of tiles that lie `step` apart. */
function blurRows(
  values: Float32Array,
  length: number,
  step: number,
  lines: number,
  lineStep: number,
  reach: number,
): Float32Array<ArrayBuffer> {
  const result = new Float32Array(values.length);
  for (let line = 0; line < lines; line++) {
    const start = line * lineStep;
    const at = (index: number) => values[start + Math.max(0, Math.min(length - 1, index)) * step];
    let sum = 0;
    for (let index = -reach; index <= reach; index++) {
      sum += at(index);
    }
    for (let index = 0; index < length; index++) {
      result[start + index * step] = sum / (2 * reach + 1);
      sum += at(index + reach + 1) - at(index - reach);
    }
  }
  return result;
}
