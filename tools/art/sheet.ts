/*
 * Puts the pictures of a group together on one large sheet for inspection. For each background and
 * each scale, the files are laid out in rows on a strip, and the strips are then stacked and
 * written to the cache folder. Names from the command line are checked before anything is drawn.
 */
import { mkdir, readdir } from "node:fs/promises";
import { join } from "node:path";
import sharp, { type OverlayOptions } from "sharp";
import { InputError, runProgram } from "../commandLine";
import { projectRoot } from "./kit/files";

/**
 * Shows all pictures of a group on one sheet, on dark and light backgrounds and in three sizes.
 * It draws the sheets of all groups, or of those named as arguments.
 */
const groups: Record<string, { folder: string; files: RegExp; size?: number }> = {
  sprites: { folder: "public/sprites", files: /\.png$/ },
  effects: { folder: "src/client/render/effectSheets", files: /\.png$/ },
  structures: {
    folder: "public/images",
    files: /^(CityIcon|FactoryUnit|AnchorIcon|ShieldIcon|SamLauncherUnit|MissileSiloUnit)\.png$/,
  },
  buildings: { folder: "public/images/buildings", files: /\.png$/ },
  icons: { folder: "public/images", files: /\.svg$/, size: 16 },
  profile: { folder: "public/images/profile", files: /\.svg$/, size: 24 },
};

const grounds = ["#14202e", "#4684b4", "#cccb9e"];
const scales = [1, 2, 4];
const gap = 6;
const sheetFolder = join(projectRoot, ".cache/art");

async function strip(
  files: string[],
  size: number | undefined,
  scale: number,
  ground: string,
  sheetWidth: number,
) {
  const parts: OverlayOptions[] = [];
  let x = gap;
  let y = gap;
  let rowHeight = 0;
  for (const file of files) {
    const svg = file.endsWith(".svg");
    const { width = 0, height = 0 } = await sharp(file).metadata();
    // `size` replaces the natural width of an SVG, and the height follows: 24 by 12 at size 16
    // becomes 16 by 8, or 64 by 32 at scale 4.
    const w = (svg && size ? size : width) * scale;
    const h = (svg && size ? Math.round((size * height) / width) : height) * scale;
    // SVGs are drawn at eight times their natural size and then resized, for smooth edges, while
    // the nearest kernel keeps the pixels of PNGs hard.
    const input = await sharp(file, svg ? { density: 72 * 8 } : {})
      .resize(w, h, { kernel: svg ? "lanczos3" : "nearest", fit: "fill" })
      .png()
      .toBuffer();
    // Starts a new row when the picture and its gap do not fit. `rowHeight` is the tallest picture
    // of the row so far, so the next row clears it.
    if (x + w + gap > sheetWidth) {
      x = gap;
      y += rowHeight + gap;
      rowHeight = 0;
    }
    parts.push({ input, left: x, top: y });
    x += w + gap;
    rowHeight = Math.max(rowHeight, h);
  }
  const height = y + rowHeight + gap;
  const image = await sharp({
    create: { width: sheetWidth, height, channels: 4, background: ground },
  })
    .composite(parts)
    .png()
    .toBuffer();
  return { image, height };
}

async function drawSheet(name: string): Promise<void> {
  const { folder, files, size } = groups[name];
  const source = join(projectRoot, folder);
  // The order of a folder listing is not guaranteed, so sorting keeps the sheet and the printed
  // names in step between runs.
  const names = (await readdir(source)).filter((file) => files.test(file)).sort();
  const paths = names.map((file) => join(source, file));
  const widths = await Promise.all(paths.map(async (path) => (await sharp(path).metadata()).width));
  // Leaves room for the widest file at scale 4 with a gap on both sides, because a row cannot
  // split a picture.
  const sheetWidth = Math.max(1500, ...widths.map((width) => width * 4 + gap * 2));
  const strips = [];
  for (const ground of grounds) {
    for (const scale of scales) strips.push(await strip(paths, size, scale, ground, sheetWidth));
  }
  let top = 0;
  // Strips of 100 and 180 start at 0 and 100, and `top` ends at 280, the height of the whole
  // sheet.
  const parts = strips.map(({ image, height }) => {
    top += height;
    return { input: image, left: 0, top: top - height };
  });
  const target = join(sheetFolder, `${name}.png`);
  await sharp({ create: { width: sheetWidth, height: top, channels: 4, background: "#000" } })
    .composite(parts)
    .png()
    .toFile(target);
  console.log(`${target}: ${names.join(" ")}`);
}

await runProgram(async () => {
  const wanted = process.argv.slice(2);
  // `hasOwn` also rejects inherited names such as `toString`, which a plain lookup would find.
  const unknown = wanted.find((name) => !Object.hasOwn(groups, name));
  if (unknown !== undefined) {
    throw new InputError(
      `Unknown group "${unknown}". The groups are: ${Object.keys(groups).join(", ")}`,
    );
  }
  await mkdir(sheetFolder, { recursive: true });
  for (const name of wanted.length > 0 ? wanted : Object.keys(groups)) await drawSheet(name);
});
