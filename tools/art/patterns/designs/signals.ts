/*
 * Builds a table of finished tiles at load time, mixing drawn parts with computed fields. Traces
 * are laid first and pads stamped over their ends, so that order matters. Many coordinates run
 * past the tile's edge on purpose, since a motif has to carry on into the next repeat. The random
 * entries draw from one seeded generator each, so an added or removed draw alters everything after
 * it.
 */
import { Random } from "../../../Random";
import { hills } from "../chance";
import { mirrored, Tile } from "../Tile";

// Patterns of electronics and weapons.

const chip = [
  "..#.#.#.#.#..",
  "..#.#.#.#.#..",
  "#############",
  "..#ooooooo#..",
  "###o#####o###",
  "..#o#ooo#o#..",
  "###o#o#o#o###",
  "..#o#ooo#o#..",
  "###o#####o###",
  "..#ooooooo#..",
  "#############",
  "..#.#.#.#.#..",
  "..#.#.#.#.#..",
];

const pad = [".##.", "#oo#", "#oo#", ".##."];

const digits = [
  [".#.", "#.#", "#.#", "#.#", ".#."],
  [".#.", "##.", ".#.", ".#.", "###"],
];

export const signals: Record<string, Tile> = {
  circuit_paths: (() => {
    const tile = new Tile(48, 48);
    tile.path([
      [2, 6],
      [14, 6],
      [20, 12],
      [20, 22],
    ]);
    tile.path([
      [8, 14],
      [8, 24],
      [14, 30],
      [30, 30],
      [36, 36],
      [36, 46],
    ]);
    tile.path([
      [28, 4],
      [28, 16],
      [34, 22],
      [46, 22],
      [50, 26],
      [50, 38],
    ]);
    tile.path([
      [44, 6],
      [38, 6],
      [38, 12],
    ]);
    // This trace ends at (28, 52), exactly one tile height below (28, 4), where the third trace
    // starts. The two join across the edge, which is why neither of those ends gets a pad.
    tile.path([
      [14, 40],
      [24, 40],
      [28, 44],
      [28, 52],
    ]);
    for (const [x, y] of [
      [2, 6],
      [20, 23],
      [8, 13],
      [36, 47],
      [38, 13],
      [45, 6],
      [13, 40],
      [50, 39],
    ])
      tile.stamp(pad, x + 1, y + 1);
    return tile;
  })(),
  microchip_layout: (() => {
    const tile = new Tile(36, 36).stamp(chip, 9, 9).stamp(chip, 27, 27);
    tile
      .path([
        [15, 9],
        [22, 9],
        [27, 14],
        [27, 20],
      ])
      .path([
        [33, 27],
        [40, 27],
        [45, 32],
        [45, 38],
      ]);
    return tile.stamp(pad, 27, 6).stamp(pad, 9, 27);
  })(),
  data_stream: (() => {
    const tile = new Tile(40, 48);
    const random = new Random(4);
    for (let column = 0; column < 8; column++) {
      const length = 3 + random.below(4);
      const start = random.below(8);
      // Slots are 6 high, eight to a column. A run may pass the bottom: start 7 with length 6
      // reaches y = 74, which is 26 in the next repeat.
      for (let i = 0; i < length; i++)
        tile.stamp(digits[random.next() < 0.5 ? 0 : 1], column * 5 + 1, (start + i) * 6 + 2);
    }
    return tile;
  })(),
  glitch_blocks: (() => {
    const tile = new Tile(48, 40);
    const random = new Random(12);
    let y = 0;
    while (y < 40) {
      const height = [1, 2, 2, 3, 4][random.below(5)];
      let x = random.below(16);
      // The walk covers one tile width from a random start, so the seam between last and first
      // block falls elsewhere in each band.
      const end = x + 48;
      while (x < end) {
        const width = 2 + random.below(10);
        if (random.next() < 0.42) {
          const [left, top] = [x, y];
          // Both limits stop overlaps across the edge: a block is cut at `end`, where the band
          // began, and at row 40, where the top band starts again.
          for (let dy = 0; dy < height && top + dy < 40; dy++)
            for (let dx = 0; dx < width && left + dx < end; dx++) tile.set(left + dx, top + dy);
        }
        // Skipped blocks advance `x` too, which leaves the wider gaps.
        x += width + 2;
      }
      y += height + (random.next() < 0.5 ? 1 : 0);
    }
    return tile;
  })(),
  arctic_signal: (() => {
    const tile = new Tile(40, 44);
    const mast = ["..#..", "..#..", ".###.", ".#.#.", ".###.", "#...#", "#####"];
    for (const centre of [
      [10, 16],
      [30, 38],
    ] as const) {
      // Draws three arcs, each about 1.8 cells thick, in a fan above the centre. `dy` is negative
      // upwards, so the fan opens slightly more than 45 degrees to either side.
      tile.add((x, y) => {
        const [dx, dy] = tile.offset(x, y, centre);
        const distance = Math.hypot(dx, dy);
        return (
          dy < 0 &&
          Math.abs(dx) < -dy * 1.1 &&
          [5, 9, 13].some((ring) => Math.abs(distance - ring) < 0.9)
        );
      });
      tile.stamp(mast, centre[0], centre[1] + 3);
    }
    const flake = ["#.#.#", ".###.", "#####", ".###.", "#.#.#"];
    return tile.stamp(flake, 30, 12).stamp(flake, 10, 34);
  })(),
  midnight_neon: (() => {
    // Towers of one long street, each with its width, height and kind of windows.
    const tile = new Tile(60, 36);
    // Each left edge is the previous left plus width plus 1, leaving one dark column between
    // towers. The last ends at column 58, so column 59 keeps that gap towards the first tower of
    // the next repeat.
    const towers = [
      [0, 8, 20, 0],
      [9, 6, 27, 1],
      [16, 10, 15, 2],
      [27, 7, 24, 0],
      [35, 5, 31, 1],
      [41, 11, 18, 2],
      [53, 6, 25, 1],
    ];
    for (const [left, width, height, kind] of towers) {
      tile.add((x, y) => {
        // Position inside the tower, with `v` counted down from the roof. The tests below go from
        // outline to a dark row under the roof and then to windows, so their order matters.
        const [u, v] = [x - left, y - (36 - height)];
        if (u < 0 || u >= width || v < 0) return false;
        if (u === 0 || u === width - 1 || v === 0) return true;
        if (v < 2) return false;
        if (kind === 0) return u % 3 !== 1 && v % 4 < 2 && u < width - 2 && u > 1;
        if (kind === 1) return v % 3 === 0 && u > 1 && u < width - 2;
        return u % 2 === 0 && v % 5 < 3 && u > 1 && u < width - 2;
      });
    }
    // Antennas that end on the roofs of the towers at 35 (36 - 31 = 5) and 9 (36 - 27 = 9).
    tile.line([37, 1], [37, 5]).line([11, 5], [11, 9]);
    return tile;
  })(),
  cobalt_barrage: (() => {
    const bomb = mirrored(`
      #..#
      #..#
      ##.#
      .###
      ..##
      .###
      ####
      ####
      ####
      ####
      ####
      .###
      .###
      ..##
    `);
    const tile = new Tile(36, 48);
    // Steps of a third of the tile on both axes, so the diagonal of bombs continues evenly into
    // the next repeat.
    for (const [x, y] of [
      [6, 10],
      [18, 26],
      [30, 42],
    ]) {
      tile
        .stamp(bomb, x, y)
        .line([x, y - 17], [x, y - 10])
        .line([x - 3, y - 14], [x - 3, y - 10])
        .line([x + 3, y - 13], [x + 3, y - 10]);
    }
    return tile;
  })(),
  chromatic_flux: (() => {
    const tile = new Tile(64, 64);
    const height = hills(tile, 4, 4, 31);
    // `y / 16` adds exactly 4 over the 64 rows, and `% 1` drops whole numbers, so the bands meet
    // at the top and bottom edge. A divisor that does not divide 64 would leave a seam.
    return tile.fill((x, y) => (height(x, y) * 9 + y / 16) % 1 < 0.42);
  })(),
  plasma_storm: (() => {
    const tile = new Tile(64, 64);
    const height = hills(tile, 5, 5, 8);
    const fine = hills(tile, 16, 16, 21);
    // Lights fractions between 0.37 and 0.63, which gives thin contour lines. Height 0.35 and fine
    // 0.1 sum to 1.49, 0.01 from the middle, so the cell is on.
    return tile.fill((x, y) => Math.abs(((height(x, y) * 4 + fine(x, y) * 0.9) % 1) - 0.5) < 0.13);
  })(),
};
