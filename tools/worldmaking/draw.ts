/**
 * Draws the maps of invented places and other worlds. The result is the same every time.
 * `node tools/run.mjs tools/worldmaking/draw.ts` draws all of them, or only the named maps.
 */
import { mkdir } from "node:fs/promises";
import { join } from "node:path";
import { mapDirectory } from "../../src/protocol/maps";
import { InputError, runProgram } from "../commandLine";
import { sourceFolder } from "../maps/buildMaps";
import { findMap } from "../maps/findMap";
import { writeMapJson } from "../maps/mapJson";
import { writeTerrainPicture } from "../maps/terrainPicture";
import { atlas } from "./atlas";

await runProgram(async () => {
  const wanted = process.argv.slice(2).map(findMap);
  const unknown = wanted.find((map) => !atlas.has(map));
  if (unknown !== undefined) throw new InputError(`${unknown} is drawn by tools/cartography`);

  for (const [map, draw] of atlas) {
    if (wanted.length > 0 && !wanted.includes(map)) continue;
    const { world, ...rest } = draw();
    const folder = join(sourceFolder, mapDirectory(map));
    await mkdir(folder, { recursive: true });
    await writeTerrainPicture(join(folder, "terrain.png"), world);
    await writeMapJson(folder, { name: map, ...rest });
    console.log(`${map}: ${world.width} x ${world.height}, ${world.landTiles} land tiles`);
  }
});
