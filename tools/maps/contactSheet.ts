/*
 * Places the built thumbnails, each under its caption, in a grid eight cells wide and writes the
 * grid as one PNG picture.
 */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import sharp from "sharp";
import { servedFolder } from "./buildMaps";

const columns = 8;
const cell = { width: 320, height: 230 };
const picture = { width: 304, height: 196 };

/** Draws all thumbnails with their directories into one picture, to compare the maps. */
export async function drawContactSheet(
  directories: readonly string[],
  file: string,
): Promise<void> {
  // Promise.all keeps the order of the directories, whichever finishes first. One unreadable
  // thumbnail rejects the whole call before anything is written.
  const parts = await Promise.all(
    directories.map(async (directory, index) => {
      const left = (index % columns) * cell.width;
      // Index 9 falls in column 1 of row 1, so its cell starts at 320, 230.
      const top = Math.floor(index / columns) * cell.height;
      const caption = `<svg width="${cell.width}" height="26"><text x="50%" y="19" text-anchor="middle"
        font-family="sans-serif" font-size="17" fill="white">${directory}</text></svg>`;
      const thumbnail = await sharp(join(servedFolder, directory, "thumbnail.webp"))
        .resize({ ...picture, fit: "contain", background: "#202830" })
        .png()
        .toBuffer();
      // The caption takes the top 26 pixels, and margins of 8 centre the 304 pixels of picture in
      // 320.
      return [
        { input: thumbnail, left: left + 8, top: top + 26 },
        { input: Buffer.from(caption), left, top },
      ];
    }),
  );
  const sheet = await sharp({
    create: {
      width: columns * cell.width,
      height: Math.ceil(directories.length / columns) * cell.height,
      channels: 3,
      background: "#202830",
    },
  })
    .composite(parts.flat())
    .png()
    .toBuffer();
  await writeFile(file, sheet);
}
