import { coloredSpriteCacheSize } from "../../session/quality/renderQuality";
import { UnitSprites } from "./UnitSprites";

const sizeIsGoodForMs = 1000;

let size = 0;
let askedAt = Number.NEGATIVE_INFINITY;

/** Hundreds of ships ask in every tick, and the quality hardly ever changes. */
function cacheSize(): number {
  const now = performance.now();
  if (now - askedAt > sizeIsGoodForMs) {
    size = coloredSpriteCacheSize();
    askedAt = now;
  }
  return size;
}

/** One for the whole page: its panels show units, too. */
export const sharedUnitSprites = new UnitSprites(cacheSize);
