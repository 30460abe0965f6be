/*
 * Turns a plan into a picture of terrain, with one byte for each tile. Land and water come from
 * the outlines or the plan's own ground, then coasts, waterways and small patches are adjusted,
 * and land gets its heights last. All steps change the same `tiles` array in place, so their order
 * matters.
 */
import { impassableTile, lakeTile, seaTile } from "../maps/terrainColors";
import type { TerrainPicture } from "../maps/terrainPicture";
import { GlobeRaster } from "./GlobeRaster";
import { loadHeights } from "./heights";
import { MapFrame } from "./MapFrame";
import type { MapPlan } from "./MapPlan";
import { type OutlineName, outlines } from "./outlines";
import { forEachPatch } from "./patches";
import { localProjection, worldProjection } from "./projection";
import { raiseLand } from "./relief";
import { smoothCoasts } from "./smoothCoasts";
import { carveWaterways } from "./waterways";

/** Smaller lakes and islands are left out. In tiles. */
const minLakeSize = 30;
const minIslandSize = 12;
/** The outlines end at this latitude. South of it, everything is land with ice. */
const outlinesSouthEnd = -85;

/**
 * `draw` calls this too, so that nations are placed with the same projection and scale as the
 * terrain.
 */
export function frameOf({ size, world, center, rotation, kilometresAcross }: MapPlan): MapFrame {
  const [width, height] = size;
  const projection = world ? worldProjection(center[0]) : localProjection(center, rotation);
  return new MapFrame(width, height, kilometresAcross / width, projection, center);
}

export async function drawMap(plan: MapPlan): Promise<TerrainPicture> {
  const frame = frameOf(plan);
  const { width, height } = frame;
  const tiles = await drawWater(plan, frame);
  if (!plan.coast) {
    smoothCoasts(frame, tiles, plan.coastSmoothing);
  }
  // Tidying follows the waterways, so that it judges the water they leave behind. `raiseLand` must
  // come last, because it measures the distance to the final water and also gives heights to
  // filled ponds.
  await carveWaterways(plan, frame, tiles);
  tidyWaters(plan, frame, tiles);
  raiseLand(plan, frame, tiles, await loadHeights());
  return { width, height, tiles };
}

/** Draws sea and lakes. All land has magnitude 0 until `raiseLand` changes it. */
async function drawWater({ coast, ground }: MapPlan, frame: MapFrame): Promise<Uint8Array> {
  const raster = async (name: OutlineName) => rasterFor(frame).fill(await outlines(name));
  const sea = await raster("sea");
  const land = await raster("land");
  // An inverted coast swaps land and water and ignores `ground`. A drawn coast ignores the
  // outlines, so `ground` alone decides, with water below 0. Otherwise, a place must be land in
  // both.
  const isLand = (longitude: number, latitude: number) => {
    const isKnown = land.has(longitude, latitude) || latitude < outlinesSouthEnd;
    return coast === "inverted"
      ? !isKnown
      : (coast === "drawn" || isKnown) && (!ground || ground(longitude, latitude) >= 0);
  };

  const tiles = new Uint8Array(frame.width * frame.height);
  let tile = 0;
  for (let y = 0; y < frame.height; y++) {
    for (let x = 0; x < frame.width; x++, tile++) {
      let waterParts = 0;
      let isSea = false;
      // Four points are tested, one in the middle of each quarter of the tile: bit 0 of `part`
      // chooses the column and bit 1 the row. One point in the sea is enough to make a water tile
      // sea.
      for (let part = 0; part < 4; part++) {
        const [longitude, latitude] = frame.toGlobe(
          x + (part & 1 ? 0.75 : 0.25),
          y + (part & 2 ? 0.75 : 0.25),
        );
        waterParts += isLand(longitude, latitude) ? 0 : 1;
        isSea ||= coast !== undefined || sea.has(longitude, latitude);
      }
      // Two wet quarters are a tie, which the centre of the tile decides.
      const isHalf = waterParts === 2;
      if (waterParts > 2 || (isHalf && !isLand(...frame.toGlobe(x + 0.5, y + 0.5)))) {
        tiles[tile] = isSea ? seaTile : lakeTile;
      }
    }
  }
  return tiles;
}

function rasterFor(frame: MapFrame): GlobeRaster {
  const window = frame.window();
  // A degree of latitude is about 111 km, so a raster cell is half a tile high.
  const latitudeStep = frame.kilometresPerTile / 111 / 2;
  const nearest = Math.min(Math.abs(window.south), Math.abs(window.north));
  // Degrees of longitude are longest at the latitude nearest the equator, so the step is chosen
  // there and is fine enough for the rest of the window. If the nearest latitude is 60, the step
  // is twice that of latitude.
  const lowest = window.south < 0 && window.north > 0 ? 0 : nearest;
  const longitudeStep = latitudeStep / Math.cos((lowest * Math.PI) / 180);
  return new GlobeRaster(window, longitudeStep, latitudeStep);
}

/** Removes small lakes and islands, and turns all water that is connected to a sea into sea. */
function tidyWaters({ inlandSeas = [] }: MapPlan, frame: MapFrame, tiles: Uint8Array): void {
  const { width, kilometresPerTile } = frame;
  // On maps with small tiles, ponds would look like triangles, since the public data is coarse.
  const minWaterSize = Math.max(minLakeSize, Math.min(2600, 3.5 / kilometresPerTile ** 2));
  const isWater = (tile: number) => tile >= seaTile;
  for (const place of inlandSeas) {
    const [x, y] = frame.toTile(place).map(Math.floor) as [number, number];
    if (!frame.contains([x, y]) || !isWater(tiles[y * width + x])) {
      throw new Error(`There is no water at ${place.join(", ")}`);
    }
    // One sea tile is enough, since the search below turns its whole patch into sea.
    tiles[y * width + x] = seaTile;
  }
  forEachPatch(tiles, width, isWater, (patch) => {
    const isSea = patch.some((tile) => tiles[tile] === seaTile);
    // The least size stands for 3.5 square kilometres within limits: 350 tiles at 0.1 km per tile,
    // but 30 at 1 km.
    const kind = patch.length < minWaterSize ? 0 : isSea ? seaTile : lakeTile;
    for (const tile of patch) {
      tiles[tile] = kind;
    }
  });
  forEachPatch(
    tiles,
    width,
    (tile) => tile < impassableTile,
    (patch) => {
      if (patch.length < minIslandSize) {
        // The first tile has the lowest index of its patch, so the tiles above and to the left lie
        // outside the island. Neighbours beyond the array count as 0, and without water beside it
        // the patch becomes flat land.
        const shore = patch[0];
        const around = [shore - width, shore - 1, shore + 1, shore + width];
        const water = around.map((tile) => tiles[tile] ?? 0).find(isWater) ?? 0;
        for (const tile of patch) {
          tiles[tile] = water;
        }
      }
    },
  );
}
