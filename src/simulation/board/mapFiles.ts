import type { ManifestNation, TeamSpawnAreas } from "../../protocol/match/terrain";

/** The size of one terrain file, in tiles. */
export interface TerrainSize {
  width: number;
  height: number;
  num_land_tiles: number;
}

export interface MapManifest {
  name: string;
  map: TerrainSize;
  map4x: TerrainSize;
  map16x: TerrainSize;
  nations: readonly ManifestNation[];
  teamGameSpawnAreas?: TeamSpawnAreas;
}

/**
 * The files of one map. The three terrain files hold a byte for every tile, row by row: map.bin at
 * full size, map4x.bin at half the width and height, map16x.bin at a quarter of them.
 */
export interface MapData {
  manifest(): Promise<MapManifest>;
  mapBin(): Promise<Uint8Array<ArrayBuffer>>;
  map4xBin(): Promise<Uint8Array<ArrayBuffer>>;
  map16xBin(): Promise<Uint8Array<ArrayBuffer>>;
  readonly webpPath: string;
}

export interface MapSource {
  /** Takes the display name of a map, such as "World". Throws if no map has this name. */
  getMapData(mapName: string): MapData;
}
