import { mkdir, writeFile } from "node:fs/promises";
import { mapDirectory } from "../../src/protocol/maps";
import { writeTerrainPicture } from "../maps/terrainPicture";
import { mapPlans } from "./atlas/mapPlans";
import { drawMap, frameOf } from "./drawMap";
import { settleNations } from "./settleNations";

const maps = new URL("../../maps/", import.meta.url);

const wanted = process.argv.slice(2);
const known = new Set(mapPlans.map(({ map }) => map as string));
for (const name of wanted) {
  if (!known.has(name)) {
    throw new Error(`No plan for a map named "${name}"`);
  }
}

for (const plan of mapPlans) {
  if (wanted.length > 0 && !wanted.includes(plan.map)) {
    continue;
  }
  const picture = await drawMap(plan);
  const nations = settleNations(plan.nations, frameOf(plan), picture);
  const folder = new URL(`${mapDirectory(plan.map)}/`, maps);
  await mkdir(folder, { recursive: true });
  await writeTerrainPicture(new URL("terrain.png", folder).pathname, picture);
  const lines = nations.map((nation) => `    ${JSON.stringify(nation)}`).join(",\n");
  await writeFile(
    new URL("map.json", folder),
    `{\n  "name": ${JSON.stringify(plan.map)},\n  "nations": [\n${lines}\n  ]\n}\n`,
  );
  console.log(`${plan.map}: ${nations.length} of ${plan.nations.length} nations`);
}
