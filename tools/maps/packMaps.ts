import { readdir, readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { type AsyncZippable, zip } from "fflate";
import { servedFolder } from "./buildMaps";

/** Packs the built maps into one archive, which the phone app keeps for playing offline. */
export async function packMaps(directories: readonly string[]): Promise<void> {
  const entries: AsyncZippable = {};
  for (const directory of directories) {
    for (const file of await readdir(join(servedFolder, directory))) {
      const bytes = await readFile(join(servedFolder, directory, file));
      entries[`${directory}/${file}`] = [bytes, { level: file.endsWith(".webp") ? 0 : 9 }];
    }
  }
  const archive = await new Promise<Uint8Array>((resolve, reject) => {
    zip(entries, (error, data) => (error ? reject(error) : resolve(data)));
  });
  await writeFile(join(servedFolder, "maps.zip"), archive);
}
