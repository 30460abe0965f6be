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
import { carveWaterways } from "./waterways";

export function frameOf(plan: MapPlan): MapFrame {
  const [width, height] = plan.size;
  const projection =
    plan.world === undefined
      ? localProjection(plan.center, plan.turn)
      : worldProjection(plan.center[0]);
  return new MapFrame(width, height, plan.across / width, projection, plan.center);
}

export async function drawMap(plan: MapPlan): Promise<TerrainPicture> {
  const frame = frameOf(plan);
  const { width, height } = frame;
  const tiles = new Uint8Array(width * height);
  await drawWater(plan, frame, tiles);
  carveWaterways(plan, frame, tiles);
  smoothCoasts(tiles, width);
  raiseLand(plan, frame, tiles, await loadHeights());
  return { width, height, tiles };
}

/** Marks sea and lakes; land stays at magnitude 0. */
async function drawWater(plan: MapPlan, frame: MapFrame, tiles: Uint8Array): Promise<void> {
  const raster = async (name: OutlineName) => rasterFor(frame).fill(await outlines(name));
  const sea = await raster(plan.detailed ? "detailedSea" : "sea");
  const land = plan.detailed ? undefined : await raster("land");

  let tile = 0;
  for (let y = 0; y < frame.height; y++) {
    for (let x = 0; x < frame.width; x++, tile++) {
      let landParts = 0;
      let seaParts = 0;
      for (let part = 0; part < 4; part++) {
        const [longitude, latitude] = frame.toGlobe(
          x + (part & 1 ? 0.75 : 0.25),
          y + (part & 2 ? 0.75 : 0.25),
        );
        const isSea = sea.has(longitude, latitude);
        seaParts += isSea ? 1 : 0;
        landParts += (land ? land.has(longitude, latitude) : !isSea) ? 1 : 0;
      }
      if (landParts < 2) {
        tiles[tile] = seaParts > 0 ? seaTile : lakeTile;
      }
    }
  }
}

function rasterFor(frame: MapFrame): GlobeRaster {
  const window = frame.window();
  const latitudeStep = frame.kilometresPerTile / 111 / 2;
  const nearest = Math.min(Math.abs(window.south), Math.abs(window.north));
  const lowest = window.south < 0 && window.north > 0 ? 0 : nearest;
  const longitudeStep = latitudeStep / Math.cos((lowest * Math.PI) / 180);
  return new GlobeRaster(window, longitudeStep, latitudeStep);
}

/** Fills puddles, sinks specks of land, and lets a sea reach as far as its water does. */
function smoothCoasts(tiles: Uint8Array, width: number): void {
  const smallestLake = 24;
  const smallestIsland = 8;
  forEachPatch(
    tiles,
    width,
    (tile) => tile >= seaTile,
    (patch) => {
      const isSea = patch.some((tile) => tiles[tile] === seaTile);
      const kind = patch.length < smallestLake ? 0 : isSea ? seaTile : lakeTile;
      for (const tile of patch) {
        tiles[tile] = kind;
      }
    },
  );
  forEachPatch(
    tiles,
    width,
    (tile) => tile < impassableTile,
    (patch) => {
      if (patch.length < smallestIsland) {
        const shore = patch[0]!;
        const around = [shore - width, shore - 1, shore + 1, shore + width];
        const water = around.map((tile) => tiles[tile] ?? 0).find((tile) => tile >= seaTile);
        for (const tile of patch) {
          tiles[tile] = water ?? 0;
        }
      }
    },
  );
}
