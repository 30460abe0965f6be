/*
 * Builds SVG markup for flags looked up by name, on a 640 by 480 canvas. An entry starts with a
 * ground and adds emblems, ribbons and lettering, and the order of joining decides what covers
 * what. Seals and shields take their contents as ready markup in the coordinates of the flag, so
 * moving a seal means moving its contents too. Some pieces are drawn larger than needed and rely
 * on being cut to an outline. `calvert` and `crossland` are whole 640 by 480 drawings that
 * Maryland shrinks into its quarters.
 */
import {
  around,
  boxOutline,
  circleOutline,
  columns,
  crescent,
  cross,
  disc,
  field,
  inset,
  line,
  path,
  placed,
  polar,
  polygon,
  rect,
  ring,
  rows,
  saltire,
  shield,
  star,
  stars,
  within,
} from "../drawing";
import { emblem, packagedDrawing } from "../emblems";
import { word } from "../lettering";

/**
 * These names belong to this module alone; the sibling modules define their own red and gold with
 * other values. New_Mexico writes this same red out, so it does not follow a change here.
 */
const red = "#bf0a30";
/**
 * Arizona passes this twice to `rows`, which makes one plain ground. The rays are then laid over
 * the upper half, so navy shows only in the lower one.
 */
const navy = "#002868";
const white = "#fff";
/**
 * Also the default choice for small details inside seals and shields. Some states write their own
 * shade out instead, and a change here leaves those as they are.
 */
const gold = "#ffc726";

/** A round seal with a border. `content` is cut to the background inside of the border. */
const seal = (x: number, y: number, r: number, rim: string, ground: string, content: string) =>
  disc(x, y, r, rim) +
  disc(x, y, r * 0.84, ground) +
  within(circleOutline(x, y, r * 0.84), content);

/** A ribbon for a motto. Both ends are bent upwards. */
const ribbon = (x: number, y: number, width: number, fill: string, height = 26) =>
  path(
    `M${x - width / 2} ${y - height}q${width / 2} ${height * 1.6} ${width} 0v${height}q${-width / 2} ${height * 1.6} ${-width} 0z`,
    fill,
  );

/**
 * `y` is the height of the skyline at the left edge. For y 290 the curve passes (240, 280) and
 * (480, 270) and ends at (640, 280). The shape then goes down by 300, to y 580, which is below the
 * canvas, and it is as wide as the whole flag. It is therefore meant for the contents of a `seal`,
 * which cuts it to a circle; drawn directly, it would cover the lower part of the flag.
 */
const hills = (y: number, fill: string) => path(`M0 ${y}q120-50 240-10t240-10 160 10v300H0z`, fill);

/** The Calvert coat of arms: vertical stripes in black and gold, swapped below a diagonal. */
const calvert = (() => {
  // Six stripes that alternate between two colours. Both calls use the same stripe edges, and the
  // swap along the diagonal depends on that.
  const pales = (first: string, second: string) =>
    columns(first, second, first, second, first, second);
  // The second set starts with black and is cut to the triangle (0, 0), (640, 480), (0, 480), the
  // part below the diagonal. In the first stripe, gold therefore turns to black where the diagonal
  // crosses it. The full set has to come first, because it would otherwise cover the triangle.
  return pales(gold, "#000") + within("M0 0 640 480H0z", pales("#000", gold));
})();

/**
 * A cross in two colours on quarters of the same two colours, swapped so that the cross contrasts
 * with its ground in each quarter. It is computed once, and Maryland uses the result twice.
 */
const crossland = (() => {
  // Draws the whole cross in one colour: two bars and twelve discs, three at each end. The discs
  // overlap the bars and, with the same fill, merge into one shape with rounded ends. With radius
  // 36 the cross reaches from y 19 to 461 and from x 59 to 581, so it stays inside the canvas.
  // Moving the end of a bar means moving its three discs as well.
  const bottony = (fill: string) =>
    rect(285, 60, 70, 360, fill) +
    rect(100, 205, 440, 70, fill) +
    [
      [320, 55],
      [270, 85],
      [370, 85],
      [320, 425],
      [270, 395],
      [370, 395],
      [95, 240],
      [130, 190],
      [130, 290],
      [545, 240],
      [510, 190],
      [510, 290],
    ]
      .map(([x, y]) => disc(x, y, 36, fill))
      .join("");
  // Covers the whole canvas, not half of it. `left` fills the upper left and lower right quarters,
  // and `right` fills the other two.
  const half = (left: string, right: string) =>
    rect(0, 0, 320, 240, left) +
    rect(320, 0, 320, 240, right) +
    rect(0, 240, 320, 240, right) +
    rect(320, 240, 320, 240, left);
  // The ground is white in the upper left and lower right. The red cross is cut to exactly those
  // quarters and the white cross to the red ones. If the outlines were exchanged, each cross would
  // land on its own colour and disappear. The two box outlines are joined into one path, so a
  // single cut covers both quarters.
  return (
    half(white, red) +
    within(boxOutline(0, 0, 320, 240) + boxOutline(320, 240, 320, 240), bottony(red)) +
    within(boxOutline(320, 0, 320, 240) + boxOutline(0, 240, 320, 240), bottony(white))
  );
})();

/**
 * Some numbers here depend on each other. Arizona divides 180 degrees by 13 and draws only the
 * even rays, so seven are red and the six gaps show the yellow ground. New_Mexico's four bars span
 * x -45 to 63, with the middle at 9; translate(-9 0) centres them before the turn. In Utah, the
 * offsets are half of the widths, as with 28 and 56, which keeps the rows of the hive centred.
 * New_Hampshire repeats the water after the sun to hide its lower half.
 */
export const unitedStates: Record<string, string> = {
  Alabama: field(white) + saltire("#b10021", 86),
  Alaska:
    field("#0f204b") +
    stars(
      [
        [105, 190],
        [165, 215],
        [208, 252],
        [255, 290],
        [262, 355],
        [355, 372],
        [378, 308],
      ],
      19,
      "#ffb612",
    ) +
    star(540, 90, 36, "#ffb612"),
  Arizona:
    rows(navy, navy) +
    within(
      boxOutline(0, 0, 640, 240),
      field("#ffd700") +
        [0, 2, 4, 6, 8, 10, 12]
          .map((i) =>
            polygon(
              [
                [320, 240],
                polar(320, 240, 900, -90 + (i * 180) / 13),
                polar(320, 240, 900, -90 + ((i + 1) * 180) / 13),
              ],
              "#ce0000",
            ),
          )
          .join(""),
    ) +
    star(320, 245, 125, "#cb5b1c"),
  Arkansas:
    field("#b4141e") +
    polygon(
      [
        [30, 240],
        [320, 22],
        [610, 240],
        [320, 458],
      ],
      "#24356b",
    ) +
    polygon(
      [
        [105, 240],
        [320, 78],
        [535, 240],
        [320, 402],
      ],
      white,
    ) +
    Array.from({ length: 24 }, (_, i) => {
      // Spreads 24 stars over the four sides of a diamond, six to a side. `side` runs from 0 to 3;
      // star 8, for example, is on side 1. A different number of stars needs a new divisor here
      // and in the next line.
      const side = Math.floor(i / 6);
      // How far along the side the star lies, from 0 to 5/6. It does not reach 1, because that
      // corner is already the first star of the next side, and two stars would otherwise share it.
      const part = (i % 6) / 6;
      // Runs from the left corner over the top, right and bottom. The left corner is repeated at
      // the end so that the last side has an end point. The corners lie about midway between the
      // blue and white diamonds, as with 68 between 30 and 105, which keeps the stars on the blue
      // band. Resizing either diamond means changing these too.
      const corners = [
        [68, 240],
        [320, 50],
        [572, 240],
        [320, 430],
        [68, 240],
      ];
      // The corner where this side starts. A star with `part` 0 sits exactly on it.
      const [ax, ay] = corners[side];
      // The corner where the side ends. For side 3 this reads index 4, the repeated left corner;
      // without that entry the destructuring would fail on undefined.
      const [bx, by] = corners[side + 1];
      // Moves from the start towards the end by `part` of the distance, separately for x and y.
      // Star 8 lies a third of the way from (320, 50) to (572, 240), so x is 320 + 84 = 404 and y
      // is about 113.3. The stars are joined with an empty string because the default separator
      // would put commas into the markup.
      return star(ax + (bx - ax) * part, ay + (by - ay) * part, 13, white);
    }).join("") +
    word("ARKANSAS", 320, 240, 40, "#24356b", { weight: 1.3 }) +
    stars(
      [
        [320, 165],
        [275, 312],
        [365, 312],
        [320, 345],
      ],
      21,
      "#24356b",
    ),
  California:
    rows([white, 5], ["#b71234", 1]) +
    star(95, 85, 42, "#b71234") +
    path("M150 322q170-34 350 0l-12 14H162z", "#5c7f38") +
    emblem("polar-bear", 325, 196, 290, "#7b4a26", { flip: true }) +
    word("CALIFORNIA REPUBLIC", 320, 366, 30, "#45301f", { weight: 1.4, spacing: 1.9 }),
  Colorado:
    rows(navy, white, navy) +
    disc(262, 240, 78, gold) +
    path("M381 168A139 139 0 1 0 381 312L322 277A70 70 0 1 1 322 203z", red),
  // The first national flag, not the battle flag of the army.
  "Confederate States":
    rows(red, white, red) + rect(0, 0, 260, 320, navy) + stars(around(130, 160, 90, 7), 26, white),
  Florida:
    field(white) +
    saltire("#a6192e", 76) +
    seal(
      320,
      240,
      122,
      "#a5824a",
      "#8fd0ee",
      hills(290, "#3c8d40") +
        rect(200, 290, 240, 90, "#2f7fb8") +
        emblem("palm-tree", 310, 235, 150, "#256b31") +
        disc(375, 185, 18, gold),
    ),
  Georgia_US:
    rows(red, white, red) +
    rect(0, 0, 320, 320, navy) +
    stars(around(160, 160, 120, 13), 18, white) +
    emblem("greek-temple", 160, 155, 130, gold) +
    ribbon(160, 238, 90, gold, 12),
  Hawaii:
    rows(white, red, "#00247d", white, red, "#00247d", white, red) +
    inset(packagedDrawing("gb"), 0, 0, 320, 240),
  Idaho:
    field("#1b3a8c") +
    seal(
      320,
      205,
      142,
      "#d9a441",
      "#a9d8ee",
      hills(250, "#4f8f46") +
        emblem("mountains", 320, 180, 190, "#7d6a94") +
        emblem("wheat", 320, 275, 90, gold),
    ) +
    ribbon(320, 398, 350, "#b5121b", 40) +
    word("IDAHO", 320, 412, 26, gold, { weight: 1.4, spacing: 3 }),
  Illinois:
    field(white) +
    path("M170 345q60-60 150-40 100-22 150 40z", "#8b7a55") +
    path("M170 345h300l-20 22H190z", "#3f7d3a") +
    emblem("eagle-emblem", 320, 205, 250, "#6b4423") +
    shield(
      [320, 255],
      [74, 88],
      white,
      columns(
        red,
        white,
        red,
        white,
        red,
        white,
        red,
        white,
        red,
        white,
        red,
        white,
        red,
        white,
        red,
      ) + rect(250, 200, 140, 40, navy),
    ) +
    path(
      "M120 120q90-50 160 10l-8 26Q200 100 128 148zM520 120q-90-50-160 10l8 26q72-56 144-8z",
      red,
    ) +
    word("ILLINOIS", 320, 425, 46, navy, { weight: 1.2 }),
  Indiana:
    field("#002a86") +
    stars(around(320, 215, 175, 13), 16, gold) +
    stars(around(320, 215, 115, 5, -130, 130), 14, gold) +
    star(320, 82, 22, gold) +
    polygon(
      [
        [296, 250],
        [344, 250],
        [326, 430],
        [314, 430],
      ],
      gold,
    ) +
    rect(282, 236, 76, 16, gold) +
    emblem("flame", 320, 186, 100, gold),
  Iowa:
    columns([navy, 1], [white, 2], [red, 1]) +
    emblem("eagle-emblem", 320, 190, 200, "#7a5230") +
    path("M170 265q75-70 150 0t150-15l-10 34q-70 70-140 12t-140 2z", "#0057a8") +
    word("IOWA", 320, 370, 50, red, { weight: 1.3 }),
  Kansas:
    field("#003a8c") +
    emblem("sunflower", 320, 72, 96, gold) +
    rect(262, 124, 116, 12, "#8fb8e8") +
    seal(
      320,
      250,
      112,
      "#d8c27a",
      "#f4b860",
      hills(265, "#7aa24a") +
        rect(200, 290, 240, 80, "#5d8a3c") +
        emblem("sunrise", 320, 215, 70, "#c8451e") +
        emblem("plow", 320, 305, 100, "#5b3a1c"),
    ) +
    word("KANSAS", 320, 422, 52, gold, { weight: 1.3 }),
  Kentucky:
    field("#0b2265") +
    seal(
      320,
      228,
      128,
      white,
      "#8fc7ea",
      rect(200, 270, 240, 80, "#5f9a4a") + emblem("shaking-hands", 320, 228, 170, "#3b2a1f"),
    ) +
    emblem("olive", 215, 385, 100, gold, { turn: 60 }) +
    emblem("olive", 425, 385, 100, gold, { flip: true, turn: -60 }) +
    word("KENTUCKY", 320, 58, 34, gold, { weight: 1.3 }),
  Louisiana:
    field("#003da5") +
    path("M200 300q120 60 240 0l-24 62q-96 34-192 0z", "#9a6b3a") +
    emblem("eating-pelican", 320, 195, 270, white) +
    path("M300 226l7 13-7 8-7-8z", red) +
    ribbon(320, 396, 400, white, 34),
  Maine:
    field("#002d72") +
    emblem("polar-star", 320, 62, 84, gold) +
    shield(
      [320, 245],
      [190, 220],
      "#bfe3f2",
      rect(200, 270, 260, 120, "#4d9348") +
        rect(200, 250, 260, 22, "#2b72b5") +
        emblem("pine-tree", 320, 215, 150, "#1d5b33") +
        emblem("deer", 320, 312, 70, "#5b3a1c"),
    ) +
    emblem("farmer", 172, 260, 170, "#d9c28a") +
    emblem("anchor", 468, 270, 140, "#d9c28a") +
    ribbon(320, 400, 330, red, 34),
  Maryland:
    inset(calvert, 0, 0, 320, 240) +
    inset(crossland, 320, 0, 320, 240) +
    inset(crossland, 0, 240, 320, 240) +
    inset(calvert, 320, 240, 320, 240),
  Michigan:
    field("#00306b") +
    emblem("eagle-emblem", 320, 90, 120, "#c79a4b") +
    shield(
      [320, 255],
      [160, 190],
      "#3fa0d8",
      rect(220, 290, 200, 90, "#3f7d46") +
        emblem("sunrise", 320, 255, 80, gold) +
        emblem("person", 320, 275, 70, "#4a3220"),
    ) +
    emblem("deer", 165, 270, 190, "#a9713b") +
    emblem("deer", 475, 270, 190, "#8a5a33", { flip: true }) +
    ribbon(320, 400, 340, white, 34),
  Minnesota:
    field("#52c9e8") +
    path("M0 0h300l-66 240 66 240H0z", "#002d5d") +
    star(128, 240, 92, white, { points: 8, inner: 0.5 }),
  Mississippi:
    columns(["#c8102e", 5], [gold, 1], ["#0a2240", 14], [gold, 1], ["#c8102e", 5]) +
    stars(around(320, 240, 150, 21, -160, 160), 14, white) +
    star(320, 88, 25, gold) +
    emblem("flower-emblem", 320, 240, 190, white) +
    disc(320, 240, 26, gold),
  Missouri:
    rows(red, white, "#00205b") +
    disc(320, 240, 130, "#00205b") +
    stars(around(320, 240, 108, 24), 12, white) +
    disc(320, 240, 84, white) +
    emblem("bear-head", 278, 245, 74, "#6b4423") +
    emblem("bear-head", 362, 245, 74, "#6b4423", { flip: true }) +
    emblem("crown", 320, 192, 36, gold),
  Montana:
    field("#013a81") +
    word("MONTANA", 320, 70, 62, "#ffcc33", { weight: 1.2 }) +
    seal(
      320,
      290,
      150,
      "#e8d9a0",
      "#f1a55a",
      emblem("mountains", 320, 255, 210, "#6f6aa0") +
        hills(310, "#6fa04a") +
        path("M330 300q60 30 0 60t20 90h90V290z", "#5fb1dd") +
        emblem("plow", 270, 355, 95, "#4a2f1a"),
    ),
  Nebraska:
    field("#00247d") +
    disc(320, 240, 150, gold) +
    ring(320, 240, 122, 5, "#00247d") +
    emblem("steam-locomotive", 320, 250, 140, "#00247d") +
    emblem("wheat", 320, 163, 52, "#00247d") +
    stars(around(320, 240, 136, 16), 7, "#00247d"),
  Nevada:
    field("#003bd1") +
    emblem("laurels", 170, 155, 190, "#5fa53a") +
    star(170, 152, 50, "#d9dde2") +
    ribbon(170, 48, 220, gold, 24) +
    word("NEVADA", 170, 222, 22, gold, { weight: 1.4 }),
  New_Hampshire:
    field("#003f87") +
    emblem("laurels", 320, 240, 420, gold) +
    seal(
      320,
      235,
      126,
      gold,
      "#f6d58a",
      rect(190, 285, 260, 90, "#2b72b5") +
        disc(320, 285, 46, "#e0542a") +
        rect(190, 285, 260, 90, "#2b72b5") +
        emblem("galleon", 320, 232, 150, "#5a371d"),
    ),
  New_Jersey:
    field("#e1b584") +
    emblem("horse-head", 320, 82, 90, "#7a5a3a") +
    shield(
      [320, 255],
      [180, 210],
      "#0a5ba6",
      [190, 245, 298]
        .map((y) => line(`M262 ${y - 10}h40l24 24h44M300 ${y - 10}l34-8 20 30`, "#f0e2b6", 9))
        .join(""),
      { stroke: "#f0e2b6", width: 6 },
    ) +
    emblem("person", 180, 265, 210, "#2f74b5") +
    emblem("person", 460, 265, 210, "#c1443a") +
    ribbon(320, 400, 330, "#2f74b5", 32),
  New_Mexico:
    field("#ffd700") +
    [0, 90, 180, 270]
      .map((turn) =>
        placed(
          rect(-45, -150, 18, 82, "#bf0a30") +
            rect(-15, -190, 18, 122, "#bf0a30") +
            rect(15, -190, 18, 122, "#bf0a30") +
            rect(45, -150, 18, 82, "#bf0a30"),
          `translate(320 240)rotate(${turn})translate(-9 0)`,
        ),
      )
      .join("") +
    disc(320, 240, 72, "#bf0a30") +
    disc(320, 240, 54, "#ffd700"),
  New_York:
    field("#002d72") +
    emblem("eagle-emblem", 320, 78, 130, "#b98a45") +
    shield(
      [320, 245],
      [150, 180],
      "#7cc7ee",
      disc(320, 235, 40, gold) +
        emblem("mountains", 320, 260, 120, "#3d7a3d") +
        rect(230, 275, 200, 80, "#2b72b5") +
        emblem("sailboat", 320, 290, 46, white),
    ) +
    emblem("person", 190, 250, 230, "#e6c65c") +
    emblem("person", 450, 250, 230, "#d86a3c") +
    ribbon(320, 392, 380, white, 34) +
    word("EXCELSIOR", 320, 400, 20, "#002d72", { weight: 1.3 }),
  North_Carolina:
    rows(red, white) +
    rect(0, 0, 220, 480, navy) +
    star(110, 240, 44, white) +
    word("N", 38, 240, 44, gold, { weight: 1.3 }) +
    word("C", 182, 240, 44, gold, { weight: 1.3 }) +
    ribbon(110, 135, 150, gold, 28) +
    ribbon(110, 330, 150, gold, 28),
  North_Dakota:
    field("#00296b") +
    emblem("eagle-emblem", 320, 225, 330, "#c68a3f") +
    shield(
      [320, 255],
      [86, 100],
      white,
      columns(red, white, red, white, red, white, red) + rect(250, 190, 140, 40, navy),
    ) +
    stars(around(320, 195, 170, 13, -75, 75), 12, gold) +
    ribbon(320, 420, 260, red, 34),
  Ohio: within(
    "M0 0 640 72 500 240l140 168L0 480z",
    field(red) +
      rows(red, white, red, white, red) +
      polygon(
        [
          [0, 0],
          [330, 240],
          [0, 480],
        ],
        "#003087",
      ) +
      stars(
        [
          [40, 110],
          [85, 95],
          [40, 370],
          [85, 385],
          [35, 155],
          [35, 325],
          [255, 215],
          [255, 265],
          [215, 185],
          [215, 295],
          [130, 122],
          [130, 358],
          [175, 152],
          [175, 328],
          [285, 240],
        ],
        13,
        white,
      ) +
      disc(115, 240, 72, white) +
      disc(115, 240, 42, red),
  ),
  Oklahoma:
    field("#0072ce") +
    [-44, -22, 0, 22, 44]
      .map((x) =>
        emblem("feather", 320 + x * 1.9, 345, 130, white, { turn: -45 + x * -0.6, flip: true }),
      )
      .join("") +
    disc(320, 205, 122, "#c9a26b") +
    ring(320, 205, 122, 6, "#5b3a1c") +
    [
      [320, 130],
      [250, 180],
      [390, 180],
      [265, 270],
      [375, 270],
      [320, 300],
    ]
      .map(
        ([x, y]) => rect(x - 3, y - 12, 6, 24, "#5b3a1c") + rect(x - 12, y - 3, 24, 6, "#5b3a1c"),
      )
      .join("") +
    line("M220 250 420 160", "#a3242b", 12) +
    emblem("olive", 320, 205, 190, "#3b7d3a") +
    word("OKLAHOMA", 320, 440, 40, white, { weight: 1.2 }),
  Oregon:
    field("#002a86") +
    word("STATE OF OREGON", 320, 62, 42, "#ffea0f", { weight: 1.2 }) +
    shield(
      [320, 245],
      [190, 210],
      "#002a86",
      emblem("old-wagon", 320, 205, 110, "#ffea0f") +
        rect(220, 258, 200, 8, "#ffea0f") +
        emblem("pine-tree", 320, 302, 66, "#ffea0f"),
      { stroke: "#ffea0f", width: 9 },
    ) +
    word("1859", 320, 420, 46, "#ffea0f", { weight: 1.3 }),
  Pennsylvania:
    field("#002d72") +
    emblem("eagle-emblem", 320, 78, 120, "#b98a45") +
    shield(
      [320, 240],
      [150, 180],
      "#e9c65b",
      rect(230, 140, 200, 70, "#5aa7d8") +
        emblem("galleon", 320, 178, 60, white) +
        rect(230, 262, 200, 100, "#4d9348") +
        emblem("plow", 320, 236, 70, "#5b3a1c") +
        emblem("wheat", 320, 290, 54, gold),
    ) +
    emblem("horse-head", 185, 250, 150, "#1a1208") +
    emblem("horse-head", 455, 250, 150, "#1a1208", { flip: true }) +
    ribbon(320, 400, 330, red, 34),
  Rhode_Island:
    field(white) +
    stars(around(320, 240, 185, 13), 25, "#fab81e") +
    emblem("anchor", 320, 212, 210, "#fab81e", { turn: 45 }) +
    ribbon(320, 335, 170, "#00257c", 34) +
    word("HOPE", 320, 349, 22, "#fab81e", { weight: 1.4 }),
  South_Carolina:
    field("#003366") +
    emblem("palm-tree", 345, 255, 290, white) +
    crescent(150, 110, 56, white, -45, 0.85, 0.38),
  South_Dakota:
    field("#4aa3df") +
    star(320, 240, 215, gold, { points: 32, inner: 0.72 }) +
    seal(
      320,
      240,
      142,
      white,
      "#9bd3ee",
      hills(265, "#5f9a4a") +
        path("M300 265q50 30 0 70t10 80h160V250z", "#2b72b5") +
        emblem("paddle-steamer", 375, 300, 70, white) +
        emblem("farmer", 262, 285, 90, "#3b2a1f"),
    ),
  Tennessee:
    field("#cc0000") +
    rect(604, 0, 12, 480, white) +
    rect(616, 0, 24, 480, navy) +
    disc(302, 240, 142, white) +
    disc(302, 240, 128, navy) +
    star(282, 172, 54, white, { turn: -12 }) +
    star(365, 245, 54, white, { turn: 20 }) +
    star(258, 296, 54, white, { turn: 0 }),
  Texas: rows(white, red) + rect(0, 0, 214, 480, navy) + star(107, 240, 84, white),
  Utah:
    rows(["#071d49", 5], ["#a91f2d", 4]) +
    path(
      "M0 305 70 250l40 30 60-70 50 50 50-60 50 40 50-40 50 60 50-50 60 70 40-30 70 55v45H0z",
      white,
    ) +
    polygon(
      [
        [320, 70],
        [437, 137],
        [437, 273],
        [320, 340],
        [203, 273],
        [203, 137],
      ],
      gold,
    ) +
    polygon(
      [
        [320, 84],
        [425, 145],
        [425, 265],
        [320, 326],
        [215, 265],
        [215, 145],
      ],
      "#071d49",
    ) +
    [0, 1, 2, 3, 4]
      .map(
        (i) =>
          `<rect x="${320 - [28, 44, 55, 62, 66][i]}" y="${140 + i * 27}" width="${[56, 88, 110, 124, 132][i]}" height="22" rx="11" fill="${gold}"/>`,
      )
      .join("") +
    disc(320, 262, 13, "#071d49") +
    star(320, 385, 34, white),
  Vermont:
    field("#003087") +
    emblem("stag-head", 320, 62, 90, "#c79a4b") +
    shield(
      [320, 235],
      [200, 220],
      "#f5c451",
      emblem("mountains", 320, 190, 180, "#5a86b5") +
        rect(200, 240, 240, 130, "#5f9a4a") +
        emblem("pine-tree", 315, 215, 180, "#1d5b33") +
        emblem("cow", 372, 285, 60, "#a5482a"),
      { stroke: gold, width: 6 },
    ) +
    emblem("olive", 190, 330, 130, "#3f8d46", { turn: 50 }) +
    emblem("olive", 450, 330, 130, "#3f8d46", { flip: true, turn: -50 }) +
    ribbon(320, 402, 320, red, 34),
  Virginia:
    field("#00297b") +
    disc(320, 240, 172, "#5f9a4a") +
    ring(320, 240, 158, 6, gold) +
    disc(320, 240, 148, white) +
    emblem("spartan", 300, 215, 190, "#2b5fa8") +
    path("M235 322q80-32 175 4l-12 18H250z", "#7a3fa0") +
    disc(420, 318, 15, "#e0b48a"),
  Washington:
    field("#00843d") +
    disc(320, 240, 165, gold) +
    disc(320, 240, 118, "#4aa3b8") +
    emblem("philosopher-bust", 320, 262, 190, "#f1dfc8") +
    word("1889", 320, 384, 20, "#1d1d1b", { weight: 1.3 }),
  West_Virginia:
    field("#00326b") +
    rect(24, 24, 592, 432, white) +
    emblem("laurels", 320, 245, 360, "#3f8d46") +
    disc(320, 225, 84, "#f3c14b") +
    emblem("miner", 282, 226, 96, "#3b2a1f", { flip: true }) +
    emblem("farmer", 358, 226, 96, "#3b2a1f") +
    ribbon(320, 85, 260, red, 30) +
    ribbon(320, 352, 240, red, 28),
  Wisconsin:
    field("#002986") +
    word("WISCONSIN", 320, 62, 50, white, { weight: 1.2 }) +
    shield(
      [320, 250],
      [150, 170],
      gold,
      cross("#7a5a2a", 5, 320, 240) +
        emblem("plow", 285, 205, 50, "#3b2a1f") +
        emblem("miner", 355, 205, 50, "#3b2a1f") +
        emblem("fist", 285, 278, 44, "#3b2a1f") +
        emblem("anchor", 355, 278, 44, "#3b2a1f"),
    ) +
    emblem("person", 185, 255, 190, "#d9a06a") +
    emblem("miner", 455, 255, 170, "#d9a06a") +
    word("1848", 320, 420, 44, white, { weight: 1.3 }),
  Wyoming:
    field(red) +
    rect(28, 28, 584, 424, white) +
    rect(50, 50, 540, 380, "#002e8a") +
    emblem("bison", 320, 240, 440, white) +
    ring(345, 225, 42, 7, "#002e8a"),
};
