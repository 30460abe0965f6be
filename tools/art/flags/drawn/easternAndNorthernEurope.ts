/*
 * Builds SVG markup for flags looked up by name, with the ground first and later shapes painted
 * over it. Designs with several steps are finished strings made when the module loads: `unionMark`
 * goes into `swedenWithMark`, and `yugoslavia` serves two keys. `nordic` and `latinCross` are
 * functions because their colours or positions vary. What goes into a shield is placed in the
 * coordinates of the flag, not of the shield.
 */
import {
  around,
  cross,
  disc,
  field,
  inset,
  line,
  path,
  placed,
  polygon,
  rect,
  ring,
  rows,
  shield,
  star,
  stars,
} from "../drawing";
import { doubleEagle, emblem, packagedDrawing } from "../emblems";

const gold = "#f6c521";
/**
 * The stripes of Austria-Hungary and parts of the East German emblem write this same value out, so
 * a change here reaches the two Austro-Hungarian shields but not those.
 */
const red = "#c8102e";
const white = "#fff";

/** A Nordic flag: a cross whose right arm is longer than the left one. */
const nordic = (ground: string, edge: string, inner: string) =>
  field(ground) + cross(edge, 110, 240) + cross(inner, 54, 240);

/** The mark of the union of Sweden and Norway: both crosses in the corner of the flag. */
const unionMark = (() => {
  // Despite its name, `points` is SVG path data such as "M0 0h640L320 240z", not a list of
  // coordinate pairs.
  const quarter = (points: string, ground: string) => path(points, ground);
  // Four triangles meet at (320, 240), red above and below and blue at the sides. The crosses must
  // follow in this order: the blue bar, 60 wide, lies on the white one, 140 wide, and leaves 40 of
  // white on each side. The yellow bar comes last and runs unbroken across both.
  return (
    quarter("M0 0h640L320 240z", "#ba0c2f") +
    quarter("M0 480h640L320 240z", "#ba0c2f") +
    quarter("M0 0v480l320-240z", "#006aa7") +
    quarter("M640 0v480L320 240z", "#006aa7") +
    rect(250, 0, 140, 480, white) +
    rect(290, 0, 60, 480, "#00205b") +
    rect(0, 180, 640, 120, "#fecc00")
  );
})();

/**
 * The mark fits the corner that the cross leaves free: the upright starts at 248 - 48 = 200 and
 * the crossbar at 240 - 48 = 192, which are the width and height given to `inset`. Change the
 * cross and the mark's size together.
 */
const swedenWithMark =
  field("#006aa7") + cross("#fecc00", 96, 248) + inset(unionMark, 0, 0, 200, 192);

/**
 * The smaller red star covers the middle of the yellow one, so only a yellow outline remains. The
 * record below uses the shorthand `yugoslavia`, so renaming this constant would also rename that
 * flag's key.
 */
const yugoslavia =
  rows("#003893", white, "#de0000") +
  star(320, 240, 152, "#fcd115") +
  star(320, 240, 124, "#de0000");

/**
 * Draws one arm around the origin and repeats it in four directions. `size` is the full span: in
 * Danzig, 118 around y 220 and y 362 covers 161 to 279 and 303 to 421, which keeps the two crosses
 * 24 apart.
 */
const latinCross = (x: number, y: number, size: number) => {
  // A triangle with its tip at the origin and its wide edge at distance size / 2. For size 118 the
  // edge lies at y -59 and is 56.64 wide.
  const arm = `M0 0l${-size * 0.24} ${-size / 2}h${size * 0.48}z`;
  // SVG applies the rightmost transform first, so the arm turns around its own tip and then moves
  // to (x, y). In the opposite order the position itself would turn around the corner of the
  // canvas and three arms would land elsewhere.
  return [0, 90, 180, 270]
    .map((turn) => placed(path(arm, white), `translate(${x} ${y})rotate(${turn})`))
    .join("");
};

/**
 * Circassia's arrows follow the same pattern as the crosses: one arrow is drawn around the origin,
 * turned by -52, 0 and 52 degrees, then moved to (320, 310), where the three cross. The small star
 * of `ussr` is an outline made by a second star, which has to keep the colour of the field.
 */
export const easternAndNorthernEurope: Record<string, string> = {
  "austria-hungary":
    rows("#c8102e", white, "#c8102e") +
    rect(320, 320, 320, 160, "#436f4d") +
    emblem("imperial-crown", 205, 155, 84, gold) +
    shield([205, 248], [110, 130], red, rect(140, 228, 130, 34, white), {
      stroke: gold,
      width: 8,
    }) +
    emblem("imperial-crown", 435, 155, 84, gold) +
    shield(
      [435, 248],
      [110, 130],
      red,
      [0, 1, 2].map((i) => rect(375, 200 + i * 44, 60, 22, white)).join("") +
        rect(435, 180, 60, 140, red) +
        rect(458, 205, 9, 80, white) +
        rect(444, 222, 37, 8, white) +
        rect(440, 242, 45, 8, white) +
        rect(442, 285, 40, 26, "#436f4d"),
      { stroke: gold, width: 8 },
    ),
  Chuvashia:
    rows(["#fce300", 5], ["#a2001d", 1]) +
    path(
      "M300 400h40V230h60v-50h40v-46h-30v20h-34v40h-36v-90h-40v90h-36v-40h-34v-20h-30v46h40v50h60z",
      "#a2001d",
    ) +
    star(200, 90, 34, "#a2001d", { points: 8, inner: 0.45 }) +
    star(320, 56, 40, "#a2001d", { points: 8, inner: 0.45 }) +
    star(440, 90, 34, "#a2001d", { points: 8, inner: 0.45 }),
  Circassia:
    field("#009a49") +
    stars(around(320, 270, 215, 9, -75, 75), 20, gold) +
    stars(
      [
        [250, 165],
        [320, 145],
        [390, 165],
      ],
      20,
      gold,
    ) +
    [-52, 0, 52]
      .map((turn) =>
        placed(
          rect(-5, -120, 10, 250, gold) +
            polygon(
              [
                [0, -150],
                [-17, -110],
                [17, -110],
              ],
              gold,
            ) +
            path("M-5 90l-18 22v34l18-18h10l18 18v-34L5 90z", gold),
          `translate(320 310)rotate(${turn})`,
        ),
      )
      .join(""),
  Danzig:
    field(red) +
    emblem("crown", 170, 95, 130, gold) +
    latinCross(170, 220, 118) +
    latinCross(170, 362, 118),
  east_germany:
    rows("#000", "#dd0000", "#ffce00") +
    disc(320, 240, 122, "#ffce00") +
    disc(320, 240, 96, "#c8102e") +
    line("M320 262 268 330M320 262l52 68M320 178v84", "#ffce00", 12) +
    rect(296, 176, 60, 26, "#ffce00") +
    rect(311, 196, 18, 90, "#ffce00") +
    rect(230, 320, 180, 26, "#c8102e"),
  estonia: packagedDrawing("ee"),
  "German Empire": rows("#000", white, "#dd0000"),
  "Habsburg Austria": rows("#111", "#ffd200"),
  "Holy Roman Empire":
    field("#ffd200") +
    doubleEagle(320, 250, 370, "#111") +
    ring(262, 78, 30, 7, "#111") +
    ring(378, 78, 30, 7, "#111"),
  "Lower Silesia":
    field("#ffd200") +
    emblem("hawk-emblem", 320, 235, 380, "#111") +
    path("M215 235q105 110 210 0-20 64-105 74-85-10-105-74z", white) +
    rect(312, 262, 16, 50, white),
  "North karelia": nordic("#009a49", "#000", red),
  Palekh:
    field("#111") +
    line("M20 20h600v440H20z", gold, 8) +
    emblem("hummingbird", 335, 240, 390, "#e8492a"),
  "Polish–Lithuanian Commonwealth":
    rows(red, white, red) +
    emblem("imperial-crown", 320, 82, 110, gold) +
    shield(
      [320, 245],
      [230, 260],
      red,
      rect(318, 110, 4, 270, gold) +
        rect(200, 238, 240, 4, gold) +
        emblem("hawk-emblem", 264, 178, 92, white) +
        emblem("cavalry", 378, 178, 92, white, { flip: true }) +
        emblem("cavalry", 272, 290, 76, white, { flip: true }) +
        emblem("hawk-emblem", 370, 290, 76, white),
      { stroke: gold, width: 9 },
    ),
  prussia:
    rows(["#111", 1], [white, 6], ["#111", 1]) +
    emblem("hawk-emblem", 320, 245, 300, "#111") +
    emblem("crown", 320, 88, 50, gold),
  "Romanov Russia": rows("#111", "#fcd116", white),
  sh_yugo: yugoslavia,
  Siberia: rows(white, "#1b8a3d"),
  "Sweden Norway Union": swedenWithMark,
  "Upper Silesia": field("#0a57c2") + emblem("hawk-emblem", 320, 240, 390, "#ffd200"),
  ussr:
    field("#cc0000") +
    emblem("hammer-sickle", 150, 165, 150, "#ffd700", { flip: false }) +
    star(150, 62, 32, "#ffd700") +
    star(150, 62, 18, "#cc0000"),
  west_germany:
    rows("#000", "#dd0000", "#ffce00") +
    shield([270, 240], [170, 200], "#ffce00", emblem("hawk-emblem", 270, 232, 140, "#111"), {
      stroke: "#ffce00",
      width: 8,
    }),
  yugoslavia,
  Zheleznogorsk:
    field("#d2232a") +
    emblem("atom", 320, 240, 410, "#ffd200") +
    disc(320, 240, 80, "#d2232a") +
    emblem("bear-head", 320, 240, 150, "#ffd200"),
};
