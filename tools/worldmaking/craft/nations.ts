import type { ManifestNation } from "../../../src/protocol/match/terrain";
import { seaTile } from "../../maps/terrainColors";
import type { Point } from "./shapes";
import type { World } from "./World";

/** A nation and, when it belongs to one place, where that is. */
export type Settler = readonly [name: string, flag: string, place?: Point];

/** Nations settle anywhere within this many tiles of their place. */
const settlingReach = 25;
const minLand = 0.82;
const apart = 46;

/**
 * Gives every nation ground to settle on: those with a place as near to it as the land allows,
 * the others where they have most room.
 */
export function settle(world: World, settlers: readonly Settler[]): ManifestNation[] {
  const sites = goodSites(world);
  if (sites.length === 0) {
    throw new Error("No land for a nation");
  }
  const taken: Point[] = [];
  const room = ([x, y]: Point) =>
    taken.reduce((least, [tx, ty]) => Math.min(least, Math.hypot(tx - x, ty - y)), Infinity);

  const choose = (name: string, cost: (site: Point) => number): Point => {
    let best: Point | undefined;
    let lowest = Infinity;
    for (const site of sites) {
      const value = cost(site);
      if (value < lowest && room(site) >= apart) {
        lowest = value;
        best = site;
      }
    }
    if (!best) {
      throw new Error(`No room left for ${name}`);
    }
    taken.push(best);
    return best;
  };

  const homes = new Map<Settler, Point>();
  for (const settler of settlers) {
    const [name, , place] = settler;
    if (place) {
      homes.set(
        settler,
        choose(name, ([x, y]) => Math.hypot(x - place[0], y - place[1])),
      );
    }
  }
  const middle: Point = [world.width / 2, world.height / 2];
  for (const settler of settlers) {
    if (!homes.has(settler)) {
      const free = taken.length > 0;
      homes.set(
        settler,
        choose(settler[0], (site) =>
          free ? -room(site) : Math.hypot(site[0] - middle[0], site[1] - middle[1]),
        ),
      );
    }
  }
  return settlers.map((settler) => {
    const [x, y] = homes.get(settler)!;
    return { name: settler[0], flag: settler[1], coordinates: [x, y] };
  });
}

/** Places on a coarse grid that have land all round, and no high mountain under the feet. */
function goodSites(world: World): Point[] {
  const share = landShare(world);
  const sites: Point[] = [];
  for (let y = settlingReach; y < world.height - settlingReach; y += 6) {
    for (let x = settlingReach; x < world.width - settlingReach; x += 6) {
      if (world.tiles[y * world.width + x] < 20 && share(x, y) >= minLand) {
        sites.push([x, y]);
      }
    }
  }
  return sites;
}

/** How much of the box that a nation settles in is land. */
function landShare(world: World): (x: number, y: number) => number {
  const { width, height, tiles } = world;
  const columns = width + 1;
  const sums = new Uint32Array(columns * (height + 1));
  for (let y = 0; y < height; y++) {
    let row = 0;
    for (let x = 0; x < width; x++) {
      row += tiles[y * width + x] < seaTile ? 1 : 0;
      sums[(y + 1) * columns + x + 1] = sums[y * columns + x + 1] + row;
    }
  }
  const side = 2 * settlingReach + 1;
  return (x, y) => {
    const left = Math.max(0, x - settlingReach);
    const top = Math.max(0, y - settlingReach) * columns;
    const right = Math.min(width, x + settlingReach + 1);
    const bottom = Math.min(height, y + settlingReach + 1) * columns;
    const land = sums[bottom + right] - sums[top + right] - sums[bottom + left] + sums[top + left];
    return land / (side * side);
  };
}
