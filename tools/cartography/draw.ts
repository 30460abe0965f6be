import { mkdir, writeFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import { parseArgs } from "node:util";
import { mapDirectory } from "../../src/protocol/maps";
import { readTerrainPicture, writeTerrainPicture } from "../maps/terrainPicture";
import { allCountries } from "./atlas/countries";
import { mapPlans } from "./atlas/mapPlans";
import { drawMap, frameOf } from "./drawMap";
import type { MapFrame } from "./MapFrame";
import type { MapPlan, NationPlan } from "./MapPlan";
import { settleNations } from "./settleNations";

const maps = new URL("../../maps/", import.meta.url);

function nationsOf({ nations, countries }: MapPlan, frame: MapFrame): readonly NationPlan[] {
  const named = new Set(nations.map(([name]) => name));
  const others = allCountries.filter(
    ([name, , place]) => !named.has(name) && frame.holds(frame.toTile(place)),
  );
  return countries ? [...nations, ...others] : nations;
}

const { values: options, positionals: wanted } = parseArgs({
  // Settles the nations anew on the terrain that is there.
  options: { nations: { type: "boolean" } },
  allowPositionals: true,
});
for (const name of wanted) {
  if (!mapPlans.some(({ map }) => map === name)) {
    throw new Error(`No plan for a map named "${name}"`);
  }
}

for (const plan of mapPlans) {
  if (wanted.length > 0 && !wanted.includes(plan.map)) {
    continue;
  }
  const frame = frameOf(plan);
  const folder = new URL(`${mapDirectory(plan.map)}/`, maps);
  const terrain = fileURLToPath(new URL("terrain.png", folder));
  const picture = options.nations ? await readTerrainPicture(terrain) : await drawMap(plan);
  const { settled, homeless } = settleNations(nationsOf(plan, frame), frame, picture);
  if (!options.nations) {
    await mkdir(folder, { recursive: true });
    await writeTerrainPicture(terrain, picture);
  }
  const lines = settled.map((nation) => `    ${JSON.stringify(nation)}`).join(",\n");
  await writeFile(
    new URL("map.json", folder),
    `{\n  "name": ${JSON.stringify(plan.map)},\n  "nations": [\n${lines}\n  ]\n}\n`,
  );
  console.log(
    `${plan.map}: ${settled.length} nations; no room for ${homeless.join(", ") || "none"}`,
  );
}
