/** The number of a tile: y × width + x. */
export type TileRef = number;

export interface ManifestNation {
  readonly name: string;
  readonly coordinates: readonly [x: number, y: number];
  readonly flag?: string;
}

export interface SpawnArea {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** The spawn areas of all teams, by the number of teams as text. */
export type TeamSpawnAreas = Readonly<Record<string, readonly SpawnArea[]>>;

export interface PlainTerrain {
  width: number;
  height: number;
  numLandTiles: number;
  /** One byte for every tile, row by row. */
  terrain: Uint8Array<ArrayBuffer>;
}

/** The map of a match, in a form that can be stored, copied and sent to a worker. */
export interface PreloadedTerrainMapData {
  nations: readonly ManifestNation[];
  gameMap: PlainTerrain;
  miniGameMap: PlainTerrain;
  teamGameSpawnAreas?: TeamSpawnAreas;
}
