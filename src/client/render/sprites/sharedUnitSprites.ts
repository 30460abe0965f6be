import { coloredSpriteCacheSize } from "../../session/quality/renderQuality";
import { UnitSprites } from "./UnitSprites";

/** One for the whole page: its panels show units, too. */
export const sharedUnitSprites = new UnitSprites(() => coloredSpriteCacheSize());
