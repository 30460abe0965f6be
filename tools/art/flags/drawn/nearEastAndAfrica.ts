/*
 * Builds SVG markup for flags looked up by name, on a 640 by 480 canvas where later strings cover
 * earlier ones. Several entries start from the shared stripes in `arabRepublic` and add stars or
 * an emblem. `creed` is cut out of a packaged flag by a pattern that removes the path over the
 * full canvas. If the pattern found nothing, the string would keep its background and hide part of
 * the white band of Nejd.
 */
import {
  around,
  crescent,
  disc,
  field,
  line,
  path,
  placed,
  polygon,
  rect,
  rows,
  star,
  stars,
} from "../drawing";
import { emblem, packagedDrawing } from "../emblems";

const gold = "#f6c521";
const white = "#fff";
const red = "#ce1126";
/**
 * Shared by stripes, stars and the disc behind Egypt's crescent. Flags with a green of their own
 * write it out, so they do not follow a change here.
 */
const green = "#007a3d";

/** A star with eight points, made of two squares. It is common in Islamic art. */
const khatim = (x: number, y: number, r: number, fill: string, ground: string) =>
  star(x, y, r, fill, { points: 8, inner: 0.765 }) +
  star(x, y, r * 0.84, ground, { points: 8, inner: 0.765 }) +
  star(x, y, r * 0.5, fill, { points: 8, inner: 0.765 });

/** The text and the sword of the Saudi flag without the green background. */
const creed = packagedDrawing("sa").replace(/<path[^>]*d="M0 0h640v480H0z"\/>/, "");

/**
 * Three flags put their own figures on these stripes. It fills the canvas, so it has to be the
 * first part of each of them.
 */
const arabRepublic = rows(red, white, "#000");

/**
 * `khatim` needs the colour of the field as its `ground`, because its middle star only looks like
 * a gap when the two match. For Abbasid, radius 150 gives stars of 150, 126 and 75. Umayyad's
 * border is a stroke 32 wide on a path 16 from the edge; a stroke lies half on each side of its
 * path, so it reaches exactly from the edge to 32.
 */
export const nearEastAndAfrica: Record<string, string> = {
  "Abbasid Caliphate": field("#000") + khatim(320, 240, 150, gold, "#000"),
  "African union":
    field("#00674b") +
    star(320, 240, 205, "#fff", { points: 36, inner: 0.7 }) +
    disc(320, 240, 150, "#fff") +
    emblem("africa", 320, 240, 215, "#00674b") +
    stars(around(320, 240, 222, 27), 9, "#f9c642"),
  "Amazigh flag":
    rows("#0a85c7", "#4db748", "#ffd400") +
    line(
      "M320 90v300M200 92v44q0 84 120 84t120-84V92M200 388v-44q0-84 120-84t120 84v44",
      "#d5131d",
      30,
    ),
  Arabia:
    rows("#000", green, white) +
    polygon(
      [
        [0, 0],
        [250, 240],
        [0, 480],
      ],
      red,
    ),
  "Kingdom of Egypt":
    field("#00732f") +
    crescent(270, 240, 150, white, 90, 0.86, 0.3) +
    stars(
      [
        [330, 178],
        [330, 302],
        [405, 240],
      ],
      32,
      white,
    ),
  "Kingdom of Iraq":
    rows("#000", white, green) +
    polygon(
      [
        [0, 0],
        [230, 110],
        [230, 370],
        [0, 480],
      ],
      red,
    ) +
    stars(
      [
        [95, 170],
        [95, 310],
      ],
      42,
      white,
      { points: 7, inner: 0.5 },
    ),
  kurdistan:
    rows("#ed2024", white, "#278e43") + star(320, 240, 118, "#febd11", { points: 21, inner: 0.62 }),
  "Libyan Jamahiriya": field("#239e46"),
  "Ottoman Empire":
    field("#c8102e") +
    crescent(240, 240, 150, white, 90, 0.82, 0.24) +
    star(440, 240, 78, white, { turn: -90 }),
  "Republic of Egypt":
    arabRepublic +
    emblem("hawk-emblem", 320, 240, 190, "#c09300") +
    disc(320, 236, 26, green) +
    crescent(320, 236, 16, white, 0),
  "Second Republic of Iraq":
    arabRepublic +
    stars(
      [
        [180, 240],
        [320, 240],
        [460, 240],
      ],
      58,
      green,
    ),
  "Sultanate of Nejd":
    field("#006c35") + rect(0, 0, 130, 480, white) + placed(creed, "translate(72 0)"),
  "Trucial States": rows(red, white, red) + star(320, 240, 72, green, { points: 7, inner: 0.5 }),
  "Umayyad Caliphate":
    field(white) +
    line("M16 16h608v448H16z", "#0b6b3a", 32) +
    khatim(320, 240, 140, "#0b6b3a", white),
  "United Arab Republic":
    arabRepublic +
    stars(
      [
        [230, 240],
        [410, 240],
      ],
      62,
      green,
    ),
  Zaire:
    field("#009a44") +
    disc(320, 240, 165, "#fce100") +
    path("M205 300q70-50 130-44l12 40q-60 6-118 52z", "#7a4a26") +
    emblem("fist", 345, 262, 80, "#7a4a26") +
    rect(338, 160, 16, 150, "#7a4a26") +
    emblem("flame", 346, 140, 100, "#d5131d"),
};
