/*
 * Draws the cards for three ways to play: territories on an island, with a large icon over them.
 * Two cards are PNG pictures, with the icon composited over the enlarged map, and the third is one
 * SVG that contains the map as paths. All use the same island, colours and logical size, and
 * differ in territories, seed and icon.
 */
import sharp from "sharp";
import { draw, type Glyph } from "../icons/Glyph";
import { glyphs } from "../icons/glyphs";
import { paintWorld, type Territory, type WorldColours } from "./World";

/**
 * The positions below are in these cells. The PNG cards are `scale` times larger, which is 960 by
 * 600 pixels.
 */
const width = 240;
const height = 150;
const scale = 4;

const dusk: WorldColours = {
  sea: ["#1f4668", "#193a58", "#143049", "#10273c", "#0d2033"],
  shore: "#c9bd8c",
  ground: ["#6f9458", "#86a565", "#a3b173", "#bdb085", "#d8d2c2"],
  groundShare: 0.3,
};

/** An island that fills the card, except for its corners. */
const island = (x: number, y: number) =>
  0.62 - Math.hypot((x - width / 2) / (width * 0.56), (y - height * 0.46) / (height * 0.62)) * 0.72;

const tribes = ["#8f9a8c", "#a09a86", "#8c95a0", "#a08f98", "#9a9f8a", "#868f8c"];

const solo: Territory[] = [
  { x: 118, y: 66, colour: "#2f86ee", reach: 50 },
  ...tribes.map((colour, index) => {
    // Spreads the tribes evenly on an ellipse around the player; the first one is near (192, 88).
    const angle = (index / tribes.length) * Math.PI * 2 + 0.4;
    return { x: 118 + Math.cos(angle) * 80, y: 68 + Math.sin(angle) * 52, colour, reach: 21 };
  }),
];

/**
 * The reach of 110 goes far beyond the middle between the two points, 62 cells away, so the
 * territories meet there in one front.
 */
const duel: Territory[] = [
  { x: 58, y: 68, colour: "#2f86ee", reach: 110 },
  { x: 182, y: 68, colour: "#ea4b43", reach: 110 },
];

const friends = ["#2f86ee", "#ea4b43", "#f2b632", "#39b877", "#9a63e6", "#f07f2e"];

const circle: Territory[] = friends.map((colour, index) => {
  // Starts at the top, at (120, 28), and goes clockwise, as y grows downwards.
  const angle = (index / friends.length) * Math.PI * 2 - Math.PI / 2;
  return { x: 120 + Math.cos(angle) * 62, y: 68 + Math.sin(angle) * 40, colour, reach: 66 };
});

/** A large icon on a shadow, over the map. */
function emblem(glyph: Glyph, size: number): string {
  const place = `translate(${width / 2 - size / 2} ${height * 0.42 - size / 2}) scale(${size / 24})`;
  // Used for a mask: cuts are black among white strokes, so the map shows through the gaps of the
  // icon.
  const strokes = (colour: string, wider: number) =>
    glyph
      .map((stroke) => draw(stroke, stroke.cuts ? "#000" : colour, stroke.cuts ? 0 : wider))
      .join("");
  return `<defs><radialGradient id="shade"><stop offset=".35" stop-color="#08101a" stop-opacity=".5"/><stop offset="1" stop-color="#08101a" stop-opacity="0"/></radialGradient><radialGradient id="vignette" cy=".42" r=".75"><stop offset=".45" stop-color="#08101a" stop-opacity="0"/><stop offset="1" stop-color="#08101a" stop-opacity=".7"/></radialGradient><mask id="emblem" maskUnits="userSpaceOnUse" x="0" y="0" width="24" height="24">${strokes("#fff", 0)}</mask></defs>
<path fill="url(#vignette)" d="M0 0h${width}v${height}H0z"/><circle cx="${width / 2}" cy="${height * 0.42}" r="${size * 0.95}" fill="url(#shade)"/>
<g transform="${place}" fill="none"><path d="M0 0h24v24H0z" fill="#fff" mask="url(#emblem)"/></g>`;
}

/**
 * `pixels` enlarges the output but not the `viewBox`, so the content keeps its coordinates in
 * cells. With `scale`, the overlay is exactly as large as the enlarged map.
 */
function svg(content: string, pixels = 1): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width * pixels}" height="${height * pixels}" viewBox="0 0 ${width} ${height}" stroke-linecap="round" stroke-linejoin="round">${content}</svg>\n`;
}

async function raster(territories: Territory[], seed: number, glyph: Glyph): Promise<Buffer> {
  const map = await paintWorld({ width, height, seed, land: island, territories }, dusk).raster(
    scale,
  );
  return sharp(map)
    .composite([{ input: Buffer.from(svg(emblem(glyph, 62), scale)) }])
    .png({ palette: true, colours: 128, dither: 0.6, compressionLevel: 9, effort: 10 })
    .toBuffer();
}

export const soloCard = () => raster(solo, 11, glyphs.soldier);
export const duelCard = () => raster(duel, 23, glyphs.crossedSwords);

export function privateLobbyCard(): string {
  const map = paintWorld({ width, height, seed: 37, land: island, territories: circle }, dusk);
  return svg(`<g shape-rendering="crispEdges">${map.paths()}</g>${emblem(glyphs.lock, 62)}`);
}
