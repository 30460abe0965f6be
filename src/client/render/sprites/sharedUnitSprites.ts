import { coloredSpriteCacheSize } from "../../session/quality/renderQuality";
import { UnitSprites } from "./UnitSprites";

const MAX_SIZE_AGE_MS = 1000;

let size = 0;
let updatedAt = Number.NEGATIVE_INFINITY;

/** Called for hundreds of ships in every tick, although the render quality rarely changes. */
function cacheSize(): number {
  const now = performance.now();
  if (now - updatedAt > MAX_SIZE_AGE_MS) {
    size = coloredSpriteCacheSize();
    updatedAt = now;
  }
  return size;
}

/** Shared by the map and the panels, which show units, too. */
export const sharedUnitSprites = new UnitSprites(cacheSize);
