/**
 * Draws the maps of invented places and other worlds again, the same every time:
 * `npx tsx tools/worldmaking/draw.ts` for all, or with the directories of the ones wanted.
 */
import { mkdir, writeFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import { mapDirectory } from "../../src/protocol/maps";
import { writeTerrainPicture } from "../maps/terrainPicture";
import { atlas } from "./atlas";

const maps = fileURLToPath(new URL("../../maps/", import.meta.url));
const wanted = new Set(process.argv.slice(2));
const drawsAll = wanted.size === 0;

for (const [map, draw] of atlas) {
  const directory = mapDirectory(map);
  if (!drawsAll && !wanted.delete(directory)) {
    continue;
  }
  const { world, nations, teamGameSpawnAreas } = draw();
  await mkdir(`${maps}${directory}`, { recursive: true });
  await writeTerrainPicture(`${maps}${directory}/terrain.png`, world);
  const lines = nations.map((nation) => `    ${JSON.stringify(nation)}`).join(",\n");
  const areas = teamGameSpawnAreas
    ? `,\n  "teamGameSpawnAreas": ${JSON.stringify(teamGameSpawnAreas)}`
    : "";
  await writeFile(
    `${maps}${directory}/map.json`,
    `{\n  "name": ${JSON.stringify(map)},\n  "nations": [\n${lines}\n  ]${areas}\n}\n`,
  );
  console.log(`${map}: ${world.width} x ${world.height}, ${world.landTiles} land tiles`);
}
if (wanted.size > 0) {
  throw new Error(`No such drawn map: ${[...wanted].join(", ")}`);
}
