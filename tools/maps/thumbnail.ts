/*
 * Renders terrain as a small WebP picture. Heights and shore distances are first computed for the
 * full map; then each pixel samples one tile, shading sea by its distance from land and the rest
 * by the slope around it. Drawing larger than the result lets the final resize smooth the edges.
 */
import sharp from "sharp";
import { type Color, impassableTile, lakeTile, seaTile, terrainColors } from "./terrainColors";
import type { TerrainPicture } from "./terrainPicture";

const thumbnailSize = 640;
const shallow: Color = [116, 178, 208];
const deep: Color = [44, 92, 144];
/** How strongly light from the north-west brightens or darkens slopes. */
const lightOnSlopes = 0.045;

/** A small relief picture of the map, drawn twice as large and then shrunk to stay sharp. */
export async function drawThumbnail({ width, height, tiles }: TerrainPicture): Promise<Buffer> {
  // A map of 4000 x 2000 tiles gets the scale 0.32 and is drawn at 1280 x 640. Maps of up to 1280
  // tiles are drawn at full size.
  const scale = Math.min(1, (2 * thumbnailSize) / Math.max(width, height));
  const columns = Math.round(width * scale);
  const rows = Math.round(height * scale);
  // Bright slopes can exceed 255, which a clamped array limits instead of wrapping round to dark.
  const pixels = new Uint8ClampedArray(columns * rows * 3);
  const heights = smoothHeights(tiles, width, height);
  const toShore = distanceToShore(tiles, width);
  const deepWater = 0.045 * Math.max(width, height);

  for (let row = 0, at = 0; row < rows; row++) {
    // Samples the tile under the middle of the pixel: at scale 0.32, row 0 reads tile row 1.
    const y = Math.min(height - 1, Math.floor((row + 0.5) / scale));
    for (let column = 0; column < columns; column++, at += 3) {
      const x = Math.min(width - 1, Math.floor((column + 0.5) / scale));
      const tile = y * width + x;
      const kind = tiles[tile];
      if (kind === seaTile) {
        // The root darkens the water fastest near the shore: a quarter of the way out, the colour
        // is already halfway to deep. The limit of 1 also handles the infinite distances of a map
        // without land.
        const depth = Math.sqrt(Math.min(1, toShore[tile] / deepWater));
        for (let part = 0; part < 3; part++) {
          pixels[at + part] = shallow[part] + (deep[part] - shallow[part]) * depth;
        }
        continue;
      }
      const color = terrainColors[kind];
      // Compares tiles further apart when pixels cover more of them: 2 at scale 0.32. The limits
      // below keep the reads on the map.
      const reach = Math.max(1, Math.round(0.75 / scale));
      const west = heights[tile - Math.min(x, reach)];
      const east = heights[tile + Math.min(width - 1 - x, reach)];
      const north = heights[tile - Math.min(y, reach) * width];
      const south = heights[tile + Math.min(height - 1 - y, reach) * width];
      // Positive where the ground rises towards the south-east, so that it faces the light. A
      // slope of 2 gives the light 1.09. Lakes stay flat.
      const slope = kind === lakeTile ? 0 : east - west + south - north;
      const light = 1 + Math.max(-0.45, Math.min(0.25, slope * lightOnSlopes));
      for (let part = 0; part < 3; part++) {
        pixels[at + part] = color[part] * light;
      }
    }
  }
  return sharp(pixels, { raw: { width: columns, height: rows, channels: 3 } })
    .resize({ width: thumbnailSize, height: thumbnailSize, fit: "inside" })
    .sharpen({ sigma: 0.6 })
    .webp({ quality: 82, effort: 5 })
    .toBuffer();
}

/** Magnitudes are whole numbers. Their mean over 3 x 3 tiles gives smooth slopes. */
function smoothHeights(tiles: Uint8Array, width: number, height: number): Float32Array {
  const across = new Float32Array(tiles.length);
  const smooth = new Float32Array(tiles.length);
  // Water lies below the plains and impassable land above the highest mountain, so that both edges
  // cast relief.
  const heightOf = (tile: number) => {
    const kind = tiles[tile];
    return kind >= seaTile ? -2 : kind === impassableTile ? 34 : kind;
  };
  for (let tile = 0; tile < tiles.length; tile++) {
    const x = tile % width;
    across[tile] =
      (heightOf(x > 0 ? tile - 1 : tile) +
        heightOf(tile) +
        heightOf(x < width - 1 ? tile + 1 : tile)) /
      3;
  }
  // Averaging the row means down the columns equals a mean over 3 x 3. It needs the first pass
  // complete, as it reads the row below. At the border a tile stands in for its absent neighbour.
  for (let tile = 0; tile < tiles.length; tile++) {
    const y = Math.floor(tile / width);
    smooth[tile] =
      (across[y > 0 ? tile - width : tile] +
        across[tile] +
        across[y < height - 1 ? tile + width : tile]) /
      3;
  }
  return smooth;
}

/**
 * The distance to the nearest land in tiles. Diagonal steps count as √2, so that the colours around
 * islands have no corners.
 */
function distanceToShore(tiles: Uint8Array, width: number): Float32Array {
  const distance = Float32Array.from(tiles, (tile) => (tile >= seaTile ? Infinity : 0));
  // Takes over shorter ways from the four neighbours that the current sweep has already passed; a
  // back of -1 mirrors them.
  const spread = (tile: number, back: 1 | -1) => {
    const x = tile % width;
    const above = tile - back * width;
    const relax = (near: number, column: number, step: number) => {
      if (column >= 0 && column < width) {
        // Beyond the first or last row the array yields undefined, which must count as infinitely
        // far.
        distance[tile] = Math.min(distance[tile], (distance[near] ?? Infinity) + step);
      }
    };
    relax(tile - back, x - back, 1);
    relax(above, x, 1);
    relax(above - 1, x - 1, Math.SQRT2);
    relax(above + 1, x + 1, Math.SQRT2);
  };
  // This sweep carries distances down and to the right, the next one back up. Each relies on its
  // order, since a tile builds on finished neighbours.
  for (let tile = 0; tile < tiles.length; tile++) {
    spread(tile, 1);
  }
  for (let tile = tiles.length - 1; tile >= 0; tile--) {
    spread(tile, -1);
  }
  return distance;
}
