import type { UnitType } from "../../../protocol/vocabulary";
import { staticAssetUrl } from "../../foundation/staticAssets";
import type { Sprite } from "../sprites/colorizeSprite";
import { loadSprite } from "../sprites/loadSprites";

/** Hands over each picture as it arrives. One that fails stays missing; the log says so. */
export function loadPictures(
  paths: Iterable<readonly [UnitType, string]>,
  onArrival: (type: UnitType, picture: Sprite) => void,
): void {
  for (const [type, path] of paths) {
    loadSprite(staticAssetUrl(path)).then(
      (picture) => onArrival(type, picture),
      (error) => console.error(`Failed to load icon for ${type}: ${path}`, error),
    );
  }
}
