/*
 * Builds a table of finished tiles with natural motifs, computed once when the module loads. Some
 * entries decide each cell from a distance or height function, while others place text art, often
 * at two spots half a tile apart. Steps such as `add`, `stamp` and `path` change the tile in place
 * and can be chained, so later steps draw on what earlier ones left. Seeds are literals, so a new
 * seed or a changed order of random draws gives a different picture.
 */
import { Random } from "../../../Random";
import { borderDistance, hills, scattered } from "../chance";
import { mirrored, Tile } from "../Tile";

/**
 * A cell is on when its `border` value is below `width` at that same place. Passing `width` as a
 * function lets one tile mix hair cracks with broad ones, as `lava_cracks` does.
 */
const cracks = (
  tile: Tile,
  distance: number,
  seed: number,
  width: (x: number, y: number) => number,
) => {
  const border = borderDistance(tile, scattered(tile, distance, seed));
  return tile.fill((x, y) => border(x, y) < width(x, y));
};

/** Overlapping rows of round scales. `isOn` gets the place relative to the top of a scale. */
const scales = (
  tile: Tile,
  radius: number,
  isOn: (distance: number, dx: number, dy: number) => boolean,
) =>
  tile.fill((x, y) => {
    // The lowest scale at this place covers the others, so it comes first.
    for (let row = 0; row <= 2; row++) {
      const step = tile.height / 2;
      const top = Math.floor(y / step) - row;
      const dy = y + 0.5 - top * step;
      // Odd rows shift by half a tile. `top` can be negative, and -1 % 2 is -1 in JavaScript, so 2
      // is added before the second modulo to get 1.
      const shift = ((top % 2) + 2) % 2 === 0 ? 0 : tile.width / 2;
      const [dx] = tile.offset(x + 0.5, 0, [shift, 0]);
      const distance = Math.hypot(dx, dy);
      if (distance <= radius) return isOn(distance, dx, dy);
    }
    // Gaps that no scale reaches stay off. With a 20 by 18 tile and radius 10.4, cell (9, 8) is
    // 12.7 from its own row's centre and 17.5 from the next one up.
    return false;
  });

const rose = mirrored(`
  ....###
  ..##oo#
  .#oo###
  .#o#ooo
  #o#oo##
  #o#o#oo
  #o#o#o#
  #oo#o##
  .#oo#oo
  .##oo##
  ..#####
  .....##
`);

const petal = mirrored(`
  ........#
  .......##
  .......##
  ..##...##
  .####..##
  .#####.##
  ..#######
  ...###.oo
  .######oo
  #####.ooo
  .######oo
  ...###.oo
  ..#######
  .#####.##
  .####..##
  ..##...##
  .......##
  .......##
  ........#
`);

const cloud = [
  "........######..........",
  "......##......##........",
  ".....#...####...#.......",
  "....#...#....#...#......",
  "....#...#.##..#..#.####.",
  ".####...#..#..#..##....#",
  "#.......##.#..#........#",
  "#..##.....##.#....###..#",
  "#.#..#......#....#..#..#",
  "#.#.#............#.#..#.",
  "#..#.............#...#..",
  ".#...................#..",
  "..###################...",
];

const bolt = [
  "....###",
  "...###.",
  "..###..",
  ".######",
  "...###.",
  "..###..",
  ".###...",
  ".##....",
  "##.....",
  "#......",
];

const stormCloud = [
  ".....#####.......",
  "...#########.....",
  "..###########.##.",
  ".################",
  "#################",
  "#################",
  ".###############.",
];

const leaf = (tile: Tile, [cx, cy]: [number, number], lean: number) => {
  const long = 15;
  tile.add((x, y) => {
    const [dx, dy] = tile.offset(x, y, [cx, cy]);
    // Turns the offset by 45 degrees: `u` runs along the leaf and `v` across it. `lean` of 1 or -1
    // picks the diagonal, and dividing by the root of 2 keeps lengths in cells.
    const u = (dx + lean * dy) / Math.SQRT2;
    const v = (dx - lean * dy) / Math.SQRT2;
    // Half the leaf's width at `u`: 7.2 in the middle and 0 at both ends. The last factor makes
    // one end fuller, about 6.1 at u = -7.5 against 4.7 at 7.5.
    const half = 7.2 * (1 - (u / long) ** 2) * (1 - u / 60);
    if (Math.abs(u) > long || Math.abs(v) > half) return false;
    // Veins are left off: a midrib, and slanted side veins every 5 cells that stop 0.8 short of
    // the edge.
    const vein =
      Math.abs(v) < 0.75 ||
      (Math.abs(v) < half - 0.8 && (((u + Math.abs(v) * 0.9) % 5) + 5) % 5 < 1.15);
    return !vein;
  });
  return tile;
};

export const nature: Record<string, Tile> = {
  leaf_veins: leaf(leaf(new Tile(44, 44), [11, 11], 1), [33, 33], -1),
  cracked_earth: cracks(new Tile(64, 64), 11, 5, () => 1.5),
  lava_cracks: (() => {
    const tile = new Tile(64, 64);
    const heat = hills(tile, 5, 5, 11);
    // Squaring keeps most cracks thin and widens the hot ones sharply: heat 0 gives 0.9, 0.5 gives
    // about 2.3 and 1 gives 6.4.
    return cracks(tile, 13, 23, (x, y) => 0.9 + 5.5 * heat(x, y) ** 2);
  })(),
  water_ripples: (() => {
    const tile = new Tile(64, 64);
    const drops: [number, number, number][] = [
      [14, 16, 15],
      [46, 42, 19],
      [50, 10, 9],
      [16, 50, 10],
    ];
    return tile.fill((x, y) =>
      drops.some(([cx, cy, reach]) => {
        const [dx, dy] = tile.offset(x, y, [cx, cy]);
        // Stretching `dy` flattens the rings to 0.8 of their width. A ring starts every 5 units,
        // so a reach of 9 shows the centre spot and one ring.
        const distance = Math.hypot(dx, dy * 1.25);
        return distance < reach && distance % 5 < 1.7;
      }),
    );
  })(),
  cloud_swirl: new Tile(56, 36).halfDrop(cloud),
  dragon_scales: scales(
    new Tile(20, 18),
    10.4,
    (distance, dx, dy) => distance > 8.7 || (distance < 7.2 && dy > 1 && Math.abs(dx) < dy * 0.42),
  ),
  obsidian_tide: scales(new Tile(28, 16), 14.2, (distance) => distance % 4.8 > 2.6),
  ember_reef: (() => {
    const tile = new Tile(48, 48);
    const grow = (x: number, y: number, angle: number, length: number) => {
      // Ends the recursion. Lengths shrink 9, 6.48, 4.67, 3.36, and the next, 2.42, is dropped, so
      // each root gets four levels of branches. A factor of 1 or more would never stop.
      if (length < 2.5) return;
      const [tipX, tipY] = [x + Math.sin(angle) * length, y - Math.cos(angle) * length];
      tile.line([x, y], [tipX, tipY]);
      if (length > 4) tile.line([x + 1, y], [tipX + 1, tipY]);
      grow(tipX, tipY, angle - 0.5, length * 0.72);
      grow(tipX, tipY, angle + 0.55, length * 0.72);
    };
    grow(12, 26, 0, 9);
    // The same coral half a tile further on both axes, so its root lies below the 48 rows.
    grow(36, 50, 0, 9);
    const spark = [".#.", "###", ".#."];
    return tile.stamp(spark, 24, 34).stamp(spark, 0, 10).stamp(["#"], 30, 6).stamp(["#"], 20, 42);
  })(),
  rose_circuit: (() => {
    const tile = new Tile(44, 44).halfDrop(rose);
    const pad = ["###", "#o#", "###"];
    tile
      .path([
        [7, 0],
        [13, 0],
        [18, 5],
        [18, 9],
      ])
      .path(
        [
          [37, 22],
          [37, 17],
          [29, 17],
        ].map(([x, y]) => [x, y - 9] as const),
      );
    tile
      .path([
        [-7, 2],
        [-12, 2],
        [-16, 6],
        [-16, 14],
      ])
      .path([
        [15, 22],
        [8, 22],
        [4, 26],
        [4, 34],
      ])
      .path([
        [0, 7],
        [0, 12],
        [6, 18],
      ]);
    return tile
      .stamp(pad, 18, 10)
      .stamp(pad, 28, 8)
      .stamp(pad, 28, 15)
      .stamp(pad, 4, 34)
      .stamp(pad, 7, 18);
  })(),
  toxic_bloom: new Tile(44, 44)
    .halfDrop(petal)
    .stamp(["##", "##"], 22, 1)
    .stamp(["##", "##"], 1, 22)
    .stamp(["#"], 26, 5)
    .stamp(["#"], 5, 26),
  storm_cell: (() => {
    const tile = new Tile(44, 48);
    const rain = (x: number, y: number) => tile.line([x, y], [x - 2, y + 4]);
    // The second cloud sits half of 44 by 48 away, which staggers the storms.
    for (const [x, y] of [
      [0, 0],
      [22, 24],
    ]) {
      tile.stamp(stormCloud, x, y).stamp(bolt, x, y + 10);
      rain(x - 5, y + 6);
      rain(x + 7, y + 6);
      rain(x - 8, y + 11);
      rain(x + 5, y + 13);
    }
    return tile;
  })(),
  pixel_noise_controlled: (() => {
    // Random cells with a minimum distance: spread evenly, but without a visible grid.
    const tile = new Tile(32, 32);
    for (const [x, y] of scattered(tile, 2.2, 3)) tile.set(x, y);
    const random = new Random(9);
    // The draw stands after `&&`, so a random number is used up just for cells with a lit left
    // neighbour. Swapping the two would change which cells grow.
    return tile.add((x, y) => tile.isOn(x - 1, y) && random.next() < 0.35);
  })(),
};
