import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { MapManifest } from "../../src/simulation/board/mapFiles";

/** The content of `map.json` in a map's source folder. */
export type MapJson = Pick<MapManifest, "name" | "nations" | "teamGameSpawnAreas">;

/** Writes a line for each nation, so that the file is easy to edit. */
export async function writeMapJson(folder: string, map: MapJson): Promise<void> {
  const { name, nations, teamGameSpawnAreas } = map;
  const lines = nations.map((nation) => `    ${JSON.stringify(nation)}`).join(",\n");
  const areas = teamGameSpawnAreas
    ? `,\n  "teamGameSpawnAreas": ${JSON.stringify(teamGameSpawnAreas)}`
    : "";
  await writeFile(
    join(folder, "map.json"),
    `{\n  "name": ${JSON.stringify(name)},\n  "nations": [\n${lines}\n  ]${areas}\n}\n`,
  );
}
