import { type StructureType, structureTypes } from "../../../protocol/vocabulary";
import { staticAssetUrl } from "../../foundation/staticAssets";
import type { Sprite } from "../sprites/colorizeSprite";
import { loadSprite } from "../sprites/loadSprites";

/** Hands over each structure's picture as it arrives. The log tells of one that stays missing. */
export function loadPictures(
  pathOf: (type: StructureType) => string,
  onArrival: (type: StructureType, picture: Sprite) => void,
): void {
  for (const type of structureTypes.types) {
    const path = pathOf(type);
    loadSprite(staticAssetUrl(path)).then(
      (picture) => onArrival(type, picture),
      (error) => console.error(`Failed to load icon for ${type}: ${path}`, error),
    );
  }
}
