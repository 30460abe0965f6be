/*
 * Builds islands from letters that are written with a thick pen. Each letter is a set of lines in
 * a small box, which are scaled, mirrored if needed, rotated and moved to their place on the map.
 * The coast is the distance to the nearest of these lines, roughened by noise, and `growWorld`
 * makes terrain from it. The uplift ignores the letters, so that mountains run across them freely.
 */
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { growWorld } from "../craft/natural";
import { curve, type Point, path } from "../craft/shapes";

const width = 1840;
const height = 1240;

/** Letters as strokes in a box from (0, 0) to (2, 3). */
const glyphs: Record<string, Point[][]> = {
  A: [
    [
      [0, 3],
      [1, 0],
      [2, 3],
    ],
    [
      [0.4, 2],
      [1.6, 2],
    ],
  ],
  D: [
    [
      [0, 0],
      [0, 3],
    ],
    curve([
      [0, 0],
      [1.1, 0.15],
      [1.9, 0.9],
      [1.9, 2.1],
      [1.1, 2.85],
      [0, 3],
    ]),
  ],
  E: [
    [
      [1.8, 0],
      [0, 0],
      [0, 3],
      [1.8, 3],
    ],
    [
      [0, 1.5],
      [1.5, 1.5],
    ],
  ],
  I: [
    [
      [1, 0],
      [1, 3],
    ],
  ],
  L: [
    [
      [0, 0],
      [0, 3],
      [1.8, 3],
    ],
  ],
  N: [
    [
      [0, 3],
      [0, 0],
      [2, 3],
      [2, 0],
    ],
  ],
  R: [
    [
      [0, 3],
      [0, 0],
    ],
    curve([
      [0, 0],
      [1.2, 0.05],
      [1.8, 0.8],
      [1.2, 1.55],
      [0, 1.6],
    ]),
    [
      [0.8, 1.6],
      [1.9, 3],
    ],
  ],
  X: [
    [
      [0, 0],
      [2, 3],
    ],
    [
      [2, 0],
      [0, 3],
    ],
  ],
};

/**
 * `x` and `y` are the tile at the centre of the letter's box, around which it is also rotated.
 */
interface PlacedLetter {
  letter: string;
  x: number;
  y: number;
  rotation: number;
  /**
   * Swaps left and right before the rotation, so `rotation` means the same for mirrored letters.
   */
  isMirrored?: boolean;
}

/** The letters of "Alexandria" in a wrong order. Rotations are in degrees. */
const placedLetters: readonly PlacedLetter[] = [
  { letter: "A", x: 196, y: 330, rotation: -7 },
  { letter: "E", x: 574, y: 300, rotation: 6 },
  { letter: "L", x: 900, y: 335, rotation: -4 },
  { letter: "X", x: 1250, y: 300, rotation: 9 },
  { letter: "N", x: 1620, y: 325, rotation: -5, isMirrored: true },
  { letter: "A", x: 230, y: 915, rotation: 5 },
  { letter: "R", x: 610, y: 930, rotation: -6, isMirrored: true },
  { letter: "D", x: 980, y: 905, rotation: 5 },
  { letter: "I", x: 1270, y: 930, rotation: -10 },
  { letter: "A", x: 1590, y: 915, rotation: 7 },
];

/**
 * The places have to lie on the strokes: (1270, 930) is the centre of the I. Whoever moves a
 * letter has to move its nations too.
 */
const nationPlans: readonly NationPlan[] = [
  ["Aelxandria", "eg", [210, 430]],
  ["Ciaro", "Khemet", [150, 480]],
  ["Lodnon", "gb", [480, 300]],
  ["Pairs", "fr", [590, 130]],
  ["Belrin", "de", [820, 330]],
  ["Rmoe", "it", [950, 500]],
  ["Mardid", "es", [1250, 300]],
  ["Viennese", "at", [1360, 140]],
  ["Tkoyo", "jp", [1510, 330]],
  ["Nwe Yrok", "us", [1740, 320]],
  ["Aethns", "gr", [230, 960]],
  ["Lisobn", "pt", [330, 1100]],
  ["Mocsow", "ru", [690, 900]],
  ["Wasraw", "pl", [520, 1080]],
  ["Bejiing", "cn", [890, 900]],
  ["Dehli", "in", [1100, 900]],
  ["Nairboi", "ke", [1270, 930]],
  ["Brzailia", "br", [1590, 960]],
  ["Otatwa", "ca", [1700, 1100]],
];

/**
 * Tiles per unit of the box. The lines of a letter span up to 414 tiles in height and, with the
 * factor 0.86, about 237 in width.
 */
const letterSize = 138;
/**
 * Half the width of a line, as `path` expects it. Lines are 82 tiles wide, and letters extend 41
 * tiles beyond their box.
 */
const penWidth = 41;

/** Ten islands in the shape of letters. */
export function drawDyslexdria(): Drawing {
  const shore = new Coastline("dyslexdria", 9, 13, 75);
  const ranges = new Noise("dyslexdria ranges");
  // Computed once here, because `coast` needs all lines for every tile. A letter without an entry
  // in `glyphs` would fail at this point.
  const strokes = placedLetters.flatMap(({ letter, x, y, rotation, isMirrored }) => {
    const angle = (rotation * Math.PI) / 180;
    return glyphs[letter].map((line) =>
      line.map(([u, v]): Point => {
        // Measures from the middle of the box, (1, 1.5). The left edge, u = 0, becomes about -119,
        // or 119 when mirrored.
        const dx = (isMirrored ? 1 - u : u - 1) * 0.86 * letterSize;
        const dy = (v - 1.5) * letterSize;
        // The top of the first A is (0, -207) before its rotation by -7 degrees and lands near
        // (171, 125), left of its centre at 196. Negative rotations thus lean to the left.
        return [
          x + dx * Math.cos(angle) - dy * Math.sin(angle),
          y + dx * Math.sin(angle) + dy * Math.cos(angle),
        ];
      }),
    );
  });
  const world = growWorld({
    width,
    height,
    seed: "dyslexdria",
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      // The largest value belongs to the line in which the tile lies deepest, so crossing lines
      // merge and their order does not matter.
      const nearest = Math.max(...strokes.map((line) => path(wx, wy, line, penWidth)));
      return nearest + 0.6 * shore.detail(x, y);
    },
    uplift: (x, y) => 0.08 + ranges.ridges(x / 120, y / 120, 3) ** 2,
    levels: { plains: 0.68, highland: 0.24 },
  });
  return { world, nations: placeNations(world, nationPlans) };
}
