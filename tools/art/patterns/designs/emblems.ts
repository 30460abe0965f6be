/*
 * Builds a table of two-colour pattern tiles from text drawings and from geometry. The text
 * drawings are stamped onto a tile, while the helpers ring, disc, rays and spiral test every cell
 * by its distance or angle from a centre and add the cells that match. Tiles are changed in place,
 * so the order of steps decides what covers what: fill replaces everything, add only turns cells
 * on, cut only turns them off. Distances and positions wrap around at the edges, so a drawing at
 * the corner [0, 0] continues on all four sides. The whole table is computed when the module
 * loads.
 */
import { Random } from "../../../Random";
import { mirrored, Tile } from "../Tile";
import { honeycomb } from "./weaves";

type Point = [x: number, y: number];

/**
 * The middle column is not repeated, so 7 characters give a crown 13 cells wide. "o" turns cells
 * off even on a filled ground.
 */
const crown = mirrored(`
  #.....#
  #..#..#
  ##.#.##
  #######
  #o##o##
  #######
`);

const lily = mirrored(`
  .......#
  ......##
  ......##
  .###..##
  ##.##.##
  #...#.##
  ....####
  ..######
  ...#####
  ......##
  .....#.#
  ....#..#
  .......#
`);

/**
 * Stands in the spaces between the lilies of royal_pattern. It becomes 21 cells wide and 9 high.
 */
const scroll = mirrored(`
  ..........#
  ...###...##
  ..#...#.#.#
  .#..#..#..#
  .#.#.#.#..#
  .#..##.#..#
  ..#...#..##
  ...###..#.#
  ......##..#
`);

const eye = mirrored(`
  .............#
  ...#....#....#
  ....#...#....#
  .............o
  ........######
  .....####.....
  ...###....####
  ..##....######
  .##....####o##
  ##.....###oo##
  #......###oo##
  ##.....###oo##
  .##....####o##
  ..##....######
  ...###....####
  .....####.....
  ........######
`);

const emerald = mirrored(`
  ...######
  ..##ooooo
  .##o#oooo
  ##ooo####
  #ooo#####
  #ooo#####
  #ooo#####
  #ooo#####
  #ooo#####
  #ooo#####
  #ooo#####
  ##ooo####
  .##o#oooo
  ..##ooooo
  ...######
`);

const leafyCrown = mirrored(`
  .........#
  ........##
  ..#....###
  .##...##.#
  ###..##.##
  #.##.#.##.
  ##.###.#.#
  .##.######
  ..########
  ..#o##o##o
  ..########
`);

/**
 * With 12 rows there is no middle row: a stamp at y covers y - 6 to y + 5.
 */
const relic = mirrored(`
  ..####
  .##..#
  .#....
  .##...
  ..##.#
  ######
  #####.
  ...###
  ....##
  ....##
  ....##
  ...###
`);

/**
 * `width` reaches to both sides of the radius, so 0.8 gives a line about 1.6 cells thick.
 */
const ring = (tile: Tile, centre: Point, radius: number, width = 0.8) =>
  tile.add((x, y) => Math.abs(tile.distance(x, y, centre) - radius) < width);

/**
 * The edge is included: a radius of 2 around a whole cell turns on 13 cells.
 */
const disc = (tile: Tile, centre: Point, radius: number) =>
  tile.add((x, y) => tile.distance(x, y, centre) <= radius);

/** Rays around a centre. `share` is the part of the circle that they fill; `taper` 1 is pointed. */
const rays = (
  tile: Tile,
  centre: Point,
  count: number,
  from: number,
  to: number,
  share = 0.5,
  taper = 0,
) =>
  tile.add((x, y) => {
    const [dx, dy] = tile.offset(x, y, centre);
    const distance = Math.hypot(dx, dy);
    // The place within one of `count` equal sectors, from 0 to 1, with the ray at 0.5. The angle
    // is 0 at the top and grows clockwise. Adding `count` keeps the value positive before the
    // remainder is taken. With 8 rays, straight up gives 8.5 % 1 = 0.5, the middle of a ray, and
    // 22.5 degrees gives 0, the middle of a gap. `count` must be whole, or a seam appears where
    // the angle jumps.
    const turn = ((Math.atan2(dx, -dy) / (2 * Math.PI)) * count + count + 0.5) % 1;
    // The filled share shrinks from `share` at `from` to share * (1 - taper) at `to`. For
    // suncore_dynasty it goes from 0.55 to about 0.14.
    const width = share * (1 - (taper * (distance - from)) / (to - from));
    return distance >= from && distance <= to && Math.abs(turn - 0.5) < width / 2;
  });

const spiral = (tile: Tile, centre: Point, arms: number, reach: number, tightness: number) =>
  tile.add((x, y) => {
    const [dx, dy] = tile.offset(x, y, centre);
    const distance = Math.hypot(dx, dy);
    const turn = Math.atan2(dy, dx) / (2 * Math.PI);
    // The logarithm turns the arms further the farther out they are, which bends them. The 1.5
    // avoids the logarithm of 0 at the centre, and the second remainder brings negative values
    // into 0 to 1. `arms` must be whole so that the arms join where the angle jumps.
    const phase = (((turn * arms - Math.log(distance + 1.5) * tightness) % 1) + 1) % 1;
    // A solid core of radius 2.4, then arms whose share falls from 0.42 towards about 0.11 at
    // `reach`.
    return distance < reach && (distance < 2.4 || phase < 0.42 * (1 - distance / (reach * 1.35)));
  });

/**
 * The counterpart of halfDrop for drawings made by code: once at the corner and once in the
 * middle. What `draw` returns is ignored, because it works on the tile itself.
 */
const both = (tile: Tile, draw: (centre: Point) => unknown) => {
  draw([0, 0]);
  draw([tile.width / 2, tile.height / 2]);
  return tile;
};

/** A maze in which all places are connected, and which continues at the opposite edge. */
const maze = (columns: number, rows: number, seed: number) => {
  // Each room takes 4 by 4 cells: a wall along its top and left side and a floor of 3 by 3. The
  // walls at the right and the bottom belong to the next rooms. All walls stand at first, and the
  // walk below opens some of them.
  const tile = new Tile(columns * 4, rows * 4).fill((x, y) => x % 4 === 0 || y % 4 === 0);
  const random = new Random(seed);
  const seen = new Set(["0,0"]);
  const trail: Point[] = [[0, 0]];
  // A walk that goes to a random unseen neighbour and steps back at dead ends. Each room enters
  // the trail once, so the loop ends, and it ends only when every room has been reached.
  while (trail.length > 0) {
    const [column, row] = trail[trail.length - 1];
    const directions = (
      [
        [1, 0],
        [-1, 0],
        [0, 1],
        [0, -1],
      ] as Point[]
    )
      .map(([dx, dy]) => ({
        dx,
        dy,
        next: [(column + dx + columns) % columns, (row + dy + rows) % rows] as Point,
      }))
      .filter(({ next }) => !seen.has(next.join()));
    if (directions.length === 0) {
      trail.pop();
      continue;
    }
    const { dx, dy, next } = directions[random.below(directions.length)];
    // Opens the three cells between two wall corners. From the last of 11 columns to the right, x
    // is 44, which the tile wraps to 0, the left wall of column 0. That is how the maze passes
    // over the edge.
    for (const step of [1, 2, 3]) {
      if (dx !== 0) tile.set(column * 4 + (dx > 0 ? 4 : 0), row * 4 + step, false);
      else tile.set(column * 4 + step, row * 4 + (dy > 0 ? 4 : 0), false);
    }
    seen.add(next.join());
    trail.push(next);
  }
  return tile;
};

/**
 * Nine signs of 7 by 7 cells, for the 3 by 3 fields of ancient_symbols. A tenth would wrap around
 * onto the first row.
 */
const glyphs = [
  ["..###..", ".#...#.", ".#...#.", "..###..", "#######", "...#...", "...#..."],
  ["#######", "#.....#", "#.###.#", "#.#.#.#", "#.#...#", "#.#####", "#......"],
  ["...#...", "..#.#..", ".#...#.", "#######", ".#...#.", "..#.#..", "...#..."],
  ["#..#..#", "#..#..#", ".#.#.#.", "..###..", "...#...", "...#...", "..###.."],
  [".#####.", "#.....#", "#..#..#", "#.###.#", "#..#..#", "#.....#", ".#####."],
  ["##...##", ".##.##.", "..###..", "...#...", "..###..", ".##.##.", "##...##"],
  ["#......", "##.....", "#.#.###", "#..##.#", "#...###", "#......", "#######"],
  [".##.##.", "#..#..#", "#.....#", ".#...#.", "..#.#..", "...#...", ".#####."],
  ["...#...", "..###..", ".#.#.#.", "...#...", "...#...", "#..#..#", ".#####."],
];

export const emblems: Record<string, Tile> = {
  royal_vault: (() => {
    // The bands along the top and left edge also close the neighbouring tiles. The free area runs
    // from 5 to 39, so its middle is 22, the centre of everything below.
    const tile = new Tile(40, 40).fill((x, y) => x < 2 || y < 2 || x === 4 || y === 4);
    ring(tile, [22, 22], 14, 1.1);
    ring(tile, [22, 22], 10.5, 0.6);
    rays(tile, [22, 22], 8, 10, 14, 0.16);
    return tile
      .stamp(["..###..", ".#####.", ".#####.", "..###..", "..###..", ".#####.", ".#####."], 22, 22)
      .stamp(["####", "####", "####", "####"], 3, 3);
  })(),
  crystal_maze: maze(11, 11, 7),
  sunset_frontier: (() => {
    const tile = new Tile(44, 32);
    tile.add((x, y) => {
      const [dx, dy] = tile.offset(x, y, [22, 18]);
      // The upper half of a disc. The last condition leaves out the rows 5 and 2 above the base as
      // stripes.
      return dy <= 0 && Math.hypot(dx, dy) < 12 && !(dy > -8 && (dy + 20) % 3 < 1);
    });
    rays(tile, [22, 18], 20, 14, 17, 0.35);
    // Removes the lower rays, and must come before the hills, which lie in the same rows.
    tile.cut((_, y) => y > 18);
    return tile.add((x, y) => {
      // Two zigzag lines with periods of 22 and 11 cells. Both divide the width of 44, so the
      // ridge meets itself at the edge.
      const ridge =
        21 + Math.abs(((x + 6) % 22) - 11) * 0.55 + Math.abs(((x + 2) % 11) - 5.5) * 0.4;
      return (
        (y > ridge - 1 && y < ridge + 1) || (y > ridge + 3 && (y + (x >> 1)) % 4 === 0 && y < 31)
      );
    });
  })(),
  aurora_forge: (() => {
    const tile = new Tile(48, 44);
    // The northern lights above, and an anvil with sparks below.
    tile.fill((x, y) => {
      // The periods are 48 and 16 cells, which both fit the width of 48.
      const sway = 3 * Math.sin((x / 24) * Math.PI) + 1.6 * Math.sin((x / 8) * Math.PI);
      const depth = y - 4 - sway;
      return depth > 0 && depth < 14 && (x % 3 === 0 || depth < 2) && (depth < 9 || x % 6 === 0);
    });
    const anvil = [
      "###############..",
      "##############...",
      "..##########.....",
      ".....######......",
      "......####.......",
      ".....######......",
      "...##########....",
    ];
    return tile
      .stamp(anvil, 24, 36)
      .stamp(["#.#", ".#.", "#.#"], 24, 27)
      .stamp(["#"], 16, 28)
      .stamp(["#"], 33, 27)
      .stamp(["##"], 4, 33)
      .stamp(["#"], 43, 38)
      .stamp(["#"], 8, 40);
  })(),
  void_storm: (() => {
    const tile = new Tile(56, 56);
    return both(tile, (centre) => spiral(tile, centre, 5, 21, 1.5));
  })(),
  emerald_empire: new Tile(40, 36)
    .halfDrop(emerald)
    .stamp([".#.", "###", ".#."], 20, 0)
    .stamp([".#.", "###", ".#."], 0, 18),
  saffron_sigil: (() => {
    const tile = new Tile(44, 44);
    return both(tile, (centre) => {
      ring(tile, centre, 12.5);
      ring(tile, centre, 9.6, 0.5);
      // Corners of a triangle that points up, a third of a turn apart. The path repeats the first
      // corner to close it, and the second path is the same triangle upside down, which makes a
      // six-pointed star.
      const corners = [0, 1, 2].map(
        (i) =>
          [
            centre[0] + 9.4 * Math.sin((i * 2 * Math.PI) / 3),
            centre[1] - 9.4 * Math.cos((i * 2 * Math.PI) / 3),
          ] as Point,
      );
      tile.path([...corners, corners[0]]);
      tile.path([...corners, corners[0]].map(([x, y]) => [x, 2 * centre[1] - y] as Point));
      disc(tile, centre, 2);
    });
  })(),
  sandstorm_relic: (() => {
    const tile = new Tile(44, 40).fill((x, y) => {
      const wave = 2.4 * Math.sin((x / 22) * Math.PI * 2) + 1.2 * Math.sin((x / 11) * Math.PI * 2);
      // Adding 40 keeps the value positive, since the wave stays above -3.6. Lines are 5 rows
      // apart and the height of 40 is a multiple of that, so they continue in the next tile.
      return (y + wave + 40) % 5 < 1.2;
    });
    for (const centre of [
      [11, 10],
      [33, 30],
    ] as Point[]) {
      // Clears a round place first, because the dots of the relic would leave the wave lines
      // visible.
      tile.cut((x, y) => tile.distance(x, y, centre) < 9.5);
      tile.stamp(relic, ...centre);
    }
    return tile;
  })(),
  moss_crown: new Tile(48, 32)
    .halfDrop(leafyCrown)
    .stamp([".#.", "###", ".#."], 24, 1)
    .stamp([".#.", "###", ".#."], 0, 17),
  frostbite_hex: (() => {
    const tile = new Tile(30, 52);
    const at = honeycomb(tile);
    // Replaces all cells, so it has to run before the flakes are drawn.
    tile.fill((x, y) => at(x, y).reach > 14);
    return both(tile, (centre) => {
      // Six arms, 60 degrees apart and 9 cells long. From 5.5 cells out, two branches of 3.2 cells
      // leave each arm, turned by 0.8 radians to either side.
      for (let arm = 0; arm < 6; arm++) {
        const direction = (length: number, turn = 0): Point => [
          Math.sin((arm * Math.PI) / 3 + turn) * length,
          -Math.cos((arm * Math.PI) / 3 + turn) * length,
        ];
        const [tx, ty] = direction(9);
        const [mx, my] = direction(5.5);
        tile.line(centre, [centre[0] + tx, centre[1] + ty]);
        for (const turn of [0.8, -0.8]) {
          const [bx, by] = direction(3.2, turn);
          tile.line([centre[0] + mx, centre[1] + my], [centre[0] + mx + bx, centre[1] + my + by]);
        }
      }
    });
  })(),
  suncore_dynasty: (() => {
    const tile = new Tile(44, 44);
    return both(tile, (centre) => {
      disc(tile, centre, 4.6);
      ring(tile, centre, 7.2, 0.6);
      rays(tile, centre, 12, 9, 14, 0.55, 0.75);
    });
  })(),
  royal_pattern: new Tile(44, 44).halfDrop(lily).stamp(scroll, 22, 3).stamp(scroll, 0, 25),
  ancient_symbols: (() => {
    const tile = new Tile(33, 33);
    glyphs.forEach((glyph, i) => {
      // Fields are 11 cells wide, so a sign of 7 centred on 5 leaves 2 free cells on each side.
      tile.stamp(glyph, (i % 3) * 11 + 5, Math.floor(i / 3) * 11 + 5);
    });
    return tile;
  })(),
  tribal_lines: new Tile(24, 40).fill((x, y) => {
    // The distance from the middle of a 12-cell column: 0 at x 6 and 6 at x 0. It makes the bands
    // below symmetric.
    const fold = Math.abs((x % 12) - 6);
    if (y < 2 || (y >= 18 && y < 20)) return true;
    if (y < 11) return (y - 3 + fold) % 8 < 3 && y > 2;
    if (y < 18) return Math.abs(y - 14) + Math.abs(fold - 3) < 3.4;
    // A diamond of the steps 0 to 5 around row 25, with step 3 left empty as a ring.
    if (y < 30) return Math.abs(y - 25) + fold < 5.5 && Math.abs(y - 25) + fold !== 3;
    if (y < 32) return y === 31;
    // A triangle that starts with one cell in row 33 and grows by one cell on each side per row.
    return y > 32 && y < 39 && y - 33 >= fold;
  }),
  nova_pulse: (() => {
    const tile = new Tile(48, 48);
    return both(tile, (centre) => {
      rays(tile, centre, 4, 0, 16, 0.34, 1);
      rays(tile, centre, 8, 0, 9, 0.4, 1);
      ring(tile, centre, 11.5, 0.6);
    });
  })(),
  prism_burst: (() => {
    const tile = new Tile(48, 44);
    for (const [x, y] of [
      [12, 11],
      [36, 33],
    ] as Point[]) {
      tile.path([
        [x, y - 8],
        [x + 9, y + 7],
        [x - 9, y + 7],
        [x, y - 8],
      ]);
      tile.path([
        [x, y - 6],
        [x + 7, y + 6],
        [x - 7, y + 6],
        [x, y - 6],
      ]);
      tile.line([x - 19, y + 3], [x - 5, y]);
      // Four rays fan out: they start within about two rows of each other and end 4 rows apart.
      for (const fall of [-4, 0, 4, 8]) tile.line([x + 5, y + 1 + fall / 8], [x + 17, y + fall]);
    }
    return tile;
  })(),
  galactic_spiral: (() => {
    const tile = new Tile(60, 60);
    both(tile, (centre) => spiral(tile, centre, 2, 19, 1.05));
    return tile
      .stamp([".#.", "###", ".#."], 30, 3)
      .stamp(["#"], 24, 8)
      .stamp(["#"], 37, 58)
      .stamp([".#.", "###", ".#."], 3, 30)
      .stamp(["#"], 8, 24)
      .stamp(["#"], 57, 36);
  })(),
  chrono_dial: (() => {
    const tile = new Tile(44, 44);
    return both(tile, (centre) => {
      ring(tile, centre, 13.5, 0.9);
      rays(tile, centre, 12, 9.5, 11.8, 0.2);
      disc(tile, centre, 1.2);
      const [x, y] = centre;
      // The short hand points right on the dial at the corner and left on the one in the middle,
      // so the two differ.
      tile.line([x, y], [x, y - 8]).line([x, y], [x + (x === 0 ? 5 : -5), y + 3]);
    });
  })(),
  eclipse_ring: (() => {
    const tile = new Tile(44, 44);
    return both(tile, (centre) => {
      disc(tile, centre, 12.4);
      // The cut circle is moved up and to the right, so the remaining ring is thickest at the
      // lower left.
      tile.cut((x, y) => tile.distance(x, y, [centre[0] + 1.8, centre[1] - 1.8]) < 9.6);
      rays(tile, centre, 16, 14, 16.2, 0.22);
    });
  })(),
  honeycomb_royale: (() => {
    const tile = new Tile(26, 45);
    const at = honeycomb(tile);
    tile.fill((x, y) => {
      const { reach, inMiddle } = at(x, y);
      return reach > 12 || (inMiddle && reach < 10.4);
    });
    // Swaps the marks to cut the crown out of a filled cell. The "o" must be replaced first, or
    // the new ones would become dots as well.
    const cutOut = crown.map((row) => row.replaceAll("o", ".").replaceAll("#", "o"));
    return tile.stamp(crown, 0, 0).stamp(cutOut, 13, 22);
  })(),
  abyssal_eye: new Tile(52, 40).halfDrop(eye),
};
