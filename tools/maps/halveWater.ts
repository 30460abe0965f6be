import { CoarseWater } from "./CoarseWater";
import type { TerrainPicture } from "./terrainPicture";

export interface HalvedWater {
  /** 1 for each cell of water. */
  water: Uint8Array;
  /** Cells in which a channel and its bank are too thin to show both. */
  conflicts: number[];
}

/**
 * Draws the water of a map at half its size. Ships plan their routes on it, so its passages must be
 * true: ships can sail between any two water cells that touch; straits stay open; the thinnest land
 * still separates; and no shore loses the water beside it.
 */
export function halveWater(picture: TerrainPicture): HalvedWater {
  const coarse = new CoarseWater(picture);
  const shores = coarse.shores();

  // Puts land between water cells that ships cannot cross on the full map.
  let hasChanged = true;
  while (hasChanged) {
    hasChanged = false;
    for (const cell of shores) {
      if (coarse.water[cell] && coarse.leadsThroughLand(cell) && coarse.drain(cell)) {
        hasChanged = true;
      }
    }
  }
  // Turns cells that are mostly land into land where no passage depends on them.
  for (const cell of shores) {
    const count = coarse.waterIn(cell);
    if (coarse.water[cell] && (count === 1 || (count === 2 && coarse.waterAround(cell) < 16))) {
      coarse.drain(cell);
    }
  }

  const columns = picture.width / 2;
  const rows = picture.height / 2;
  const { stride } = coarse;
  const water = new Uint8Array(columns * rows);
  for (let row = 0; row < rows; row++) {
    const start = (row + 1) * stride + 1;
    water.set(coarse.water.subarray(start, start + columns), row * columns);
  }
  const conflicts = coarse
    .conflicts()
    .map((cell) => (Math.floor(cell / stride) - 1) * columns + (cell % stride) - 1);
  return { water, conflicts };
}
