import { type StructureType, structureTypes } from "../../../protocol/vocabulary";
import { staticAssetUrl } from "../../foundation/staticAssets";
import type { Sprite } from "../sprites/colorizeSprite";
import { loadSprite } from "../sprites/loadSprites";

/** Loads a picture for each structure type, and logs an error for those that fail. */
export function loadPictures(
  pathOf: (type: StructureType) => string,
  onLoad: (type: StructureType, picture: Sprite) => void,
): void {
  for (const type of structureTypes.types) {
    const path = pathOf(type);
    loadSprite(staticAssetUrl(path)).then(
      (picture) => onLoad(type, picture),
      (error) => console.error(`Failed to load icon for ${type}: ${path}`, error),
    );
  }
}
