/*
 * Computes tiles cell by cell from modular arithmetic, with repeat lengths that divide the tile's
 * size so the edges meet. `honeycomb` is exported as a building block and returns a lookup
 * function, which `hexGrid` turns into outlines. Shapes that need symmetry add half a cell to
 * measure from cell centres.
 */
import { Tile } from "../Tile";

// Patterns of lines, squares, triangles and hexagons.

/**
 * A honeycomb with two hexagons per tile, at the corner and in the middle. The tile must be 1.73
 * times as high as wide. `reach` is a point's distance from the centre of its hexagon, up to half
 * the width of the tile at the border.
 */
export function honeycomb(tile: Tile) {
  // Directions of the six sides. The largest projection onto them is the distance in hexagon
  // terms, and the nearer centre wins. On a 14 by 24 tile, (7, 0) has 7 to the corner and 10.4 to
  // the middle, so its reach is 7; `hexGrid` with thickness 1.1 lights everything above 5.9.
  const sides = [0, 60, 120, 180, 240, 300].map((degrees) => (degrees * Math.PI) / 180);
  const reach = (x: number, y: number, centre: readonly [number, number]) => {
    const [dx, dy] = tile.offset(x, y, centre);
    return Math.max(...sides.map((side) => dx * Math.cos(side) + dy * Math.sin(side)));
  };
  return (x: number, y: number) => {
    const corner = reach(x, y, [0, 0]);
    const middle = reach(x, y, [tile.width / 2, tile.height / 2]);
    return { reach: Math.min(corner, middle), inMiddle: middle < corner };
  };
}

const hexGrid = (tile: Tile, thickness: number) => {
  const at = honeycomb(tile);
  return tile.fill((x, y) => at(x, y).reach > tile.width / 2 - thickness);
};

export const weaves: Record<string, Tile> = {
  hex_grid: hexGrid(new Tile(14, 24), 1.1),
  diagonal_stripes: new Tile(12, 12).fill((x, y) => (x + y) % 12 < 5),
  checker_elite: new Tile(16, 16).fill((x, y) => {
    // Comparisons bind tighter than `===`, so this asks whether both halves agree, which holds for
    // two opposite squares.
    const dark = x < 8 === y < 8;
    const [u, v] = [x % 8, y % 8];
    const inset = u > 1 && u < 6 && v > 1 && v < 6;
    const core = u > 2 && u < 5 && v > 2 && v < 5;
    // Dark squares are solid except for a one-cell ring around a 2 by 2 core; the others show just
    // that core.
    return dark ? !inset || core : core;
  }),
  dashed_lines: new Tile(20, 12).fill((x, y) =>
    y % 6 < 2 ? (x + (y < 6 ? 0 : 10)) % 20 < 12 : false,
  ),
  triangle_tiling: new Tile(16, 28).fill((x, y) => {
    const row = Math.floor(y / 14);
    const v = (y % 14) + 0.5;
    const u = (x + (row ? 8 : 0)) % 16;
    // The half width grows from the tip to 8 at a depth of 14. At the lowest row, v = 13.5 allows
    // 7.7, which lights all 16 cells.
    return Math.abs(u + 0.5 - 8) < v * (8 / 14);
  }),
  plasma_grid: new Tile(32, 32).fill((x, y) => {
    // The wave repeats after 32, the tile's size, so bent lines meet at the edges. It dips to -3,
    // hence the `+ 32` before each modulo.
    const bend = (t: number) => 3 * Math.sin((t / 16) * Math.PI);
    const u = (x + bend(y) + 32) % 16;
    const v = (y + bend(x) + 32) % 16;
    const node = Math.hypot(Math.min(u, 16 - u), Math.min(v, 16 - v)) < 3.6;
    return node || u < 1.6 || v < 1.6;
  }),
  mosaic_tiles: (() => {
    // Starts full and cuts the stones out. Sizes 4 and 9 on a grid of 5 leave one uncut cell
    // between neighbours as the joint.
    const tile = new Tile(40, 40).fill(() => true);
    // Each stone: left, top, width, height, and whether it has the first colour.
    const stones = [
      [0, 0, 9, 9, 1],
      [10, 0, 9, 4, 0],
      [10, 5, 4, 4, 1],
      [15, 5, 4, 4, 1],
      [20, 0, 4, 9, 1],
      [25, 0, 9, 9, 0],
      [35, 0, 4, 4, 1],
      [35, 5, 4, 4, 1],
      [0, 10, 4, 4, 1],
      [5, 10, 4, 9, 0],
      [0, 15, 4, 4, 1],
      [10, 10, 9, 9, 1],
      [20, 10, 9, 4, 1],
      [20, 15, 4, 4, 1],
      [25, 15, 4, 4, 0],
      [30, 10, 9, 9, 1],
      [0, 20, 9, 4, 1],
      [0, 25, 4, 4, 0],
      [5, 25, 4, 4, 1],
      [10, 20, 4, 9, 1],
      [15, 20, 4, 4, 1],
      [15, 25, 4, 4, 1],
      [20, 20, 9, 9, 1],
      [30, 20, 4, 4, 0],
      [35, 20, 4, 9, 1],
      [30, 25, 4, 4, 1],
      [0, 30, 9, 9, 1],
      [10, 30, 4, 4, 1],
      [15, 30, 4, 9, 0],
      [10, 35, 4, 4, 1],
      [20, 30, 4, 4, 1],
      [25, 30, 4, 4, 1],
      [20, 35, 9, 4, 1],
      [30, 30, 9, 9, 1],
    ];
    for (const [left, top, width, height, light] of stones) {
      tile.cut((x, y) => {
        if (x < left || y < top || x >= left + width || y >= top + height) return false;
        const core = x > left && y > top && x < left + width - 1 && y < top + height - 1;
        // A stone marked 1 is removed whole. One marked 0 loses just its outer ring, so a 9 by 9
        // stone keeps a 7 by 7 core.
        return light === 1 || !core;
      });
    }
    return tile;
  })(),
  geometric_art: new Tile(48, 48).fill((x, y) => {
    const [column, row] = [Math.floor(x / 16), Math.floor(y / 16)];
    const [u, v] = [(x % 16) + 0.5, (y % 16) + 0.5];
    // Picks a shape for each 16 by 16 field. Column 1 in row 2 gives 1 + 4 + 4 = 9, and 9 % 7 is
    // 2, the triangle.
    switch ((column + row * 2 + (row === 2 ? 4 : 0)) % 7) {
      case 0:
        return Math.hypot(u, v) < 15.5;
      case 1:
        return Math.hypot(u - 8, v - 8) < 7 && Math.hypot(u - 8, v - 8) > 3.5;
      case 2:
        return u + v < 16;
      case 3:
        return Math.hypot(16 - u, v) < 15.5 && Math.hypot(16 - u, v) > 7.5;
      case 4:
        return Math.floor(v / 4) % 2 === 0;
      case 5:
        return Math.hypot(u, 16 - v) < 15.5;
      default:
        return Math.abs(u - 8) + Math.abs(v - 8) < 7.5;
    }
  }),
};
