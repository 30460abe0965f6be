/*
 * Builds flags as SVG text when the module is loaded, so that each entry of the exported record is
 * a finished string. A flag is a sum of shapes on a grid of 640 by 480 units, and later shapes
 * cover earlier ones, which is why backgrounds come first and emblems last. Entries with `within`,
 * or with a `shield` that has content, take an id from a counter shared by all flags, so adding
 * one shifts the ids of flags built later.
 */
import {
  around,
  circleOutline,
  columns,
  disc,
  field,
  line,
  polygon,
  rect,
  ring,
  rows,
  shield,
  star,
  stars,
  within,
} from "../drawing";
import { emblem } from "../emblems";
import { word } from "../lettering";

/**
 * Must stand above the record, which reads it while the module loads. The flags in `antiquity.ts`
 * have a gold of their own, so a change here doesn't reach them.
 */
const gold = "#f6c521";
const white = "#fff";

/** The "Sun of May", a national symbol in South America. */
const maySun = (x: number, y: number, r: number) =>
  star(x, y, r, gold, { points: 16, inner: 0.55 }) +
  disc(x, y, r * 0.5, gold) +
  ring(x, y, r * 0.46, r * 0.05, "#a8640a");

/**
 * Several corner fields are sized to end on a stripe edge, so change them together with the
 * stripes. In `amazonas` the weights 2, 1 and 2 make the first stripe 480 * 2 / 5 = 192 high,
 * which is the height of the blue field. With 13 stripes of about 36.9, "Sao Paulo" needs 184.6
 * for five stripes and "USA 1776" needs 258.5 for seven. In `bahia` two of four stripes give 240.
 * The striped flags with 13 rows start and end with the dark or red colour, because even indexes
 * get it.
 */
export const americas: Record<string, string> = {
  amazonas:
    rows([white, 2], ["#c8102e", 1], [white, 2]) +
    rect(0, 0, 280, 192, "#0a3f91") +
    stars(around(140, 96, 66, 12), 13, white) +
    star(140, 96, 26, white),
  "Aztec Empire":
    rows(["#1f7a5a", 1], ["#b3202c", 6], ["#1f7a5a", 1]) +
    disc(320, 240, 176, gold) +
    emblem("aztec-calendar-sun", 320, 240, 300, "#7a2e12"),
  bahia:
    rows(white, "#d52b1e", white, "#d52b1e") +
    rect(0, 0, 240, 240, "#0a3f91") +
    polygon(
      [
        [120, 34],
        [210, 200],
        [30, 200],
      ],
      white,
    ),
  buenos_aires:
    polygon(
      [
        [0, 0],
        [640, 0],
        [640, 480],
      ],
      "#6cb4e6",
    ) +
    polygon(
      [
        [0, 0],
        [0, 480],
        [640, 480],
      ],
      "#2f8a45",
    ) +
    line("M0 0l640 480", gold, 26) +
    emblem("laurels", 320, 240, 330, "#1d5b2e") +
    maySun(320, 240, 118),
  catamarca:
    columns(["#8b1a2b", 1], ["#74acdf", 1], [white, 1], ["#74acdf", 1], ["#8b1a2b", 1]) +
    maySun(320, 240, 120) +
    stars(around(320, 240, 165, 16), 9, gold),
  Ceara:
    field("#00923f") +
    polygon(
      [
        [320, 36],
        [598, 240],
        [320, 444],
        [42, 240],
      ],
      "#f8c300",
    ) +
    disc(320, 240, 120, white) +
    shield(
      [320, 245],
      [130, 156],
      "#58b5e5",
      rect(240, 250, 160, 80, "#e2c27a") +
        emblem("lighthouse", 345, 225, 80, "#3b2a1f") +
        emblem("sailboat", 285, 262, 56, "#3b2a1f"),
      { stroke: "#00923f", width: 7 },
    ),
  galapagos: rows("#1b9e4b", white, "#1a5fb4") + emblem("tortoise", 320, 240, 170, "#4a5b2a"),
  minas_gerais:
    field(white) +
    polygon(
      [
        [320, 92],
        [452, 322],
        [188, 322],
      ],
      "#d5131d",
    ) +
    word("LIBERTAS QUÆ SERA TAMEN".replace("Æ", "AE"), 320, 385, 26, "#111", {
      weight: 1.1,
      spacing: 1.7,
    }),
  Para:
    field("#d5131d") +
    polygon(
      [
        [0, 0],
        [0, 150],
        [440, 480],
        [640, 480],
        [640, 330],
        [200, 0],
      ],
      white,
    ) +
    star(320, 240, 74, "#0a3f91"),
  Quebec:
    field("#003da5") +
    rect(270, 0, 100, 480, white) +
    rect(0, 190, 640, 100, white) +
    [
      [135, 95],
      [505, 95],
      [135, 385],
      [505, 385],
    ]
      .map(([x, y]) => emblem("fleur-de-lys", x, y, 165, white))
      .join(""),
  rio_de_janeiro:
    rect(0, 0, 320, 240, white) +
    rect(320, 0, 320, 240, "#1b75bb") +
    rect(0, 240, 320, 240, "#1b75bb") +
    rect(320, 240, 320, 240, white) +
    disc(320, 240, 116, gold) +
    disc(320, 240, 102, "#58b5e5") +
    within(
      circleOutline(320, 240, 102),
      rect(210, 270, 220, 90, "#2f8a45") + emblem("mountains", 320, 250, 150, "#1d5b33"),
    ) +
    emblem("eagle-emblem", 320, 205, 96, white),
  "Santa Cruz":
    rows("#009639", white, "#009639") +
    emblem("crown", 320, 172, 50, gold) +
    shield(
      [320, 248],
      [96, 110],
      gold,
      rect(260, 248, 120, 70, "#009639") + emblem("palm-tree", 320, 240, 80, "#1d5b33"),
      { stroke: "#009639", width: 6 },
    ),
  "Sao Paulo":
    rows(...Array.from({ length: 13 }, (_, i) => (i % 2 ? white : "#111"))) +
    rect(0, 0, 280, 184.6, "#d5131d") +
    disc(140, 92, 68, white) +
    emblem("brazil", 140, 92, 108, "#0a3f91") +
    stars(
      [
        [30, 28],
        [250, 28],
        [30, 158],
        [250, 158],
      ],
      18,
      gold,
    ),
  "USA 1776":
    rows(...Array.from({ length: 13 }, (_, i) => (i % 2 ? white : "#b22234"))) +
    rect(0, 0, 290, 258.5, "#2f2d62") +
    stars(around(145, 129, 94, 13), 20, white),
};
