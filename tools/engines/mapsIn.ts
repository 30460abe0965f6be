/*
 * Serves a map's files from a local folder through the `MapSource` interface. Each file is read
 * when its method is called, and nothing is cached between calls.
 */
import type { MapSource } from "../../src/simulation/board/mapFiles";
import { readBytes, readText } from "./shell";

/** Always gives the map in this folder, whichever is requested. */
export function mapsIn(folder: string): MapSource {
  const bytes = async (file: string) => readBytes(`${folder}/${file}`);
  const files = {
    manifest: async () => JSON.parse(readText(`${folder}/manifest.json`)),
    mapBin: () => bytes("map.bin"),
    map4xBin: () => bytes("map4x.bin"),
    map16xBin: () => bytes("map16x.bin"),
    webpPath: `${folder}/thumbnail.webp`,
  };
  return { getMapData: () => files };
}
