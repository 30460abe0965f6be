/*
 * Checks the drawing tools on small maps whose right answers can be worked out by hand. Each test
 * builds its own input from a formula, runs one tool and looks at single tiles, sums or distances.
 * Apart from fixed seeds, the tests share nothing and can run in any order.
 */
import { expect, test } from "vitest";
import { lakeTile, seaTile } from "../../maps/terrainColors";
import { signedDistance } from "./distance";
import { placeNations } from "./nations";
import { erode } from "./relief";
import { makeExact, mirrorSymmetry, rotationalSymmetry } from "./symmetry";
import { World } from "./World";

// The island and the pond have one tile each, below the limit of 4, while the lake has 6 by 5
// tiles.
test("small islands and ponds are removed, and large lakes stay", () => {
  const world = World.paint(30, 20, (x, y) => {
    if (x === 2 && y === 2) return 5;
    if (x > 8 && y > 2 && x < 27 && y < 17) {
      if (x === 12 && y === 8) return seaTile;
      return x > 15 && x < 22 && y > 6 && y < 12 ? lakeTile : 3;
    }
    return seaTile;
  }).withoutSpecks(4, 4);
  expect(world.tiles[2 * 30 + 2]).toBe(seaTile);
  expect(world.isLand(12, 8)).toBe(true);
  expect(world.tiles[9 * 30 + 18]).toBe(lakeTile);
});

test("distances to a border are exact, positive inside and negative outside", () => {
  const inside = new Uint8Array(100);
  inside[5 * 10 + 5] = 1;
  const distance = signedDistance(10, 10, inside);
  expect(distance.values[5 * 10 + 5]).toBeCloseTo(0.5);
  // From (5, 5) to (8, 9) it is 3 tiles across and 4 down, so 5 in a straight line. The border
  // lies half a tile nearer.
  expect(distance.values[9 * 10 + 8]).toBeCloseTo(0.5 - 5);
});

test("rivers carry the rain of all eroded ground into water", () => {
  const size = 48;
  const isWater = (x: number) => (x < 4 ? 1 : 0);
  const { drain, flow } = erode(size, size, isWater, () => 0.5, "test");
  let arriving = 0;
  drain.forEach((below, cell) => {
    // A cell that drains into itself is the end of a river.
    if (below === cell) {
      expect(cell % size).toBeLessThan(4);
      arriving += flow.values[cell];
    }
  });
  // Each cell adds one unit of rain, so the ends together must receive 48 * 48 units. A lost or
  // doubled branch would change the sum.
  expect(arriving).toBe(size * size);
});

test.each([
  ["half a turn", rotationalSymmetry([19.5, 19.5], 2, 180)],
  ["quarter turns", rotationalSymmetry([19.5, 19.5], 4, 0)],
  ["mirrors", mirrorSymmetry(40)],
])("%s make all parts of a map equal", (_, symmetry) => {
  // The formula itself has no symmetry, so equal parts can only come from the symmetry under test.
  const surface = symmetry.repeated((x, y) => x * 0.37 + Math.sin(y));
  const world = makeExact(
    World.paint(40, 40, (x, y) => Math.floor(surface(x, y))),
    symmetry,
  );
  for (let tile = 0; tile < world.tiles.length; tile++) {
    for (const [x, y] of symmetry.images(tile % 40, Math.floor(tile / 40))) {
      expect(world.tiles[y * 40 + x]).toBe(world.tiles[tile]);
    }
  }
});

test("nations are placed on land, far from each other, until an island is full", () => {
  // Makes one rectangular island, from 21 to 179 across and from 21 to 99 down.
  const world = World.raise(200, 120, (x, y) => Math.min(x - 20, y - 20, 180 - x, 100 - y));
  const homes = placeNations(world, [
    ["Near", "xx", [0, 0]],
    ["Far", "xx"],
  ]).map(({ coordinates }) => coordinates);
  expect(homes.every(([x, y]) => world.isLand(x, y))).toBe(true);
  expect(Math.hypot(homes[0][0] - homes[1][0], homes[0][1] - homes[1][1])).toBeGreaterThan(45);
  const crowd = Array.from({ length: 40 }, (_, i) => [`Nation ${i}`, "xx"] as const);
  // Homes must be at least 46 tiles apart, and 40 of them don't fit on this island.
  expect(() => placeNations(world, crowd)).toThrow("No room left");
});
