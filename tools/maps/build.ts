import { parseArgs } from "node:util";
import { type GameMapType, gameMaps, mapDirectory } from "../../src/protocol/maps";
import { buildMaps, mapSources } from "./buildMaps";
import { drawContactSheet } from "./contactSheet";
import { packMaps } from "./packMaps";

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { zip: { type: "boolean" }, sheet: { type: "string" } },
});

/** A map may be given by its name or by its directory. */
function directoryOf(name: string): string {
  const directory = gameMaps.includes(name as GameMapType)
    ? mapDirectory(name as GameMapType)
    : name;
  if (!mapSources().includes(directory)) {
    throw new Error(`There is no map "${name}"`);
  }
  return directory;
}

const wanted = positionals.length > 0 ? positionals.map(directoryOf) : mapSources();
const built = await buildMaps(wanted);
console.log(`${built.length} of ${wanted.length} maps built`);
if (values.zip) {
  packMaps(wanted);
}
if (values.sheet) {
  await drawContactSheet(wanted, values.sheet);
}
