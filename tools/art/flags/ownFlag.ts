/*
 * Supplies the shapes and colours from which a player's own flag is put together. The first table
 * maps a layer name to SVG markup in black, made by the helpers of ./drawing, by emblem for the
 * pictorial ones, or by tiles for the regular ones. The second table maps a colour key to a colour
 * value and a label. Both tables are built once, when the module loads, and a mask carries no
 * colour of its own choice, so shape and colour stay independent.
 */
import { crescent, disc, line, path, polygon, rect, ring, star } from "./drawing";
import { emblem } from "./emblems";

// A player's own flag consists of layers, each a mask in one colour. It is 300 units wide and 400
// high. Only the opaque parts of a mask count, so everything is black here.

const ink = "#000";

/**
 * Splits the flag into a grid and draws a rectangle for each cell that the callback accepts. The
 * checks use 6 by 8 cells, which are 50 by 50 units, and fill 24 of the 48. The result may be an
 * empty string if the callback accepts none.
 */
const tiles = (columns: number, rows: number, filled: (column: number, row: number) => boolean) => {
  // The sizes are not rounded: nine bars are 400 / 9, about 44.4 units high, so the last one still
  // ends at the edge of the flag.
  const [w, h] = [300 / columns, 400 / rows];
  // The index counts along each row, so with 6 columns index 8 is column 2 of row 1.
  return Array.from({ length: columns * rows }, (_, i) => [i % columns, Math.floor(i / columns)])
    .filter(([column, row]) => filled(column, row))
    .map(([column, row]) => rect(column * w, row * h, w, h, ink))
    .join("");
};

/** The masks by name. Flag codes contain these names, so they must not contain "-" or "_". */
export const flagLayers: Record<string, string> = {
  field: rect(0, 0, 300, 400, ink),
  upper: rect(0, 0, 300, 200, ink),
  left: rect(0, 0, 150, 400, ink),
  fess: rect(0, 133, 300, 134, ink),
  pale: rect(100, 0, 100, 400, ink),
  slant: polygon(
    [
      [0, 0],
      [300, 400],
      [0, 400],
    ],
    ink,
  ),
  bend: polygon(
    [
      [0, 0],
      [62, 0],
      [300, 318],
      [300, 400],
      [238, 400],
      [0, 82],
    ],
    ink,
  ),
  saltire: line("M0 0l300 400M300 0 0 400", ink, 54),
  cross: rect(122, 0, 56, 400, ink) + rect(0, 142, 300, 56, ink),
  chevron: polygon(
    [
      [150, 150],
      [300, 300],
      [300, 380],
      [150, 230],
      [0, 380],
      [0, 300],
    ],
    ink,
  ),
  pile: polygon(
    [
      [0, 0],
      [300, 0],
      [150, 300],
    ],
    ink,
  ),
  border: path("M0 0h300v400H0zM28 28v344h244V28z", ink),
  quarters: rect(0, 0, 150, 200, ink) + rect(150, 200, 150, 200, ink),
  checks: tiles(6, 8, (column, row) => (column + row) % 2 === 0),
  bars: tiles(1, 9, (_, row) => row % 2 === 1),
  pallets: tiles(7, 1, (column) => column % 2 === 1),
  lozenge: polygon(
    [
      [150, 40],
      [270, 200],
      [150, 360],
      [30, 200],
    ],
    ink,
  ),
  disc: disc(150, 200, 96, ink),
  ring: ring(150, 200, 104, 26, ink),
  star: star(150, 210, 112, ink),
  sun: star(150, 200, 118, ink, { points: 16, inner: 0.66 }),
  crescent: crescent(150, 210, 104, ink, 0, 0.82, 0.3),
  crown: emblem("queen-crown", 150, 200, 200, ink),
  lion: emblem("lion-rampant", 150, 200, 250, ink),
  eagle: emblem("hawk-emblem", 150, 200, 240, ink),
  lily: emblem("fleur-de-lys", 150, 200, 230, ink),
  swords: emblem("crossed-swords", 150, 200, 220, ink),
  skull: emblem("skull-crossed-bones", 150, 200, 220, ink),
  ship: emblem("drakkar", 150, 200, 230, ink),
  anchor: emblem("anchor", 150, 200, 220, ink, { turn: 45 }),
};

/**
 * The keys of the table below are separate from both fields: the key brightrainbow has the value
 * bright-rainbow, which contains a hyphen, while no key does.
 */
interface FlagColor {
  /** A fixed colour, or the name of an animated colour in the page's styles. */
  color: string;
  /**
   * A label with spaces and capitals, not usable as a key.
   */
  name: string;
}

export const flagColors: Record<string, FlagColor> = {
  white: { color: "#ffffff", name: "White" },
  silver: { color: "#b8c0cc", name: "Silver" },
  slate: { color: "#475569", name: "Slate" },
  black: { color: "#14171c", name: "Black" },
  maroon: { color: "#7a1226", name: "Maroon" },
  red: { color: "#d0202e", name: "Red" },
  orange: { color: "#f0801a", name: "Orange" },
  gold: { color: "#f2c230", name: "Gold" },
  cream: { color: "#f6e7c1", name: "Cream" },
  brown: { color: "#7a4a26", name: "Brown" },
  lime: { color: "#8cc63f", name: "Lime" },
  green: { color: "#14803c", name: "Green" },
  teal: { color: "#0f8b8d", name: "Teal" },
  sky: { color: "#5ab4ea", name: "Sky" },
  blue: { color: "#1d4fb8", name: "Blue" },
  navy: { color: "#12254f", name: "Navy" },
  purple: { color: "#6b2fa0", name: "Purple" },
  pink: { color: "#ec6fa8", name: "Pink" },
  rainbow: { color: "rainbow", name: "Rainbow" },
  brightrainbow: { color: "bright-rainbow", name: "Bright rainbow" },
  copperglow: { color: "copper-glow", name: "Copper glow" },
  silverglow: { color: "silver-glow", name: "Silver glow" },
  goldglow: { color: "gold-glow", name: "Gold glow" },
  neon: { color: "neon", name: "Neon" },
  lava: { color: "lava", name: "Lava" },
  water: { color: "water", name: "Water" },
};
