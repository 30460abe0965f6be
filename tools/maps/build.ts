/*
 * Command line program that brings the served map files up to date, then optionally packs or draws
 * them. Building comes first, because the later steps use the same list of maps.
 */
import { mapDirectory } from "../../src/protocol/maps";
import { readArguments, runProgram } from "../commandLine";
import { buildMaps, mapSources } from "./buildMaps";
import { drawContactSheet } from "./contactSheet";
import { findMap } from "./findMap";
import { packMaps } from "./packMaps";

const usage = `npm run maps -- [MAP ...] [--zip] [--sheet FILE.png]

Builds the game's files of the maps whose sources have changed. Can also pack them for the
phone app, or draw all thumbnails into one picture.`;

await runProgram(async () => {
  const { values, positionals } = readArguments({
    allowPositionals: true,
    options: {
      zip: { type: "boolean" },
      sheet: { type: "string" },
      help: { type: "boolean" },
    },
  });
  if (values.help) {
    console.log(usage);
    return;
  }
  const named = positionals.map((name) => mapDirectory(findMap(name)));
  // Without names, all maps that have a source folder are meant.
  const wanted = named.length > 0 ? named : mapSources();
  const built = await buildMaps(wanted);
  console.log(`${built.length} of ${wanted.length} maps built`);
  // Takes all wanted maps, not just the rebuilt ones, so the package is complete even when nothing
  // had changed.
  if (values.zip) packMaps(wanted);
  if (values.sheet) await drawContactSheet(wanted, values.sheet);
});
