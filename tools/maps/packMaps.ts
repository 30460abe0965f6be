import { readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { type Zippable, zipSync } from "fflate";
import { servedFolder } from "./buildMaps";

/** Packs the built maps into one archive, which the phone app keeps for playing offline. */
export function packMaps(directories: readonly string[]): void {
  const entries: Zippable = {};
  for (const directory of directories) {
    for (const file of readdirSync(join(servedFolder, directory))) {
      const bytes = readFileSync(join(servedFolder, directory, file));
      entries[`${directory}/${file}`] = [bytes, { level: file.endsWith(".webp") ? 0 : 6 }];
    }
  }
  writeFileSync(join(servedFolder, "maps.zip"), zipSync(entries));
}
