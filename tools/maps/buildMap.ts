import { mkdir, readFile, rename, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { gzip } from "node:zlib";
import type { MapManifest, TerrainSize } from "../../src/simulation/board/mapFiles";
import { coarseMaps } from "./coarseMaps";
import type { MapJson } from "./mapJson";
import { joinWaters, terrainBytes } from "./terrainBytes";
import { readTerrainPicture, type TerrainPicture } from "./terrainPicture";
import { drawThumbnail } from "./thumbnail";

/** The server sends packed copies, since packing a map for each player would take too long. */
const pack = promisify(gzip);

function describe({ width, height }: TerrainPicture, bytes: Uint8Array): TerrainSize {
  let land = 0;
  for (const byte of bytes) {
    land += byte >> 7;
  }
  return { width, height, num_land_tiles: land };
}

/** Builds the game's files of a map from its source folder. */
export async function buildMap(source: string, target: string): Promise<void> {
  const [picture, text] = await Promise.all([
    readTerrainPicture(join(source, "terrain.png")),
    readFile(join(source, "map.json"), "utf8"),
  ]);
  if (picture.width % 4 !== 0 || picture.height % 4 !== 0) {
    throw new Error(`${picture.width} x ${picture.height}: both must be multiples of 4`);
  }
  joinWaters(picture.tiles, picture.width);
  const [half, quarter] = coarseMaps(picture);
  const [map, map4x, map16x] = [picture, half, quarter].map(({ tiles, width }) =>
    terrainBytes(tiles, width),
  ) as [Uint8Array, Uint8Array, Uint8Array];

  const { name, nations, teamGameSpawnAreas }: MapJson = JSON.parse(text);
  const manifest: MapManifest = {
    name,
    map: describe(picture, map),
    map4x: describe(half, map4x),
    map16x: describe(quarter, map16x),
    nations,
    teamGameSpawnAreas,
  };
  const thumbnail = await drawThumbnail(picture);
  await mkdir(target, { recursive: true });
  const put = (file: string, data: Uint8Array | string) => replaceFile(join(target, file), data);
  const putWithPackedCopy = async (file: string, data: Uint8Array) => {
    await put(`${file}.gz`, await pack(data));
    await put(file, data);
  };
  await Promise.all([
    putWithPackedCopy("map.bin", map),
    putWithPackedCopy("map4x.bin", map4x),
    putWithPackedCopy("map16x.bin", map16x),
    put("thumbnail.webp", thumbnail),
  ]);
  // Written last, so that an interrupted build does not look finished.
  await put("manifest.json", JSON.stringify(manifest));
}

/** Replaces the file in one step, so that no other process reads half of it. */
async function replaceFile(file: string, data: Uint8Array | string): Promise<void> {
  const draft = `${file}.${process.pid}`;
  await writeFile(draft, data);
  await rename(draft, file);
}
