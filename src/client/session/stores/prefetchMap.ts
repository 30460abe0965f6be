import type { GameMapType } from "../../../protocol/maps";
import { cachedMapLoader } from "./cachedMapLoader";
import { hasMapStore } from "./mapStore";

let lastRun: Promise<unknown> = Promise.resolve();

/**
 * Brings the files of a match on this map into the browser's store, so that the match need
 * not wait for them. One map after the other: the player may be loading something, too.
 */
export function prefetchMap(map: GameMapType): Promise<void> {
  const run = lastRun.then(async () => {
    if (!hasMapStore()) return;
    const files = cachedMapLoader.getMapData(map);
    await files.mapBin();
    await files.map4xBin();
  });
  lastRun = run.catch(() => {});
  return run;
}
