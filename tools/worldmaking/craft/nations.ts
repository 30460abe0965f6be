import type { ManifestNation } from "../../../src/protocol/match/terrain";
import { seaTile } from "../../maps/terrainColors";
import type { Point } from "./shapes";
import type { World } from "./World";

/** A nation's name, the code of its flag and its place, if it belongs to a certain one. */
export type NationPlan = readonly [name: string, flag: string, place?: Point];

/** A nation starts at most this many tiles from its home, along each axis. */
const maxStartDistance = 25;
const minLandShare = 0.82;
const minHomeDistance = 46;

/**
 * Finds a home for each nation: as near as possible to its place, or, without a place, as far
 * as possible from all other nations.
 */
export function placeNations(world: World, nationPlans: readonly NationPlan[]): ManifestNation[] {
  const sites = goodSites(world);
  if (sites.length === 0) {
    throw new Error("No land for a nation");
  }
  const taken: Point[] = [];
  const room = ([x, y]: Point) =>
    taken.reduce((nearest, [tx, ty]) => Math.min(nearest, Math.hypot(tx - x, ty - y)), Infinity);

  const choose = (name: string, cost: (site: Point) => number): Point => {
    let best: Point | undefined;
    let lowestCost = Infinity;
    for (const site of sites) {
      const value = cost(site);
      if (value < lowestCost && room(site) >= minHomeDistance) {
        lowestCost = value;
        best = site;
      }
    }
    if (!best) {
      throw new Error(`No room left for ${name}`);
    }
    taken.push(best);
    return best;
  };

  const homes = new Map<NationPlan, Point>();
  for (const plan of nationPlans) {
    const [name, , place] = plan;
    if (place) {
      homes.set(
        plan,
        choose(name, ([x, y]) => Math.hypot(x - place[0], y - place[1])),
      );
    }
  }
  const middle: Point = [world.width / 2, world.height / 2];
  for (const plan of nationPlans) {
    if (!homes.has(plan)) {
      const free = taken.length > 0;
      homes.set(
        plan,
        choose(plan[0], (site) =>
          free ? -room(site) : Math.hypot(site[0] - middle[0], site[1] - middle[1]),
        ),
      );
    }
  }
  return nationPlans.map((plan) => {
    const [x, y] = homes.get(plan)!;
    return { name: plan[0], flag: plan[1], coordinates: [x, y] };
  });
}

/** Places on a coarse grid that have enough land around them and do not lie on mountains. */
function goodSites(world: World): Point[] {
  const share = landShare(world);
  const sites: Point[] = [];
  for (let y = maxStartDistance; y < world.height - maxStartDistance; y += 6) {
    for (let x = maxStartDistance; x < world.width - maxStartDistance; x += 6) {
      if (world.tiles[y * world.width + x] < 20 && share(x, y) >= minLandShare) {
        sites.push([x, y]);
      }
    }
  }
  return sites;
}

/** The share of land in the square in which a nation with this home may start. */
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
  const side = 2 * maxStartDistance + 1;
  return (x, y) => {
    const left = Math.max(0, x - maxStartDistance);
    const top = Math.max(0, y - maxStartDistance) * columns;
    const right = Math.min(width, x + maxStartDistance + 1);
    const bottom = Math.min(height, y + maxStartDistance + 1) * columns;
    const land = sums[bottom + right] - sums[top + right] - sums[bottom + left] + sums[top + left];
    return land / (side * side);
  };
}
