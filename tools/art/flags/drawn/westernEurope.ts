/*
 * Draws flags as strings of SVG shapes on a sheet 640 wide and 480 high. Pieces are joined in
 * paint order, so the ground comes first and each later piece covers what lies under it. Patterns
 * and crosses with more geometry are built above the map, which combines them with emblems,
 * lettering and plain shapes. All of this runs while the module loads, including the reading of
 * icon and flag files, so an emblem name that cannot be found throws at import, before make.ts
 * writes a picture.
 */
import {
  columns,
  cross,
  disc,
  field,
  inset,
  line,
  path,
  placed,
  polygon,
  rect,
  rows,
  saltire,
  shield,
} from "../drawing";
import { castle, emblem, ermine, packagedDrawing } from "../emblems";
import { word } from "../lettering";

/**
 * These four shades are shared by many drawings, so a change here recolours all of them. A flag
 * that needs its own shade writes it in place.
 */
const gold = "#f6c521";
const red = "#c8102e";
const azure = "#0a4da2";
const white = "#fff";

/**
 * Gives one colour per stripe, starting with the first. An odd count also ends with the first: 9
 * stripes of gold and red make 5 gold and 4 red, with gold at both edges.
 */
const pallets = (count: number, first: string, second: string) =>
  columns(...Array.from({ length: count }, (_, i) => (i % 2 ? second : first)));

/**
 * Each place is the centre of a lily, not its corner, because emblem centres the silhouette on the
 * point and fits its longer side to the size.
 */
const lilies = (places: readonly (readonly [number, number])[], size: number) =>
  places.map(([x, y]) => emblem("fleur-de-lys", x, y, size, gold)).join("");

/**
 * The middle row sits halfway between the columns of the outer rows: 215 is midway between 110 and
 * 320. Rows are 150 apart and lilies 120 high, which leaves 30 between them. Coordinates cover the
 * whole sheet, and burgundy fits the result into a quarter with inset.
 */
const franceAncient =
  field(azure) +
  lilies(
    [
      [110, 90],
      [320, 90],
      [530, 90],
      [215, 240],
      [425, 240],
      [110, 390],
      [320, 390],
      [530, 390],
    ],
    120,
  );

/**
 * Each gold band moves 480 to the left over the height of 480, so it falls at 45 degrees. Starts
 * are 280 apart, twice the band width of 140, so the azure gaps are as wide as the gold. The band
 * at 240 spans 240 to 380 at the top and -240 to -100 at the bottom, running past the edge to fill
 * the side.
 */
const bendy =
  field(azure) +
  [-320, -40, 240, 520, 800]
    .map((x) =>
      polygon(
        [
          [x, 0],
          [x + 140, 0],
          [x - 340, 480],
          [x - 480, 480],
        ],
        gold,
      ),
    )
    .join("");

/** A diagonal cross of branches with knots, the flag of Spanish ships and regiments. */
const burgundyCross = (() => {
  // Positions are fractions of the way down a diagonal. They mirror each other around 0.5, and the
  // gap from 0.34 to 0.66 keeps knots away from the crossing.
  const knots = [0.1, 0.22, 0.34, 0.66, 0.78, 0.9]
    .map((part) => {
      const y = part * 480;
      // Both strokes start on the diagonal and run in opposite directions, so the stub sticks out
      // equally on each side. A lean of 4 gives 24 across and 44 up, nearly at right angles to the
      // branch.
      const stub = (x: number, lean: number) =>
        line(`M${x} ${y}l${lean * 6} -44M${x} ${y}l${lean * -6} 44`, red, 15);
      // One knot for each diagonal at the same height. For 0.1 they lie at x 64 and 576 with y 48,
      // and the negated lean mirrors the second.
      return stub(part * 640, 4) + stub(640 - part * 640, -4);
    })
    .join("");
  return saltire(red, 34) + knots;
})();

/**
 * One arm is drawn pointing up from the origin, then repeated in four directions. Within the arm
 * the red shape comes last and is smaller than the gold one, so a gold rim remains around it.
 */
const occitanCross = (() => {
  const arm =
    path("M0 0 62-128 0-176-62-128z", gold) +
    disc(0, -182, 17, gold) +
    disc(68, -130, 17, gold) +
    disc(-68, -130, 17, gold) +
    path("M0-30 30-122 0-144-30-122z", red);
  // The rotation applies first, around the arm's own origin, and the move to the centre of the
  // sheet follows. In the other order the arms would swing around the sheet's corner.
  return [0, 90, 180, 270].map((turn) => placed(arm, `translate(320 240)rotate(${turn})`)).join("");
})();

/** A coat of arms with a crown above it. */
const crowned = (
  x: number,
  y: number,
  size: number,
  ground: string,
  content: string,
  rim: string,
) =>
  emblem("imperial-crown", x, y - size * 0.78, size * 0.62, gold) +
  shield([x, y], [size * 0.86, size], ground, content, { stroke: rim, width: size * 0.06 });

/**
 * Each key becomes a file name in make.ts. It must equal the catalogue's code exactly, including
 * capitals and spaces, or that code falls back to the packaged flag and the drawing is saved as an
 * extra file.
 */
export const westernEurope: Record<string, string> = {
  "1_Franks":
    field("#15307a") +
    lilies(
      [
        [130, 120],
        [320, 120],
        [510, 120],
        [225, 250],
        [415, 250],
        [320, 380],
      ],
      150,
    ),
  "1_Occitania": field(red) + occitanCross,
  aquitaine: field(red) + emblem("leopard", 320, 240, 500, gold),
  armagnac: field(white) + emblem("lion-rampant", 320, 240, 400, red),
  asturias:
    field("#0a5fc2") +
    path(
      "M298 70h44l-8 120h-28zM298 410h44l-8-190h-28zM170 178v44l134-8v-28zM470 178v44l-134-8v-28z",
      gold,
    ) +
    disc(320, 200, 24, gold) +
    word("A", 225, 290, 50, gold, { weight: 1 }) +
    path(
      "M385 315h28v-8q-18-12-18-30 0-22 25-22t25 22q0 18-18 30v8h28v-12h-14q16-14 16-30 0-34-37-34t-37 34q0 16 16 30h-14z",
      gold,
    ),
  brittany:
    rows("#000", white, "#000", white, "#000", white, "#000", white, "#000") +
    rect(0, 0, 280, 213.4, white) +
    [42, 107, 172]
      .flatMap((y) => [42, 107, 172, 237].map((x) => [x, y]))
      .map(([x, y]) => ermine(x, y, 58))
      .join(""),
  burgundy:
    inset(
      franceAncient +
        line("M22 22h596v436H22z", white, 44) +
        line("M22 22h596v436H22z", red, 44, 'stroke-dasharray="54"'),
      0,
      0,
      320,
      240,
    ) +
    inset(bendy + line("M22 22h596v436H22z", red, 44), 320, 0, 320, 240) +
    inset(bendy + line("M22 22h596v436H22z", red, 44), 0, 240, 320, 240) +
    inset(
      franceAncient +
        line("M22 22h596v436H22z", white, 44) +
        line("M22 22h596v436H22z", red, 44, 'stroke-dasharray="54"'),
      320,
      240,
      320,
      240,
    ),
  castille: field("#b5121b") + castle(320, 240, 330, gold, "#1d4f9c"),
  catalonia: packagedDrawing("es-ct"),
  cordoba:
    field("#6c2c7c") +
    shield([320, 240], [250, 300], white, emblem("lion-rampant", 320, 225, 210, "#8b1a4b"), {
      stroke: gold,
      width: 14,
    }),
  Corsica: field(white) + emblem("bandana", 320, 240, 380, "#111"),
  "Dutch East India Company":
    rows("#ae1c28", white, "#21468b") +
    line("M215 130l105 220 105-220", "#111", 30) +
    line("M200 240a42 42 0 1 0 84 0 42 42 0 1 0-84 0z", "#111", 17) +
    line("M428 268a42 42 0 1 1 0-56", "#111", 17),
  "Fascist Spain":
    rows(["#aa151b", 1], ["#f1bf00", 2], ["#aa151b", 1]) +
    emblem("eagle-emblem", 290, 235, 290, "#1a1a1a") +
    shield(
      [290, 265],
      [104, 122],
      white,
      rect(230, 200, 60, 62, "#b5121b") +
        castle(264, 236, 40, gold, azure) +
        emblem("lion-rampant", 316, 236, 42, "#8b1a4b") +
        inset(pallets(9, gold, red), 230, 262, 60, 80) +
        rect(290, 262, 60, 80, "#b5121b"),
      { stroke: "#1a1a1a", width: 3 },
    ),
  Flanders:
    field("#ffd700") +
    emblem("lion-rampant", 320, 240, 420, "#111") +
    path("M203 128l-34-12 8 14-16 6 40 10z", red),
  "French foreign legion":
    polygon(
      [
        [0, 0],
        [640, 0],
        [0, 480],
      ],
      "#006b3f",
    ) +
    polygon(
      [
        [640, 0],
        [640, 480],
        [0, 480],
      ],
      red,
    ) +
    emblem("flame", 320, 165, 190, gold) +
    disc(320, 300, 74, gold) +
    disc(320, 300, 42, "#fff4c2"),
  granada:
    field("#a3121f") +
    path("M320 92l-34-34 6 44-42-4 42 36h56l42-36-42 4 6-44z", gold) +
    disc(320, 240, 116, gold) +
    path("M320 160q44 70 0 150-44-80 0-150z", "#a3121f") +
    [
      [320, 195],
      [310, 222],
      [330, 222],
      [320, 248],
      [312, 272],
      [328, 272],
    ]
      .map(([x, y]) => disc(x, y, 9, "#ffe9a8"))
      .join("") +
    path(
      "M320 350v80M320 400q-60-60-130-30 50 60 130 30zM320 400q60-60 130-30-50 60-130 30z",
      "#2f8a45",
    ),
  italy:
    columns("#009246", white, "#ce2b37") +
    crowned(320, 262, 150, "#ce2b37", cross(white, 38, 320, 255), "#0b4ea2"),
  leon: field(white) + emblem("lion-rampant", 320, 240, 400, "#8b1a6b"),
  Listenbourg:
    columns(["#0b3d91", 1], [gold, 1], ["#0e7a43", 1]) + emblem("crown", 320, 240, 150, "#0b3d91"),
  normandy:
    field(red) + emblem("leopard", 320, 140, 440, gold) + emblem("leopard", 320, 340, 440, gold),
  paris:
    columns("#0055a4", "#ef4135") +
    disc(320, 240, 132, white) +
    emblem("caravel", 320, 240, 200, "#0055a4"),
  provence:
    field("#1b4fa0") +
    emblem("fleur-de-lys", 320, 295, 300, gold) +
    path(
      "M110 70h420v34H502v70l-24-16-24 16v-70H332v70l-12-10-12 10v-70H186v70l-24-16-24 16v-70H110z",
      red,
    ),
  "Second Spanish Republic": rows("#d4121e", "#fcb40a", "#5b2a73"),
  seville:
    field("#a3123a") +
    word("NO", 150, 240, 120, gold, { weight: 1.1 }) +
    word("DO", 490, 240, 120, gold, { weight: 1.1 }) +
    line("M320 165q-44 38 0 75t0 75M320 165q44 38 0 75t0 75", gold, 17),
  Sicily:
    polygon(
      [
        [0, 0],
        [640, 480],
        [0, 480],
      ],
      "#fcdd09",
    ) +
    polygon(
      [
        [0, 0],
        [640, 0],
        [640, 480],
      ],
      "#da121a",
    ) +
    emblem("trinacria", 320, 240, 350, "#f3c9a0") +
    disc(320, 240, 38, "#fcdd09") +
    disc(320, 240, 27, "#f3c9a0"),
  spanish_empire: field(white) + burgundyCross,
  valencia:
    rows(...Array.from({ length: 9 }, (_, i) => (i % 2 ? red : gold))) +
    rect(0, 0, 190, 480, "#0a6cc2") +
    Array.from({ length: 5 }, (_, i) =>
      path(`M190 ${i * 96 + 12}l46 20-18 16 30 0 0 12-30 0 18 16-46 20z`, gold),
    ).join("") +
    rect(164, 0, 26, 480, gold),
  venice:
    field("#a3121f") +
    emblem("liberty-wing", 375, 150, 210, gold) +
    emblem("lion-passant", 335, 280, 300, gold) +
    rect(118, 330, 88, 66, white) +
    rect(160, 330, 4, 66, "#a3121f") +
    rect(118, 404, 420, 10, gold),
  Wallonia: field("#ffe000") + emblem("rooster", 320, 240, 400, "#ed1b24"),
};
