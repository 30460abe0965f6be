import type { ManifestNation, TeamSpawnAreas } from "../../protocol/match/terrain";

/** How large one of a map's three terrain files is. */
export interface TerrainSize {
  width: number;
  height: number;
  num_land_tiles: number;
}

/** The manifest.json of a map. */
export interface MapManifest {
  name: string;
  map: TerrainSize;
  map4x: TerrainSize;
  map16x: TerrainSize;
  nations: readonly ManifestNation[];
  teamGameSpawnAreas?: TeamSpawnAreas;
}

/**
 * The files of one map. A terrain file holds a byte for every tile, row by row;
 * map4x and map16x show the same land at half and at a quarter of the width.
 */
export interface MapData {
  manifest(): Promise<MapManifest>;
  mapBin(): Promise<Uint8Array<ArrayBuffer>>;
  map4xBin(): Promise<Uint8Array<ArrayBuffer>>;
  map16xBin(): Promise<Uint8Array<ArrayBuffer>>;
  readonly webpPath: string;
}

/** Where map files come from: a host, a store in the browser, a folder. */
export interface MapSource {
  /** Takes the display name of a map and fails if there is no such map. */
  getMapData(mapName: string): MapData;
}
