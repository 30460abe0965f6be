import type { ManifestNation } from "../../src/protocol/match/terrain";
import { impassableTile } from "../maps/terrainColors";
import type { TerrainPicture } from "../maps/terrainPicture";
import type { MapFrame } from "./MapFrame";
import type { NationPlan } from "./MapPlan";
import { forEachPatch } from "./patches";

/** In tiles, as all distances below: a nation starts at most this far from its home. */
const maxStartDistance = 25;
/** Between the homes of two nations. */
const minHomeDistance = 31;
/** Between a nation's home and its real place. */
const maxHomeOffset = 64;
/** If a real place is further from any land, its island is missing on the map. */
const maxLandDistance = 14;

/**
 * Finds a home for each nation, as near as possible to its real place. It needs enough connected
 * land around it, and enough distance from the other nations.
 */
export function placeNations(
  plans: readonly NationPlan[],
  frame: MapFrame,
  { width, tiles }: TerrainPicture,
): { placed: ManifestNation[]; unplaced: string[] } {
  const landIds = new Int32Array(tiles.length);
  let count = 0;
  forEachPatch(
    tiles,
    width,
    (tile) => tile < impassableTile,
    (patch) => {
      count++;
      for (const tile of patch) {
        landIds[tile] = count;
      }
    },
  );
  const landAt = (x: number, y: number) => (frame.contains([x, y]) ? landIds[y * width + x] : 0);

  const nearestLand = (homeX: number, homeY: number): number => {
    for (let range = 0; range <= maxLandDistance; range++) {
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

  /** The shares of the surroundings that belong to this land and to other lands. */
  const surroundings = (land: number, x: number, y: number): [own: number, other: number] => {
    let own = 0;
    let other = 0;
    let all = 0;
    for (let dy = -maxStartDistance; dy <= maxStartDistance; dy += 5) {
      for (let dx = -maxStartDistance; dx <= maxStartDistance; dx += 5) {
        const near = landAt(x + dx, y + dy);
        all++;
        own += near === land ? 1 : 0;
        other += near !== land && near > 0 ? 1 : 0;
      }
    }
    return [own / all, other / all];
  };

  /** On the map at half the size, a home close to a river could lie in the water. */
  const isDry = (land: number, x: number, y: number) =>
    [-2, 0, 2].every((dy) => [-2, 0, 2].every((dx) => landAt(x + dx, y + dy) === land));

  const placed: ManifestNation[] = [];
  const unplaced: string[] = [];
  const isFree = (x: number, y: number) =>
    placed.every(({ coordinates }) => {
      return Math.hypot(x - coordinates[0], y - coordinates[1]) >= minHomeDistance;
    });

  for (const [name, flag, home] of plans) {
    const [homeX, homeY] = frame.toTile(home).map(Math.round) as [number, number];
    const land = nearestLand(homeX, homeY);
    let best: [number, number] | undefined;
    let lowestCost = Infinity;
    for (let y = homeY - maxHomeOffset; land && y <= homeY + maxHomeOffset; y += 2) {
      for (let x = homeX - maxHomeOffset; x <= homeX + maxHomeOffset; x += 2) {
        const distance = Math.hypot(x - homeX, y - homeY);
        const isPossible =
          distance < Math.min(maxHomeOffset, lowestCost) &&
          frame.contains([x, y], 8) &&
          landAt(x, y) === land &&
          isFree(x, y);
        if (!isPossible) {
          continue;
        }
        const [own, other] = surroundings(land, x, y);
        const shorePenalty = isDry(land, x, y) ? 0 : 20;
        const cost = distance + shorePenalty + 100 * Math.max(0, 0.65 - own) + 150 * other;
        if (cost < lowestCost && own > 0.1 && own > 1.5 * other) {
          lowestCost = cost;
          best = [x, y];
        }
      }
    }
    if (best) {
      placed.push({ name, flag, coordinates: best });
    } else {
      unplaced.push(name);
    }
  }
  return { placed, unplaced };
}
