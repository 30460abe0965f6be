/*
 * Fills a table of tiles, from computed chevrons to emblems drawn as text. Symmetric emblems are
 * written as half a drawing and passed through `mirrored`, while `crown` is written in full. Most
 * entries hand one emblem to `halfDrop`; the last two combine several layers, where the order of
 * the steps decides what stays visible.
 */
import { mirrored, Tile } from "../Tile";

// The ten patterns of the series "Vorhelm", from simple stripes to a helmet with a crown.

const helm = mirrored(`
  .....##
  ...####
  ..#####
  .######
  .######
  .#ooooo
  .####oo
  .####o#
  .##o#o#
  .####o#
  ..#o#o#
  ..#####
  ...####
  ....###
`);

const shield = mirrored(`
  #######
  #oooooo
  #o####o
  #o####o
  #o####o
  #oooooo
  #o####o
  #o####o
  .#o###o
  .#oo##o
  ..#oo#o
  ...#ooo
  ....#oo
  .....##
`);

const swords = mirrored(`
  ##.......
  ###......
  .###.....
  ..###....
  ...###...
  ....###..
  .....###.
  ......###
  .......##
  .#....###
  .##..###.
  ..#####..
  ...###...
  ..#####..
  .##...#..
  ##.......
`);

const wingedHelm = mirrored(`
  #............
  ##.........##
  ###......####
  .###....#####
  ####...######
  .####..######
  ..####.#ooooo
  .#####.####oo
  ..####.####o#
  ...###.##o#o#
  ....##.####o#
  ........#o#o#
  ........#####
  .........####
`);

const axe = mirrored(`
  ...##...#
  ..###..##
  .####.###
  .########
  #########
  #########
  #########
  .########
  .####.###
  ..###..##
  ...##..##
  .......##
  .......##
  .......##
  .......##
  ......###
`);

const tower = mirrored(`
  ##..##..#
  ##..##..#
  #########
  .########
  ..#######
  ..####ooo
  ..####ooo
  ..#######
  ..#######
  ..#######
  ..####ooo
  ..###oooo
  ..###oooo
  .####oooo
  #####oooo
`);

const crown = [
  "#..#..#..#..#",
  "#..#.###.#..#",
  "##.#######.##",
  "#############",
  "#o##o###o##o#",
  "#############",
];

/**
 * The blank row separates crown and helmet and is 13 cells wide, like the rows of `crown`.
 */
const crownedHelm = [...crown, ".............", ...helm];

const laurel = mirrored(`
  ....##.........
  ...##..........
  ..##.##........
  ..#.##.........
  .##.#..........
  .#.###.........
  ##.##..........
  #.##...........
  ##.###.........
  #.###..........
  ##.#...........
  #..###.........
  ##..##.........
  .##..##........
  .###..##.......
  ...##..###.....
  ...####.####..#
  .....####..####
  ........####.##
  ..........#####
`);

const chevrons = (tile: Tile, starts: readonly number[], thickness: number) =>
  tile.fill((x, y) => {
    // Cells of equal `level` form a V with its point at the middle column. Both side edges are
    // equally far from that column, so the stripes join sideways. `level` stays below the height,
    // so a stripe with `start + thickness` beyond it would be cut off.
    const level = (y + Math.abs(x - tile.width / 2) + tile.height) % tile.height;
    return starts.some((start) => level >= start && level < start + thickness);
  });

const lattice = (tile: Tile) => {
  const { width, height } = tile;
  return tile.add((x, y) => {
    // Both values are 0 on a diagonal and grow in steps of 1/56 on a 56 by 56 tile. The limit of
    // 1.01/56 takes in steps 0 and 1, so lines are two cells thick. The `+ 1` below keeps `across`
    // from going negative.
    const along = (x / width + y / height) % 1;
    const across = (x / width - y / height + 1) % 1;
    return along < 1.01 / height || across < 1.01 / height;
  });
};

export const vorhelm: Record<string, Tile> = {
  vorhelm_elite_01: chevrons(new Tile(16, 12), [0], 4),
  vorhelm_elite_02: chevrons(new Tile(20, 16), [0, 5], 3),
  vorhelm_elite_03: new Tile(32, 32).halfDrop(shield),
  vorhelm_elite_04: new Tile(30, 32).halfDrop(helm),
  vorhelm_elite_05: new Tile(38, 36).halfDrop(swords),
  vorhelm_elite_06: new Tile(50, 32).halfDrop(wingedHelm),
  vorhelm_elite_07: new Tile(38, 38).halfDrop(axe),
  vorhelm_elite_08: new Tile(36, 34).halfDrop(tower),
  vorhelm_elite_09: (() => {
    const tile = lattice(new Tile(56, 56));
    const near = (x: number, y: number) =>
      Math.min(tile.distance(x, y, [0, 0]), tile.distance(x, y, [28, 28])) < 15;
    // The lattice lines cross at (0, 0) and (28, 28), so a disc of radius 15 is cleared there
    // first. Cutting after `halfDrop` would remove parts of the emblems too.
    return tile.cut(near).halfDrop(crownedHelm);
  })(),
  vorhelm_elite_10: new Tile(64, 60)
    .halfDrop(laurel)
    .stamp(helm, 0, -1)
    .stamp(helm, 32, 29)
    .stamp(crown, 0, -15)
    .stamp(crown, 32, 15),
};
