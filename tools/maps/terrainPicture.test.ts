/*
 * Writes terrain into a temporary folder and reads it back, once directly and once after sharp has
 * encoded it anew. A last case checks that a foreign colour is refused with its position.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import sharp from "sharp";
import { afterAll, beforeAll, expect, it } from "vitest";
import { terrainColors } from "./terrainColors";
import { readTerrainPicture, writeTerrainPicture } from "./terrainPicture";

let folder = "";
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), "terrain-"));
});
afterAll(() => rm(folder, { recursive: true }));

it("keeps every kind of terrain, also after a paint program saved it in true colours", async () => {
  const file = join(folder, "terrain.png");
  const repainted = join(folder, "repainted.png");
  // A colour's index is its tile number, so the 34 tiles from 0 to 33 each occur once.
  const tiles = Uint8Array.from(terrainColors, (_, tile) => tile);
  await writeTerrainPicture(file, { width: tiles.length / 2, height: 2, tiles });
  // This copy has no palette but an alpha channel, so the reader must recognise tiles by colour
  // alone.
  await sharp(file).ensureAlpha().png({ palette: false }).toFile(repainted);
  expect((await readTerrainPicture(file)).tiles).toEqual(tiles);
  expect((await readTerrainPicture(repainted)).tiles).toEqual(tiles);
});

it("reports the place of a colour that isn't terrain", async () => {
  const file = join(folder, "blot.png");
  // The first pixel is sea. The second is in no palette entry.
  const pixels = Uint8Array.from([70, 132, 180, 255, 0, 0]);
  await sharp(pixels, { raw: { width: 2, height: 1, channels: 3 } })
    .png()
    .toFile(file);
  await expect(readTerrainPicture(file)).rejects.toThrow("The colour (255, 0, 0) at 1, 0");
});
