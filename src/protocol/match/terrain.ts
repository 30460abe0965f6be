/** A tile by its number: y × width + x. */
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

/** For a number of teams, written as text, one area for each of them. */
export type TeamSpawnAreas = Readonly<Record<string, readonly SpawnArea[]>>;

export interface PlainTerrain {
  width: number;
  height: number;
  numLandTiles: number;
  /** A byte for every tile, row by row. */
  terrain: Uint8Array<ArrayBuffer>;
}

/** What a match is played on, in a form that can be kept, copied and sent to a worker. */
export interface PreloadedTerrainMapData {
  nations: readonly ManifestNation[];
  gameMap: PlainTerrain;
  miniGameMap: PlainTerrain;
  teamGameSpawnAreas?: TeamSpawnAreas;
}
