/*
 * Cuts narrow waters into a finished tile map, in place: first the shared straits as sea, then the
 * plan's channels and rivers as lake tiles. Everything is drawn by `dig`, which replaces only
 * tiles below `seaTile`, so water that is already there keeps its kind. Rivers must come last,
 * because their costs are read from the tiles and make the straits and channels dug before them
 * cheap to follow.
 */
import { lakeTile, seaTile } from "../maps/terrainColors";
import { courseOf } from "./atlas/rivers";
import { parsePlaces } from "./atlas/shapes";
import { straits } from "./atlas/straits";
import { findCourse } from "./findCourse";
import type { MapFrame } from "./MapFrame";
import type { MapPlan } from "./MapPlan";
import { hills } from "./noise";
import { outlines, unitsPerDegree } from "./outlines";

/** In tiles. Narrower waters could be closed on the smaller copies of the map, which ships use. */
const straitWidth = 4;
/**
 * In tiles, for plans that set no `riverWidth`.
 */
const defaultRiverWidth = 3;

export async function carveWaterways(
  plan: MapPlan,
  frame: MapFrame,
  tiles: Uint8Array,
): Promise<void> {
  for (const strait of Object.values(straits)) {
    const corners = parsePlaces(strait).map((place) => frame.toTile(place));
    // A strait with even one corner outside the frame is left out as a whole. Channels have no
    // such check; `dig` cuts them off at the edge.
    if (corners.every((corner) => frame.contains(corner))) {
      for (let index = 1; index < corners.length; index++) {
        dig(frame, tiles, corners[index - 1], corners[index], straitWidth, seaTile);
      }
    }
  }
  for (const { kilometres, course } of plan.channels ?? []) {
    // For example, 3 km at 0.5 km per tile gives 6 tiles, but at 2 km per tile only 1.5, which is
    // raised to 4.
    const width = Math.max(straitWidth, kilometres / frame.kilometresPerTile);
    const corners = parsePlaces(course).map((place) => frame.toTile(place));
    for (let index = 1; index < corners.length; index++) {
      dig(frame, tiles, corners[index - 1], corners[index], width, lakeTile);
    }
  }
  if (!plan.rivers) {
    return;
  }
  // Computed once for all rivers, so a river dug in this loop doesn't attract the ones after it.
  const costs = await riverCosts(frame, tiles);
  for (const river of plan.rivers) {
    const course = courseOf(river).map((place) => frame.toTile(place));
    for (let index = 1; index < course.length; index++) {
      const from = course[index - 1];
      const to = course[index];
      // One end inside is enough. A stretch with both ends outside is skipped, even if it crosses
      // a corner of the map.
      if (frame.contains(from) || frame.contains(to)) {
        let last: [number, number] | undefined;
        for (const tile of findCourse(costs, frame, from, to)) {
          // The center of the tile. On a map 1000 tiles wide, tile 1005 gives (5.5, 1.5).
          const next: [number, number] = [
            (tile % frame.width) + 0.5,
            Math.floor(tile / frame.width) + 0.5,
          ];
          // The first tile has no predecessor and becomes a single disc. Later ones are joined to
          // the tile before them, which leaves no gaps.
          dig(frame, tiles, last ?? next, next, plan.riverWidth ?? defaultRiverWidth, lakeTile);
          last = next;
        }
      }
    }
  }
}

/**
 * The cost of each tile for the course of a river. It is 1 for water, and for known rivers that
 * are too narrow for the map. Other tiles cost 4 to 10, which makes the river wind.
 */
async function riverCosts(frame: MapFrame, tiles: Uint8Array): Promise<Uint8Array> {
  // Noise of -0.5 or less gives 4, 0 gives 7, and 0.5 or more gives 10.
  const costs = Uint8Array.from(tiles, (tile, index) => {
    const winding = hills((index % frame.width) / 16, Math.floor(index / frame.width) / 16, 2, 90);
    return tile >= seaTile ? 1 : 4 + Math.round(6 * Math.max(0, Math.min(1, winding + 0.5)));
  });
  const { points } = await outlines("river");
  const { west, east, south, north } = frame.window();
  // The points are a flat list in which each longitude is followed by its latitude.
  for (let at = 0; at < points.length; at += 2) {
    const latitude = points[at + 1] / unitsPerDegree;
    if (latitude < south || latitude > north) {
      continue;
    }
    let longitude = points[at] / unitsPerDegree;
    // A window across the 180th meridian has an east above 180. From 170 to 190, a point at -175
    // becomes 185 and is found.
    longitude += longitude < west ? 360 : 0;
    if (longitude > east) {
      continue;
    }
    const [x, y] = frame.toTile([longitude, latitude]).map(Math.floor) as [number, number];
    // Without this check, an x beyond the edge would mark a tile in another row.
    if (frame.contains([x, y])) {
      costs[y * frame.width + x] = 1;
    }
  }
  return costs;
}

/**
 * Stamps overlapping discs of water along a straight line.
 */
function dig(
  frame: MapFrame,
  tiles: Uint8Array,
  [fromX, fromY]: readonly [number, number],
  [toX, toY]: readonly [number, number],
  width: number,
  water: number,
): void {
  // At least 1, so equal ends don't divide by zero. A length of 3 gives 7 steps, each shorter than
  // half a tile.
  const steps = Math.ceil(2 * Math.hypot(toX - fromX, toY - fromY)) + 1;
  for (let step = 0; step <= steps; step++) {
    const centerX = fromX + ((toX - fromX) * step) / steps;
    const centerY = fromY + ((toY - fromY) * step) / steps;
    // Only wide waters get uneven banks. Narrower ones keep their full width everywhere.
    const bays = width > 6 ? 0.5 * hills(centerX / width, centerY / width, 3, 97) : 0;
    const radius = (width / 2) * (1 + bays);
    for (let y = Math.floor(centerY - radius); y <= centerY + radius; y++) {
      for (let x = Math.floor(centerX - radius); x <= centerX + radius; x++) {
        const isNear = Math.hypot(x + 0.5 - centerX, y + 0.5 - centerY) <= radius;
        const tile = y * frame.width + x;
        if (isNear && frame.contains([x, y]) && tiles[tile] < seaTile) {
          tiles[tile] = water;
        }
      }
    }
  }
}
