import { join } from "node:path";
import { type GameMapType, mapDirectory } from "../../src/protocol/maps";
import type { MapSource } from "../../src/simulation/board/mapFiles";
import { mapsIn } from "../engines/mapsIn";
import { buildMaps, servedFolder } from "../maps/buildMaps";

/** The maps of this checkout. The requested one is built first if it has changed. */
export async function localMaps(map: GameMapType): Promise<MapSource> {
  const directory = mapDirectory(map);
  await buildMaps([directory]);
  return mapsIn(join(servedFolder, directory));
}
