import type { TileRef } from "../../../protocol/match/terrain";
import { TerrainType } from "../../../protocol/vocabulary";
import { Color } from "./Color";
import type { SeaDepth, TerrainMap } from "./Theme";

type Channels = readonly [r: number, g: number, b: number];

/** The colours of land and sea. Land gets lighter with height, and water darker with depth. */
export interface TerrainColors {
  readonly shore: Color;
  readonly shorelineWater: Color;
  readonly water: Channels;
  /** Added to the channels of open water. Each step of depth subtracts one again. */
  readonly waterBrightness: number;
  /** Deeper water doesn't get darker. */
  readonly maxDepth: number;
  readonly depth: SeaDepth;
  readonly plains: Channels;
  readonly highland: Channels;
  readonly mountain: Channels;
}

export const lightTerrain: TerrainColors = {
  shore: new Color(204, 203, 158),
  shorelineWater: new Color(100, 143, 255),
  water: [70, 132, 180],
  waterBrightness: 1,
  maxDepth: 10,
  depth: { color: new Color(14, 44, 92), opacity: 0.55 },
  plains: [190, 220, 138],
  highland: [200, 183, 138],
  mountain: [230, 230, 230],
};

export const darkTerrain: TerrainColors = {
  shore: new Color(134, 133, 88),
  shorelineWater: new Color(50, 50, 50),
  water: [14, 11, 30],
  waterBrightness: 9,
  maxDepth: 9,
  // The dark sea is nearly black already, so deep water gets bluer instead of darker.
  depth: { color: new Color(26, 52, 104), opacity: 0.5 },
  plains: [140, 170, 88],
  highland: [150, 133, 88],
  mountain: [180, 180, 180],
};

export function terrainColorOf(colors: TerrainColors, map: TerrainMap, tile: TileRef): Color {
  if (map.isShore(tile)) return colors.shore;
  const magnitude = map.magnitude(tile);
  switch (map.terrainType(tile)) {
    case TerrainType.Ocean:
    case TerrainType.Lake:
      if (map.isShoreline(tile)) return colors.shorelineWater;
      return lighten(colors.water, colors.waterBrightness - Math.min(magnitude, colors.maxDepth));
    case TerrainType.Plains: {
      const [r, g, b] = colors.plains;
      return new Color(r, g - 2 * magnitude, b);
    }
    case TerrainType.Highland:
      return lighten(colors.highland, 2 * magnitude);
    case TerrainType.Mountain:
      return lighten(colors.mountain, magnitude / 2);
  }
}

function lighten([r, g, b]: Channels, amount: number): Color {
  return new Color(r + amount, g + amount, b + amount);
}
