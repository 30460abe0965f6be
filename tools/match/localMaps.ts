import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { type GameMapType, mapDirectory } from "../../src/protocol/maps";
import type { MapSource } from "../../src/simulation/board/mapFiles";
import { buildMaps, servedFolder } from "../maps/buildMaps";

/** The maps of this folder. The one that is asked for is built first, if it has changed. */
export async function localMaps(map: GameMapType): Promise<MapSource> {
  const directory = mapDirectory(map);
  await buildMaps([directory]);
  const path = (file: string) => join(servedFolder, directory, file);
  const bytes = async (file: string) => new Uint8Array(await readFile(path(file)));
  const files = {
    manifest: async () => JSON.parse(await readFile(path("manifest.json"), "utf8")),
    mapBin: () => bytes("map.bin"),
    map4xBin: () => bytes("map4x.bin"),
    map16xBin: () => bytes("map16x.bin"),
    webpPath: path("thumbnail.webp"),
  };
  return { getMapData: () => files };
}
