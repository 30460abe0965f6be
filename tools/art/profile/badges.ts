/*
 * Builds the icons of player profiles as SVG strings. Most are an octagonal badge in one tone,
 * with either an icon or a number placed on it; the coin and the check mark have shapes of their
 * own. The finished strings are collected by name in one record, ready to be saved.
 */
import { lineHeight, weight, writeWord } from "../brand/lettering";
import { draw, type Glyph } from "../icons/Glyph";
import { glyphs } from "../icons/glyphs";
import { signal } from "../style";

/** The colours of a badge. `ink` is for the icon on it. */
interface Tone {
  light: string;
  body: string;
  shade: string;
  ink: string;
}

const gold: Tone = { light: "#ffe08a", body: signal.gold, shade: "#b87a12", ink: "#6b4205" };
const silver: Tone = { light: "#f3f6f9", body: "#c2ccd6", shade: "#7c8a98", ink: "#3a4652" };
const bronze: Tone = { light: "#f0b184", body: "#cd7f45", shade: "#874a1f", ink: "#4d260c" };
const diamond: Tone = { light: "#c4ecff", body: "#58b9f2", shade: "#1d6fae", ink: "#08365c" };
const emerald: Tone = { light: "#a5f0c8", body: "#34b87a", shade: "#157347", ink: "#053d23" };
const violet: Tone = { light: "#d6c5ff", body: "#8d67ee", shade: "#5431ad", ink: "#2a1268" };
const amber: Tone = { light: "#ffe2a3", body: "#f5a524", shade: "#a9640a", ink: "#5c3403" };

const svg = (size: number, unit: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 ${unit} ${unit}" fill="none" stroke-linecap="round" stroke-linejoin="round">${content}</svg>\n`;

/** An icon on a badge. Gaps in the icon show the badge's colour, `ground`. */
function stamp(
  glyph: Glyph,
  colour: string,
  ground: string,
  x: number,
  y: number,
  size: number,
): string {
  // Gaps are painted over and not cut out, so `ground` must match the colour that lies under the
  // icon.
  const strokes = glyph.map((stroke) => draw(stroke, stroke.cuts ? ground : colour)).join("");
  return `<g transform="translate(${x} ${y}) scale(${(size / 24).toFixed(3)})">${strokes}</g>`;
}

const octagon = (reach: number, centre: number) => {
  // 0.414 is the tangent of 22.5 degrees, which makes all eight sides equally long. A reach of 17
  // around 20 spans 3 to 37, and its top side runs from about 13 to 27.
  const cut = reach * 0.414;
  const [low, high] = [centre - reach, centre + reach];
  return `M${centre - cut} ${low}H${centre + cut}L${high} ${centre - cut}V${centre + cut}L${centre + cut} ${high}H${centre - cut}L${low} ${centre + cut}V${centre - cut}z`;
};

/** An empty badge: three octagons inside of each other, as the logo has cut corners, too. */
function badge({ light, body, shade }: Tone): string {
  // The stroke adds 1 to the reach of 17, so 2 of the 40 units stay free on all sides.
  return `<path fill="${shade}" stroke="${shade}" stroke-width="2" d="${octagon(17, 20)}"/><path fill="${light}" d="${octagon(15.6, 20)}"/><path fill="${body}" d="${octagon(13.4, 20)}"/>`;
}

const emblem = (tone: Tone, glyph: Glyph) =>
  svg(40, 40, badge(tone) + stamp(glyph, tone.ink, tone.body, 9.5, 9.5, 21));

function milestone(count: number, tone: Tone): string {
  const word = writeWord(String(count), 3.4);
  // Long numbers shrink to 22 units, and short ones grow by 1.05 at most. A word 44 wide gets 0.5
  // and starts at 9.
  const size = Math.min(1.05, 22 / word.width);
  const left = 20 - (word.width * size) / 2;
  const top = 20 - (lineHeight * size) / 2;
  const number = `<g transform="translate(${left.toFixed(2)} ${top.toFixed(2)}) scale(${size.toFixed(3)})" stroke="${tone.ink}" stroke-width="${weight}" stroke-linecap="butt" stroke-linejoin="miter">${word.paths}</g>`;
  return svg(40, 40, badge(tone) + number);
}

/**
 * The circles go from back to front; the darkest one sits lowest and shows as the thickness of the
 * coin at the bottom. The sign is 8.6 units wide, times 2.1, so a start at 15 centres it on 24.
 */
function coin({ light, body, shade, ink }: Tone): string {
  return svg(
    48,
    48,
    `<circle cx="24" cy="25.5" r="21.5" fill="${ink}"/><circle cx="24" cy="23" r="21.5" fill="${shade}"/><circle cx="24" cy="22.6" r="20" fill="${light}"/><circle cx="24" cy="23.2" r="16.6" fill="${body}"/><g transform="translate(15 12.6) scale(2.1)" stroke-linecap="butt" stroke-linejoin="miter"><path stroke="${ink}" stroke-width="2.2" d="M2.4 0H6.2L8.6 2.4V7.6L6.2 10H2.4L0 7.6V2.4zM6 7.2L9.2 10.8"/><path fill="${ink}" d="M4.3 3.1L6.2 5L4.3 6.9L2.4 5z"/></g>`,
  );
}

const chevrons: Glyph = [
  { path: "M5 12.4l7-6.4 7 6.4", filled: false, width: 3.4, cuts: false },
  { path: "M5 19.4l7-6.4 7 6.4", filled: false, width: 3.4, cuts: false },
];

/**
 * The keys become file names. These calls run while the module loads, so the constants they use,
 * such as `emblem` and `chevrons`, must be declared above.
 */
export const profileIcons: Record<string, string> = {
  "tier-coin": coin(gold),
  "icon-level": emblem(violet, chevrons),
  "icon-public-tier": emblem(amber, glyphs.crossedSwords),
  "icon-solo-medal": emblem(emerald, glyphs.medal),
  "icon-trophy": emblem(gold, glyphs.trophy),
  "icon-check": svg(
    24,
    24,
    `<circle cx="12" cy="12" r="10" fill="${signal.safe}"/><path stroke="#fff" stroke-width="2.8" d="M7.4 12.4l3.2 3.2 6-6.8"/>`,
  ),
  "milestone-10": milestone(10, bronze),
  "milestone-50": milestone(50, silver),
  "milestone-100": milestone(100, gold),
  "milestone-500": milestone(500, diamond),
};
