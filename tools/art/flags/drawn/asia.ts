/*
 * Builds SVG markup for a set of flags, drawn on a canvas 640 wide and 480 high and looked up by
 * name. An entry is a chain of strings joined with +, and SVG paints in that order, so the ground
 * comes first and later shapes cover earlier ones. `dragon` strips two paths by matching their
 * exact fill colours. A replace without a match changes nothing, so a changed colour in the
 * packaged drawing would leave that path in place.
 */
import {
  around,
  crescent,
  disc,
  field,
  path,
  polygon,
  rays,
  rect,
  rows,
  star,
  stars,
} from "../drawing";
import { emblem, packagedDrawing } from "../emblems";

const gold = "#f6c521";
const white = "#fff";

/** The dragon of Bhutan's flag without the background, in another colour. */
const dragon = (fill: string) =>
  packagedDrawing("bt")
    .replace(/<path fill="#ff4e12"[^>]*>/, "")
    .replace(/<path fill="#ffd520"[^>]*>/, "")
    .replaceAll("#fff", fill);

/**
 * Offsets and sizes are fractions of `size`, so the group keeps its proportions at any scale. The
 * Mongol flag passes (290, 290) and 300, which puts the flame at y 134 with size 150 and the disc
 * at y 266 with radius 57.
 */
const flameAndMoon = (x: number, y: number, size: number, fill: string) =>
  emblem("flame", x, y - size * 0.52, size * 0.5, fill) +
  disc(x, y - size * 0.08, size * 0.19, fill) +
  crescent(x, y, size * 0.36, fill, 0, 0.92, 0.4);

/**
 * Tibet's gold border comes last so that it lies over the rays and the white triangle. Its path
 * runs along the top, left and bottom edges, 22 wide (22 + 436 + 22 = 480), and leaves the right
 * edge open.
 */
export const asia: Record<string, string> = {
  Burma:
    field("#d5131d") +
    rect(0, 0, 290, 216, "#0a3f91") +
    star(145, 110, 62, white) +
    stars(around(145, 110, 82, 5, 36, 324), 21, white),
  "Empire of Japan":
    field(white) + rays(280, 240, 760, 16, "#c8102e") + disc(280, 240, 128, "#c8102e"),
  "Empire of Japan1": field(white) + disc(314, 240, 144, "#b0142b"),
  "Mongol Empire":
    field(white) +
    polygon(
      [
        [640, 0],
        [560, 40],
        [640, 80],
        [560, 120],
        [640, 160],
        [560, 200],
        [640, 240],
        [560, 280],
        [640, 320],
        [560, 360],
        [640, 400],
        [560, 440],
        [640, 480],
      ],
      "#1a5fb4",
    ) +
    flameAndMoon(290, 290, 300, "#1a5fb4"),
  "Qing Dynasty": field("#ffd200") + dragon("#1e5aa8") + disc(505, 92, 30, "#d5131d"),
  "Republic of China": rows("#df1b12", "#ffb600", "#01639d", white, "#000"),
  "Republic of Formosa": field("#1a6fb8") + emblem("tiger", 320, 250, 360, gold),
  "Republic of Korea": packagedDrawing("kr"),
  "Ror Empire":
    field("#f08a1d") +
    rows(["#8e1226", 1], ["#f08a1d", 8], ["#8e1226", 1]) +
    star(320, 240, 150, "#fff3cf", { points: 16, inner: 0.66 }) +
    disc(320, 240, 92, "#8e1226") +
    emblem("trident", 320, 240, 130, gold, { turn: -45 }),
  Siam: field("#c8102e") + emblem("elephant", 320, 245, 400, white),
  tibet:
    field("#0a3f91") +
    rays(320, 240, 640, 6, "#d5131d", 0) +
    polygon(
      [
        [320, 200],
        [560, 480],
        [80, 480],
      ],
      white,
    ) +
    disc(320, 165, 62, gold) +
    rays(320, 165, 84, 18, gold) +
    emblem("lion-rampant", 262, 370, 120, "#1b8a6b", { flip: true }) +
    emblem("lion-rampant", 378, 370, 120, "#1b8a6b") +
    disc(320, 330, 20, "#e8492a") +
    path("M0 0h640v22H22v436h618v22H0z", gold),
};
