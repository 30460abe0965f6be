import { mkdir, readdir } from "node:fs/promises";
import { basename, join } from "node:path";
import sharp, { type OverlayOptions } from "sharp";
import { projectRoot } from "./kit/files";

/**
 * Shows families of pictures together, on dark and on light ground, at one, two
 * and four times their size: `tsx tools/art/sheet.ts [family] [folder]`.
 */
const families: Record<string, { folder: string; files: RegExp; size?: number }> = {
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
    const w = (svg && size ? size : width) * scale;
    const h = (svg && size ? Math.round((size * height) / width) : height) * scale;
    const input = await sharp(file, svg ? { density: 72 * 8 } : {})
      .resize(w, h, { kernel: svg ? "lanczos3" : "nearest", fit: "fill" })
      .png()
      .toBuffer();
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

const [chosen, folder = join(projectRoot, ".cache/art")] = process.argv.slice(2);
await mkdir(folder, { recursive: true });
for (const [family, { folder: source, files, size }] of Object.entries(families)) {
  if (chosen && chosen !== "all" && chosen !== family) continue;
  const names = (await readdir(join(projectRoot, source)))
    .filter((name) => files.test(name))
    .sort();
  const paths = names.map((name) => join(projectRoot, source, name));
  const widths = await Promise.all(paths.map(async (path) => (await sharp(path).metadata()).width));
  const sheetWidth = Math.max(1500, ...widths.map((width) => width * 4 + gap * 2));
  const strips = [];
  for (const ground of grounds) {
    for (const scale of scales) strips.push(await strip(paths, size, scale, ground, sheetWidth));
  }
  let top = 0;
  const parts = strips.map(({ image, height }) => {
    top += height;
    return { input: image, left: 0, top: top - height };
  });
  const target = join(folder, `${family}.png`);
  await sharp({ create: { width: sheetWidth, height: top, channels: 4, background: "#000" } })
    .composite(parts)
    .png()
    .toFile(target);
  console.log(`${target}: ${names.map((name) => basename(name)).join(" ")}`);
}
