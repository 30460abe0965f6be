/*
 * Paints small pictures of buildings, 20 by 20 pixels each, while the module loads, and exports
 * them by name. `building` makes a canvas, lets a callback paint on it, and adds the outline once
 * the picture is complete. The callbacks draw blocks, colour single pixels of their walls through
 * `wallSpot`, and add details at fixed positions on the canvas. Later pixels cover earlier ones,
 * so what is behind must be drawn before what is in front.
 */
import { PixelCanvas } from "../kit/PixelCanvas";
import { ink, signal } from "../style";
import { type Block, drawBlock, type Walls, wallSpot } from "./isometric";

const size = 20;
/**
 * In each of these sets the right wall is darker than the left, as if light came from the left.
 * Only `brick` has a top that is darker than its left wall.
 */
const concrete: Walls = { top: "#d9dde0", left: "#b4bbc1", right: "#868f98" };
const stone: Walls = { top: "#d8cfbb", left: "#b9ad94", right: "#8b8069" };
const steel: Walls = { top: "#9fb0c2", left: "#7489a0", right: "#52667c" };
const brick: Walls = { top: "#7c5348", left: "#c0694f", right: "#90493a" };
const glass: Walls = { top: "#e4edf4", left: "#8fb6d6", right: "#557fa6" };
const sand: Walls = { top: "#f0e3c4", left: "#dbc08c", right: "#a98d5c" };
const wood: Walls = { top: "#b98d5a", left: "#946a3d", right: "#6d4c2b" };
const window = "#ffe38a";

function building(paint: (canvas: PixelCanvas) => void): PixelCanvas {
  const canvas = new PixelCanvas(size, size);
  paint(canvas);
  canvas.outline(ink.outline);
  return canvas;
}

function tower(canvas: PixelCanvas, block: Block, walls: Walls): void {
  drawBlock(canvas, block, walls);
  // Leaves the edges of a wall bare. A height of 8 gives windows in rows 2, 4 and 6, a height of 4
  // only in row 2. A wall of 4 columns has them only in column 1.
  for (let up = 2; up < block.height - 1; up += 2) {
    for (let along = 1; along < block.left - 1; along += 2)
      wallSpot(canvas, block, "left", along, up, window);
    for (let along = 1; along < block.right - 1; along += 2)
      wallSpot(canvas, block, "right", along, up, "#e0a94a");
  }
}

const city = building((canvas) => {
  // The towers go from back to front, by growing `y`, so that each one covers the feet of those
  // behind it.
  tower(canvas, { x: 10, y: 12, left: 4, right: 4, height: 8 }, glass);
  tower(canvas, { x: 5, y: 15, left: 4, right: 4, height: 6 }, sand);
  tower(canvas, { x: 15, y: 15, left: 4, right: 4, height: 4 }, brick);
  tower(canvas, { x: 10, y: 18, left: 4, right: 4, height: 4 }, concrete);
});

const factory = building((canvas) => {
  for (const [x, y, colour] of [
    [15, 1, "#c9ced4"],
    [14, 2, "#e6e9ec"],
    [13, 2, "#c9ced4"],
  ] as const) {
    canvas.set(x, y, colour);
  }
  drawBlock(canvas, { x: 14, y: 11, left: 2, right: 2, height: 8 }, brick);
  canvas.fill(12, 4, 4, 1, "#f2f2f2");
  const hall = { x: 10, y: 18, left: 8, right: 8, height: 5 };
  // The new `top` must follow the spread, or the brick's own top would replace it.
  drawBlock(canvas, hall, { ...brick, top: "#8b97a3" });
  for (const shed of [0, 2, 4]) {
    for (let step = 0; step < 8; step++) {
      // Each line falls one row in two columns, like the roof's edge. The next shed starts two
      // columns further right and one row higher: (2, 9), (4, 8), (6, 7). The offsets must be even
      // to give whole rows.
      const [x, y] = [2 + shed + step, 9 - shed / 2 + Math.floor(step / 2)];
      canvas.set(x, y, "#e3eaf0");
      canvas.set(x, y - 1, "#5d6975");
    }
  }
  for (const along of [1, 4, 6]) wallSpot(canvas, hall, "left", along, 2, window);
  canvas.fill(12, 14, 3, 3, "#3b2b28");
});

const port = building((canvas) => {
  drawBlock(canvas, { x: 10, y: 18, left: 9, right: 9, height: 1 }, wood);
  drawBlock(
    canvas,
    { x: 6, y: 15, left: 4, right: 4, height: 3 },
    { top: "#d9534a", left: "#eef1f3", right: "#bcc4cb" },
  );
  drawBlock(
    canvas,
    { x: 11, y: 17, left: 2, right: 4, height: 2 },
    { top: "#ffcf5c", left: "#e9a92c", right: "#b57d18" },
  );
  // The mast ends in row 13, the back row of the yellow block's roof in this column: 17 - 2 - 3 +
  // 1 = 13.
  for (let y = 3; y < 14; y++) canvas.set(14, y, y % 2 ? "#e9a92c" : "#b57d18");
  for (let x = 5; x < 17; x++) canvas.set(x, 3, "#ffcf5c");
  canvas.set(13, 2, "#ffcf5c");
  canvas.set(14, 2, "#ffcf5c");
  // Begins right below the beam in row 3 and ends in row 7, right above the load.
  for (let y = 4; y < 8; y++) canvas.set(6, y, "#d7dde3");
  canvas.fill(5, 8, 3, 2, "#4c8fd0");
});

const missileSilo = building((canvas) => {
  drawBlock(canvas, { x: 10, y: 18, left: 9, right: 9, height: 3 }, concrete);
  for (let x = 5; x < 15; x++) {
    // The opening is 3 rows high in its two outer columns on either side and 5 rows in between,
    // which rounds it.
    const half = x < 7 || x > 12 ? 1 : 2;
    for (let y = 11 - half; y <= 11 + half; y++) canvas.set(x, y, "#2c333c");
  }
  // Ends in row 11, the middle of the opening, so that the dark rows 12 and 13 stay visible in
  // front of it.
  canvas.fill(8, 4, 4, 8, "#f1f4f6");
  canvas.fill(10, 4, 2, 8, "#c3cbd3");
  canvas.fill(8, 3, 4, 1, signal.danger);
  canvas.fill(9, 2, 2, 1, signal.danger);
  canvas.fill(8, 7, 4, 1, signal.danger);
  for (const along of [1, 4, 7]) {
    // Repeats the block of the base above. The spots leave the wall if only one of them changes.
    wallSpot(canvas, { x: 10, y: 18, left: 9, right: 9, height: 3 }, "left", along, 1, signal.gold);
    wallSpot(canvas, { x: 10, y: 18, left: 9, right: 9, height: 3 }, "right", along, 1, "#b9862a");
  }
});

const defensePost = building((canvas) => {
  const wall = { x: 10, y: 18, left: 8, right: 8, height: 4 };
  drawBlock(canvas, wall, stone);
  for (const along of [0, 1, 3, 4, 6, 7]) {
    // `up` equals the wall's height here, which is one row above the wall, on the front edge of
    // the roof. Columns 2 and 5 are left out as gaps.
    wallSpot(canvas, wall, "left", along, 4, stone.left);
    wallSpot(canvas, wall, "right", along, 4, stone.right);
  }
  const keep = { x: 10, y: 13, left: 4, right: 4, height: 5 };
  drawBlock(canvas, keep, stone);
  for (const along of [0, 3]) {
    wallSpot(canvas, keep, "left", along, 5, stone.left);
    wallSpot(canvas, keep, "right", along, 5, stone.right);
  }
  wallSpot(canvas, keep, "left", 1, 2, "#3a3326");
  wallSpot(canvas, keep, "right", 1, 2, "#3a3326");
  canvas.fill(9, 15, 2, 3, "#4a3a26");
  canvas.fill(10, 2, 1, 4, "#e8edf1");
  canvas.fill(11, 2, 3, 2, signal.danger);
});

const samLauncher = building((canvas) => {
  drawBlock(canvas, { x: 10, y: 18, left: 9, right: 9, height: 2 }, concrete);
  drawBlock(canvas, { x: 10, y: 15, left: 5, right: 5, height: 3 }, steel);
  for (const shift of [0, 4]) {
    for (let step = 0; step < 8; step++) {
      const x = 4 + shift + step;
      // The second missile is 4 columns further right and 2 rows lower, which follows the slope of
      // a wall. Its first pixel is at (8, 14), its last at (15, 7).
      const y = 12 - step + shift / 2;
      const body = step > 5 ? signal.danger : "#f1f4f6";
      canvas.set(x, y, body);
      canvas.set(x + 1, y, step > 5 ? "#b83434" : "#c3cbd3");
    }
  }
});

export const buildings = {
  port1: port,
  cityAlt1: city,
  factoryAlt1: factory,
  silo1: missileSilo,
  fortAlt3: defensePost,
  silo4: samLauncher,
};
