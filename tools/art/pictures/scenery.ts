/*
 * Draws two wide pictures of a map full of territories: a dark background for pages and a bright
 * one for shared links. Both scatter territories over a loose grid, paint them on land made from
 * noise, and enlarge the result before it is compressed. The second one also gets a veil and the
 * wordmark on top.
 */
import sharp from "sharp";
import { hills } from "../../cartography/noise";
import { wordmark } from "../brand/mark";
import { accent, surface } from "../style";
import { paintWorld, type Territory, type WorldColours } from "./World";

/** Many territories with a few gaps between them. */
function scatter(
  width: number,
  height: number,
  colours: readonly string[],
  reach: number,
): Territory[] {
  const territories: Territory[] = [];
  // Both loops go past the picture by one `reach`, so that territories centred outside can still
  // cover its edges.
  for (let y = reach * 0.6; y < height + reach; y += reach * 1.35) {
    for (let x = reach * 0.4; x < width + reach; x += reach * 1.5) {
      const shift = hills(x / 13, y / 17, 2, 5) * reach;
      // Rows whose `y / reach` rounds to an odd number move by 0.7 of the reach, which hides the
      // grid: the first rows, at 0.6, 1.95 and 3.3, round to 1, 2 and 3.
      territories.push({
        x: x + shift + (Math.round(y / reach) % 2) * reach * 0.7,
        y: y - shift * 0.6,
        colour: colours[territories.length % colours.length],
        reach: reach * (0.85 + hills(y / 9, x / 11, 2, 8) * 0.5),
      });
    }
  }
  return territories;
}

const night: WorldColours = {
  sea: ["#0e1b2a", "#0d1826", "#0c1622", "#0b131e", "#0a111a"],
  shore: "#22364a",
  ground: ["#13202e", "#152433", "#182838", "#1b2d3e", "#1f3244"],
  groundShare: 0.35,
};

const nightColours = ["#15304c", "#1a2b42", "#12344a", "#1c3048", "#172a3c", "#143a5c", "#1d2d3f"];

/** The background of all pages: a dark map without much contrast. */
export async function background(): Promise<Buffer> {
  const [width, height] = [640, 360];
  const land = (x: number, y: number) => 0.1 + hills(x / 150, y / 150, 2, 61) * 0.8;
  const territories = scatter(width, height, nightColours, 46);
  const map = paintWorld({ width, height, seed: 7, land, territories }, night);
  return sharp(await map.raster(3))
    .webp({ quality: 60, effort: 6 })
    .toBuffer();
}

const day: WorldColours = {
  sea: ["#1d4668", "#183a58", "#133049", "#10273c", "#0d2033"],
  shore: "#c9bd8c",
  ground: ["#6f9458", "#86a565", "#a3b173", "#bdb085", "#d8d2c2"],
  groundShare: 0.28,
};

const dayColours = [
  "#2f86ee",
  "#ea4b43",
  "#f2b632",
  "#39b877",
  "#9a63e6",
  "#f07f2e",
  "#2fb8b0",
  "#e56aa8",
];

/** The preview picture for links to the game. */
export async function sharePicture(): Promise<Buffer> {
  // Four times this size is 1200 by 632, so the resize to 1200 by 630 crops two rows of pixels and
  // stretches nothing.
  const [width, height] = [300, 158];
  const land = (x: number, y: number) =>
    0.3 - Math.hypot((x - 150) / 190, (y - 79) / 110) * 0.35 + hills(x / 70, y / 70, 2, 21) * 0.5;
  const territories = scatter(width, height, dayColours, 32);
  const map = paintWorld({ width, height, seed: 19, land, territories }, day);
  const word = wordmark("#ffffff");
  // The density sets the size at which the SVG is drawn. Scaling it with the word draws the logo
  // at about 880 pixels directly, so that it stays sharp.
  const size = 880 / word.width;
  const logo = await sharp(Buffer.from(word.svg), { density: 72 * size })
    .resize({ width: 880 })
    .png()
    .toBuffer();
  const veil = `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="630"><defs><linearGradient id="v" x2="0" y2="1"><stop stop-color="${surface.page}" stop-opacity=".25"/><stop offset=".5" stop-color="${surface.page}" stop-opacity=".8"/><stop offset="1" stop-color="${surface.page}" stop-opacity=".25"/></linearGradient></defs><path fill="url(#v)" d="M0 0h1200v630H0z"/><path fill="${accent.bright}" d="M160 404h880v6H160z"/></svg>`;
  // Overlays are stacked in order, so the veil dims the map but not the logo, which has 160 pixels
  // free on both sides.
  return sharp(await map.raster(4))
    .resize(1200, 630, { fit: "cover" })
    .composite([{ input: Buffer.from(veil) }, { input: logo, left: 160, top: 250 }])
    .jpeg({ quality: 84, mozjpeg: true })
    .toBuffer();
}
