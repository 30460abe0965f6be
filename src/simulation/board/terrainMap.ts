import type {
  ManifestNation,
  PlainTerrain,
  PreloadedTerrainMapData,
  SpawnArea,
  TeamSpawnAreas,
} from "../../protocol/match/terrain";
import { GameMapSize } from "../../protocol/vocabulary";
import { GameMap } from "./GameMap";
import type { MapSource, TerrainSize } from "./mapFiles";

/** The map of a match. The mini map has half its width and height, and serves path-finding. */
export interface TerrainMapData {
  nations: readonly ManifestNation[];
  gameMap: GameMap;
  miniGameMap: GameMap;
  teamGameSpawnAreas?: TeamSpawnAreas;
}

/** Doesn't copy the terrain: the new maps keep the arrays of `data` and change them. */
export function terrainMapFromPreloaded(data: PreloadedTerrainMapData): TerrainMapData {
  return {
    ...data,
    gameMap: createGameMap(data.gameMap),
    miniGameMap: createGameMap(data.miniGameMap),
  };
}

/** A copy that can be sent to a worker, which calls `terrainMapFromPreloaded`. */
export function buildPreloadedTerrainMapData(data: TerrainMapData): PreloadedTerrainMapData {
  const plain = (map: GameMap): PlainTerrain => ({
    width: map.width(),
    height: map.height(),
    numLandTiles: map.numLandTiles(),
    terrain: map.terrainCopy(),
  });
  return { ...data, gameMap: plain(data.gameMap), miniGameMap: plain(data.miniGameMap) };
}

export function createGameMap({ width, height, numLandTiles, terrain }: PlainTerrain): GameMap {
  return new GameMap(width, height, terrain, numLandTiles);
}

const loadedTerrain = new WeakMap<MapSource, Map<string, Promise<PreloadedTerrainMapData>>>();

/**
 * Loads the files of a map once per source. Every call returns new maps, because a match changes
 * the owners and the terrain of tiles.
 */
export async function loadTerrainMap(
  mapName: string,
  mapSize: GameMapSize,
  source: MapSource,
): Promise<TerrainMapData> {
  const loaded = loadedTerrain.get(source) ?? new Map();
  loadedTerrain.set(source, loaded);
  const key = `${mapName}:${mapSize}`;
  const loading = loaded.get(key) ?? readMapFiles(mapName, mapSize, source);
  loaded.set(key, loading);
  try {
    const data = await loading;
    return terrainMapFromPreloaded({
      ...data,
      gameMap: copyOf(data.gameMap),
      miniGameMap: copyOf(data.miniGameMap),
    });
  } catch (error) {
    loaded.delete(key);
    throw error;
  }
}

async function readMapFiles(
  mapName: string,
  mapSize: GameMapSize,
  source: MapSource,
): Promise<PreloadedTerrainMapData> {
  const files = source.getMapData(mapName);
  const { nations, teamGameSpawnAreas, map, map4x, map16x } = await files.manifest();
  if (mapSize === GameMapSize.Normal) {
    return {
      nations,
      gameMap: plainTerrain(map, await files.mapBin()),
      miniGameMap: plainTerrain(map4x, await files.map4xBin()),
      teamGameSpawnAreas,
    };
  }
  return {
    nations: nations.map(atHalfScale),
    gameMap: plainTerrain(map4x, await files.map4xBin()),
    miniGameMap: plainTerrain(map16x, await files.map16xBin()),
    teamGameSpawnAreas: teamGameSpawnAreas && areasAtHalfScale(teamGameSpawnAreas),
  };
}

function plainTerrain(size: TerrainSize, terrain: Uint8Array<ArrayBuffer>): PlainTerrain {
  return { width: size.width, height: size.height, numLandTiles: size.num_land_tiles, terrain };
}

function copyOf(plain: PlainTerrain): PlainTerrain {
  // In Node, the terrain can be a Buffer, and `slice` of a Buffer doesn't copy the bytes.
  return { ...plain, terrain: new Uint8Array(plain.terrain) };
}

function atHalfScale(nation: ManifestNation): ManifestNation {
  const [x, y] = nation.coordinates;
  return { ...nation, coordinates: [Math.floor(x / 2), Math.floor(y / 2)] };
}

function areasAtHalfScale(areas: TeamSpawnAreas): TeamSpawnAreas {
  const half = ({ x, y, width, height }: SpawnArea): SpawnArea => ({
    x: Math.floor(x / 2),
    y: Math.floor(y / 2),
    width: Math.max(1, Math.floor(width / 2)),
    height: Math.max(1, Math.floor(height / 2)),
  });
  return Object.fromEntries(Object.entries(areas).map(([teams, list]) => [teams, list.map(half)]));
}
