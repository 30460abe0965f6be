import { lakeTile, seaTile } from "../maps/terrainColors";
import type { MapFrame } from "./MapFrame";
import { hills } from "./noise";

/** In kilometres. The known points of a coast are much further apart. */
const defaultSmoothing = 0.22;

/**
 * On maps with small tiles, the known coasts look like polygons. This function rounds their
 * corners, and adds small bays and spits.
 */
export function smoothCoasts(
  frame: MapFrame,
  tiles: Uint8Array,
  smoothing = defaultSmoothing,
): void {
  const { width, height, kilometresPerTile } = frame;
  const reach = Math.round(smoothing / kilometresPerTile);
  if (reach < 2) {
    return;
  }
  let land = Float32Array.from(tiles, (tile) => (tile >= seaTile ? 0 : 1));
  for (let pass = 0; pass < 2; pass++) {
    land = blur(land, width, 1, height, width, reach);
    land = blur(land, height, width, width, 1, reach);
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

/** The moving average along rows or columns, whose tiles lie `step` apart in `values`. */
function blur(
  values: Float32Array,
  length: number,
  step: number,
  rows: number,
  rowStep: number,
  reach: number,
): Float32Array<ArrayBuffer> {
  const result = new Float32Array(values.length);
  for (let row = 0; row < rows; row++) {
    const start = row * rowStep;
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
