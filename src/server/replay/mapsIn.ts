/*
 * Gives the simulation its map files from a list of site folders, which are tried in order for
 * each file. Nothing is read until one of the returned functions is called, and each call reads
 * again.
 */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { mapDirectory } from "../../protocol/maps";
import type { MapData, MapSource } from "../../simulation/board/mapFiles";

type Map = Parameters<typeof mapDirectory>[0];

/** Reads the same map files that players load from this server. */
export function mapsIn(siteFolders: readonly string[]): MapSource {
  return {
    getMapData(name): MapData {
      const directory = join("maps", mapDirectory(name as Map));
      const read = async (file: string) => {
        for (const folder of siteFolders) {
          // A failed read of whatever kind moves on to the next folder. An empty file still counts
          // as found, because a buffer without bytes is truthy.
          const bytes = await readFile(join(folder, directory, file)).catch(() => null);
          if (bytes) return new Uint8Array(bytes);
        }
        throw new Error(`${join(directory, file)} is missing`);
      };
      return {
        manifest: async () => JSON.parse(new TextDecoder().decode(await read("manifest.json"))),
        mapBin: () => read("map.bin"),
        map4xBin: () => read("map4x.bin"),
        map16xBin: () => read("map16x.bin"),
        webpPath: join(directory, "thumbnail.webp"),
      };
    },
  };
}
