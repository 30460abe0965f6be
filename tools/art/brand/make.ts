/*
 * Draws the logo, the loading mark and the app icons from SVG texts, and saves them under `public`
 * with the web app manifest. `make` runs the whole job, one file after another.
 */
import sharp from "sharp";
import { save } from "../kit/files";
import { surface } from "../style";
import { appIcon, loadingMark, wordmark } from "./mark";

/**
 * The drawings are small, 24 units wide for the icon. At a density of 1200 instead of the usual
 * 72, that is about 400 pixels.
 */
const drawSvg = (svg: string, width: number) =>
  sharp(Buffer.from(svg), { density: 1200 }).resize({ width });

/**
 * The files and the manifest both use this list, so a new size appears in both.
 */
const appIconSizes = [192, 512];

async function makeAppIcons(): Promise<void> {
  const square = appIcon();
  for (const size of appIconSizes) {
    await save(`public/images/app-icon-${size}.png`, await drawSvg(square, size).png().toBuffer());
  }
  // Only this version has rounded corners.
  await save("public/images/app-icon.svg", `${appIcon(5)}\n`);
  const manifest = {
    name: "Quellmark",
    short_name: "Quellmark",
    description: "Real-time strategy: claim land, make alliances, hold the map.",
    start_url: "./",
    display: "standalone",
    background_color: surface.page,
    theme_color: surface.page,
    icons: appIconSizes.flatMap((size) =>
      ["any", "maskable"].map((purpose) => ({
        src: `images/app-icon-${size}.png`,
        sizes: `${size}x${size}`,
        type: "image/png",
        purpose,
      })),
    ),
  };
  await save("public/manifest.json", `${JSON.stringify(manifest, null, 2)}\n`);
}

export async function make(): Promise<void> {
  const logo = await drawSvg(wordmark("#ffffff").svg, 1120).webp({ lossless: true }).toBuffer();
  await save("public/images/QuellmarkLogoWhite.webp", logo);
  const loading = await drawSvg(loadingMark(), 256).webp({ lossless: true }).toBuffer();
  await save("public/images/QuellmarkLoadingMark.webp", loading);
  await makeAppIcons();
}
