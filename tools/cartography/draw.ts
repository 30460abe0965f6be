/*
 * Draws the planned maps from the command line, one after another: those named as arguments, or
 * all of them without arguments. For each plan, the terrain is drawn or read back, the nations are
 * placed on it, and the results are written to the map's folder.
 */
import { mkdir } from "node:fs/promises";
import { join } from "node:path";
import { mapDirectory } from "../../src/protocol/maps";
import { InputError, readArguments, runProgram } from "../commandLine";
import { sourceFolder } from "../maps/buildMaps";
import { findMap } from "../maps/findMap";
import { writeMapJson } from "../maps/mapJson";
import { readTerrainPicture, writeTerrainPicture } from "../maps/terrainPicture";
import { allCountries } from "./atlas/countries";
import { mapPlans } from "./atlas/mapPlans";
import { drawMap, frameOf } from "./drawMap";
import type { MapFrame } from "./MapFrame";
import type { MapPlan, NationPlan } from "./MapPlan";
import { placeNations } from "./placeNations";

function nationsOf({ nations, countries }: MapPlan, frame: MapFrame): readonly NationPlan[] {
  // A nation of the plan replaces the country of the same name. The plan's own nations also stay
  // in front, so they get their homes before the added countries take up room.
  const named = new Set(nations.map(([name]) => name));
  const others = allCountries.filter(
    ([name, , place]) => !named.has(name) && frame.contains(frame.toTile(place)),
  );
  return countries ? [...nations, ...others] : nations;
}

async function draw(plan: MapPlan, onlyNations: boolean): Promise<void> {
  const frame = frameOf(plan);
  const folder = join(sourceFolder, mapDirectory(plan.map));
  const terrain = join(folder, "terrain.png");
  const picture = onlyNations ? await readTerrainPicture(terrain) : await drawMap(plan);
  const { placed, unplaced } = placeNations(nationsOf(plan, frame), frame, picture);
  // Nothing is written until drawing and placing have succeeded, so an error there leaves the old
  // files as they were.
  if (!onlyNations) {
    await mkdir(folder, { recursive: true });
    await writeTerrainPicture(terrain, picture);
  }
  await writeMapJson(folder, { name: plan.map, nations: placed });
  const unplacedNames = unplaced.join(", ") || "none";
  console.log(`${plan.map}: ${placed.length} nations; no room for ${unplacedNames}`);
}

await runProgram(async () => {
  const { values, positionals } = readArguments({
    // Only places the nations again, on the existing terrain.
    options: { nations: { type: "boolean", default: false } },
    allowPositionals: true,
  });
  const wanted = positionals.map(findMap);
  // This check comes before the first drawing, so one name without a plan stops the run before any
  // map changes.
  const unplanned = wanted.find((name) => !mapPlans.some(({ map }) => map === name));
  if (unplanned !== undefined) throw new InputError(`${unplanned} is drawn by tools/worldmaking`);
  for (const plan of mapPlans) {
    if (wanted.length === 0 || wanted.includes(plan.map)) await draw(plan, values.nations);
  }
});
