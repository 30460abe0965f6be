/*
 * Builds all maps, then checks the files that are served for each one. The manifest is compared
 * with the terrain at its three scales, and the scales with each other. After that come the places
 * of the nations and the spawn areas for team games, which are checked against the full scale. The
 * tests read from the output folder, so the build has to finish first.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, describe, expect, it } from "vitest";
import { flagCatalog } from "../../src/protocol/cosmetics/flagCatalog";
import { GameMapType, gameMaps, mapDirectory } from "../../src/protocol/maps";
import type { MapManifest, TerrainSize } from "../../src/simulation/board/mapFiles";
import { buildMaps, servedFolder } from "../../tools/maps/buildMaps";
import {
  findPassageFault,
  findTerrainFault,
  isImpassable,
  isLand,
  readTerrain,
  type Terrain,
} from "./terrainChecks";

const flagCodes = new Set(flagCatalog.map(({ code }) => code));
/** The maximum distance between a nation's home and its start, in tiles along each axis. */
const maxStartDistance = 25;

function load(map: GameMapType) {
  const folder = join(servedFolder, mapDirectory(map));
  const manifest: MapManifest = JSON.parse(readFileSync(join(folder, "manifest.json"), "utf8"));
  const terrain = (file: string, { width, height }: TerrainSize) =>
    readTerrain(width, height, readFileSync(join(folder, file)));
  // The names of the files count tiles, not lengths: map4x has half the width and height of the
  // full map, so a quarter of its tiles, and map16x has a quarter of each.
  return {
    manifest,
    full: terrain("map.bin", manifest.map),
    half: terrain("map4x.bin", manifest.map4x),
    quarter: terrain("map16x.bin", manifest.map16x),
  };
}

/** Counts the land tiles near a nation's home: those connected to it by land, and all others. */
function landAround({ width, height, landIds }: Terrain, homeX: number, homeY: number) {
  const home = landIds[homeY * width + homeX];
  let own = 0;
  let foreign = 0;
  // The window includes its lower bounds but not its upper ones, so it has at most 50 × 50 tiles.
  // At the edge of the map it is cut off: with homeX = 10 it covers the columns 0 to 34.
  for (
    let y = Math.max(0, homeY - maxStartDistance);
    y < Math.min(height, homeY + maxStartDistance);
    y++
  ) {
    for (
      let x = Math.max(0, homeX - maxStartDistance);
      x < Math.min(width, homeX + maxStartDistance);
      x++
    ) {
      const land = landIds[y * width + x];
      own += land === home ? 1 : 0;
      // The id 0 marks tiles that are not land, so they count for neither side.
      foreign += land !== home && land !== 0 ? 1 : 0;
    }
  }
  return { own, foreign };
}

beforeAll(() => buildMaps(), 300_000);

describe.each(gameMaps)("%s", (map) => {
  it("has valid terrain, passages and nations", () => {
    const { manifest, full, half, quarter } = load(map);
    expect(manifest.name).toBe(map);
    // Both sides must be divisible by 4, so that halving them twice leaves whole numbers.
    expect([full.width % 4, full.height % 4]).toEqual([0, 0]);
    expect([half.width, half.height]).toEqual([full.width / 2, full.height / 2]);
    expect([quarter.width, quarter.height]).toEqual([full.width / 4, full.height / 4]);

    const sizes = [manifest.map, manifest.map4x, manifest.map16x];
    for (const [index, terrain] of [full, half, quarter].entries()) {
      expect(terrain.bytes.length).toBe(terrain.width * terrain.height);
      const land = terrain.bytes.reduce((count, byte) => count + (isLand(byte) ? 1 : 0), 0);
      expect(sizes[index].num_land_tiles).toBe(land);
      expect(findTerrainFault(terrain)).toBeUndefined();
    }
    expect(findPassageFault(full, half)).toBeUndefined();
    expect(findPassageFault(half, quarter)).toBeUndefined();

    const names = manifest.nations.map(({ name }) => name);
    expect(new Set(names).size).toBe(names.length);
    for (const [index, { name, flag, coordinates }] of manifest.nations.entries()) {
      const [x, y] = coordinates;
      expect(name).toMatch(/^[A-Za-z0-9 .'-]+$/);
      expect(flagCodes, name).toContain(flag);
      const home = full.bytes[y * full.width + x];
      // This has to come before landAround: for a home on water, the id would be 0 and the water
      // around it would count as its own land.
      expect(isLand(home) && !isImpassable(home), `${name} stands on land`).toBe(true);
      const { own, foreign } = landAround(full, x, y);
      // Own land must exceed both limits. 150 own tiles fail even with no foreign ones, and 300
      // own tiles fail next to 350 foreign ones.
      expect(own, `${name} has room on its own land`).toBeGreaterThan(Math.max(200, foreign));
      // Looks only at later nations, so each pair is checked once. Homes that are 18 and 24 tiles
      // apart along the axes have a distance of exactly 30, which is still allowed.
      for (const other of manifest.nations.slice(index + 1)) {
        const distance = Math.hypot(other.coordinates[0] - x, other.coordinates[1] - y);
        expect(distance, `${name} and ${other.name}`).toBeGreaterThanOrEqual(30);
      }
    }
    for (const [teams, areas] of Object.entries(manifest.teamGameSpawnAreas ?? {})) {
      // The key is the number of teams as a string: under "4" there must be exactly four areas.
      expect(areas).toHaveLength(Number(teams));
      for (const { x, y, width, height } of areas) {
        // One check for four rules: x and y are at least 0, width and height at least 1.
        expect(Math.min(x, y, width - 1, height - 1)).toBeGreaterThanOrEqual(0);
        expect(x + width).toBeLessThanOrEqual(full.width);
        expect(y + height).toBeLessThanOrEqual(full.height);
      }
    }
  });
});

it("has one tourney map for each number of teams", () => {
  const teams = [
    GameMapType.Tourney1,
    GameMapType.Tourney2,
    GameMapType.Tourney3,
    GameMapType.Tourney4,
  ].map((map) => Object.keys(load(map).manifest.teamGameSpawnAreas ?? {}));
  expect(teams).toEqual([["2"], ["3"], ["4"], ["8"]]);
});
