import type { ManifestNation } from "../../src/protocol/match/terrain";
import { impassableTile } from "../maps/terrainColors";
import type { TerrainPicture } from "../maps/terrainPicture";
import type { MapFrame } from "./MapFrame";
import type { NationPlan } from "./MapPlan";
import { forEachPatch } from "./patches";

/** A nation starts somewhere within this distance of its home. */
const startRange = 25;
const minDistance = 31;
const searchRange = 64;
/** A home further off the coast than this belongs to an island too small for the map. */
const coastRange = 14;

/**
 * Gives every nation a home as near as possible to its real place, with room for its
 * start on its own land and away from the others.
 */
export function settleNations(
  plans: readonly NationPlan[],
  frame: MapFrame,
  { width, tiles }: TerrainPicture,
): { settled: ManifestNation[]; homeless: string[] } {
  const lands = new Int32Array(tiles.length);
  let count = 0;
  forEachPatch(
    tiles,
    width,
    (tile) => tile < impassableTile,
    (patch) => {
      count++;
      for (const tile of patch) {
        lands[tile] = count;
      }
    },
  );
  const landAt = (x: number, y: number) => (frame.holds([x, y]) ? lands[y * width + x] : 0);

  const nearestLand = (homeX: number, homeY: number): number => {
    for (let range = 0; range <= coastRange; range++) {
      for (let step = -range; step <= range; step++) {
        const land =
          landAt(homeX + step, homeY - range) ||
          landAt(homeX + step, homeY + range) ||
          landAt(homeX - range, homeY + step) ||
          landAt(homeX + range, homeY + step);
        if (land) {
          return land;
        }
      }
    }
    return 0;
  };

  /** How much of the surroundings is this land, and how much any other. */
  const surroundings = (land: number, x: number, y: number): [own: number, other: number] => {
    let own = 0;
    let other = 0;
    let all = 0;
    for (let dy = -startRange; dy <= startRange; dy += 5) {
      for (let dx = -startRange; dx <= startRange; dx += 5) {
        const near = landAt(x + dx, y + dy);
        all++;
        own += near === land ? 1 : 0;
        other += near !== land && near > 0 ? 1 : 0;
      }
    }
    return [own / all, other / all];
  };

  /** A home on the bank of a river would stand in it where the map is played at half its size. */
  const isDry = (land: number, x: number, y: number) =>
    [-2, 0, 2].every((dy) => [-2, 0, 2].every((dx) => landAt(x + dx, y + dy) === land));

  const settled: ManifestNation[] = [];
  const homeless: string[] = [];
  const isFree = (x: number, y: number) =>
    settled.every(({ coordinates }) => {
      return Math.hypot(x - coordinates[0], y - coordinates[1]) >= minDistance;
    });

  for (const [name, flag, home] of plans) {
    const [homeX, homeY] = frame.toTile(home).map(Math.round) as [number, number];
    const land = nearestLand(homeX, homeY);
    let best: [number, number] | undefined;
    let leastCost = Infinity;
    for (let y = homeY - searchRange; land && y <= homeY + searchRange; y += 2) {
      for (let x = homeX - searchRange; x <= homeX + searchRange; x += 2) {
        const distance = Math.hypot(x - homeX, y - homeY);
        const isPossible =
          distance < Math.min(searchRange, leastCost) &&
          frame.holds([x, y], 8) &&
          landAt(x, y) === land &&
          isFree(x, y);
        if (!isPossible) {
          continue;
        }
        const [own, other] = surroundings(land, x, y);
        const bank = isDry(land, x, y) ? 0 : 20;
        const cost = distance + bank + 100 * Math.max(0, 0.65 - own) + 150 * other;
        if (cost < leastCost && own > 0.1 && own > 1.5 * other) {
          leastCost = cost;
          best = [x, y];
        }
      }
    }
    if (best) {
      settled.push({ name, flag, coordinates: best });
    } else {
      homeless.push(name);
    }
  }
  return { settled, homeless };
}
