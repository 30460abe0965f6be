import { readFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import { expect, test } from "vitest";
import type { SpawnArea } from "../../../src/protocol/match/terrain";
import { readTerrainPicture } from "../../maps/terrainPicture";

const maps = fileURLToPath(new URL("../../../maps/", import.meta.url));

/** The numbers of tiles with plains, highland and mountains in the spawn area of each team. */
async function groundOfTeams(directory: string, teams: number): Promise<number[][]> {
  const { width, tiles } = await readTerrainPicture(`${maps}${directory}/terrain.png`);
  const source = JSON.parse(await readFile(`${maps}${directory}/map.json`, "utf8"));
  const areas: SpawnArea[] = source.teamGameSpawnAreas[teams];
  expect(areas).toHaveLength(teams);
  return areas.map((area) => {
    const ground = [0, 0, 0];
    for (let y = area.y; y < area.y + area.height; y++) {
      for (const tile of tiles.subarray(y * width + area.x, y * width + area.x + area.width)) {
        if (tile < 31) {
          ground[Math.min(2, Math.floor(tile / 10))]++;
        }
      }
    }
    return ground;
  });
}

test.each([
  ["tourney1", 2, 0],
  // With three parts, the tiles of one part do not match those of the others exactly.
  ["tourney2", 3, 0.01],
  ["tourney3", 4, 0],
  ["tourney4", 8, 0],
])("in %s, all %i teams start on equal terrain", async (directory, teams, tolerance) => {
  const [first, ...others] = await groundOfTeams(directory, teams);
  const land = first.reduce((sum, count) => sum + count);
  expect(land).toBeGreaterThan(60_000);
  for (const other of others) {
    other.forEach((count, kind) => {
      expect(Math.abs(count - first[kind])).toBeLessThanOrEqual(tolerance * land);
    });
  }
});
