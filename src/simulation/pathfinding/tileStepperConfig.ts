/*
 * Lets a stepper work on map tiles, with Manhattan distances, and reports NOT_FOUND if either end
 * is not a valid tile of the map.
 */
import type { ReadonlyGameMap, TileRef } from "../board/ReadonlyGameMap";
import { PathStatus } from "./PathFinder";
import type { StepperConfig } from "./SteppingPathFinder";

export function tileStepperConfig(map: ReadonlyGameMap): StepperConfig<TileRef> {
  return {
    equals: (a, b) => a === b,
    distance: (a, b) => map.manhattanDist(a, b),
    preCheck: (from, to) =>
      map.isValidRef(from) && map.isValidRef(to) ? undefined : { status: PathStatus.NOT_FOUND },
  };
}
