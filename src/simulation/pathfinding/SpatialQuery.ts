import { DebugSpan } from "../basics/DebugSpan";
import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { TerraNullius } from "../model/TerraNullius";
import { AStarWaterBounded } from "./search/AStarWaterBounded";
import { boxAround } from "./search/TileBox";
import { WaterPathFinder } from "./WaterPathFinder";

const SHORE_RADIUS = 50;

const START_REACH = 20;
const MIN_WAYPOINT = 50;
const MAX_WAYPOINT = 200;
const WAYPOINT_PROBES = 5;
const REFINEMENT_MARGIN = 10;
const REFINEMENT_CAPACITY = 10_000;
/** The limit matters in a paused match, where no new tick clears the caches. */
const MAX_CACHE_SIZE = 100;

/** Above, below, left, right. The order decides which of several nearest tiles is found. */
const STEP_X = [0, 0, -1, 1];
const STEP_Y = [-1, 1, 0, 0];

/** The distances from one tile to other tiles: entry `i` of both arrays belongs to one tile. */
interface Offsets {
  dx: Int16Array;
  dy: Int16Array;
}

/** A player's shores at one body of water, and the player's border when they were found. */
interface Coast {
  border: Uint32Array;
  shores: readonly TileRef[];
}

/** The best start for a boat, and the shores among which it was chosen. */
interface Departure {
  shores: readonly TileRef[];
  start: TileRef | null;
}

/** Finds the tiles where boats start and land. Get it with `game.singleton(SpatialQuery)`. */
export class SpatialQuery {
  private startSearch: AStarWaterBounded | null = null;
  /** By maximum distance. */
  private readonly offsets = new Map<number, Offsets>();
  /**
   * The results of this tick, by player and destination. Each is needed up to three times: when a
   * player considers a boat, when the player orders it, and when it starts.
   */
  private readonly departures = new Map<string, Departure>();
  /** The results of this tick, by player and body of water. */
  private readonly coasts = new Map<string, Coast>();
  private lastTick = -1;

  constructor(private readonly game: Game) {}

  /** The nearest tile that passes. Of several, the first one that `bfs` would find on open land. */
  bfsNearest(tile: TileRef, maxDist: number, passes: (tile: TileRef) => boolean): TileRef | null {
    const { game } = this;
    const x = game.x(tile);
    const y = game.y(tile);
    const width = game.width();
    const height = game.height();
    const { dx, dy } = this.offsetsNearestFirst(maxDist);
    for (let i = 0; i < dx.length; i++) {
      const nearX = x + dx[i];
      const nearY = y + dy[i];
      if (nearX < 0 || nearX >= width || nearY < 0 || nearY >= height) continue;
      const near = nearY * width + nearX;
      if (passes(near)) return near;
    }
    return null;
  }

  private offsetsNearestFirst(maxDist: number): Offsets {
    const known = this.offsets.get(maxDist);
    if (known) return known;
    const offsets = computeOffsets(maxDist);
    this.offsets.set(maxDist, offsets);
    return offsets;
  }

  closestShore(owner: Player | TerraNullius, tile: TileRef, radius = SHORE_RADIUS): TileRef | null {
    const { game } = this;
    const ownerID = owner.smallID();
    return this.bfsNearest(
      tile,
      radius,
      (near) => game.isShore(near) && game.ownerID(near) === ownerID,
    );
  }

  /** The player's shore tile with the shortest path by water to `tile`. */
  closestShoreByWater(player: Player | TerraNullius, tile: TileRef): TileRef | null {
    return DebugSpan.wrap("SpatialQuery.closestShoreByWater", () => {
      if (!player.isPlayer()) return null;
      const shores = this.shoresToward(player, tile);
      if (shores.length === 0) return null;
      return this.departure(`${player.smallID()} ${tile}`, shores, tile).start;
    });
  }

  /** The player's shores from which a boat can reach the tile. */
  shoresToward(player: Player, tile: TileRef): readonly TileRef[] {
    const { game } = this;
    if (!game.isWater(tile) && !game.isShore(tile)) return [];
    const component = game.getWaterComponent(tile);
    if (component === null) return [];
    this.clearOldResults();
    return this.shoresAt(player, component);
  }

  private clearOldResults(): void {
    const { departures, coasts } = this;
    const isFull = departures.size === MAX_CACHE_SIZE || coasts.size === MAX_CACHE_SIZE;
    if (!isFull && this.lastTick === this.game.ticks()) return;
    this.lastTick = this.game.ticks();
    departures.clear();
    coasts.clear();
  }

  private shoresAt(player: Player, component: number): readonly TileRef[] {
    const { game } = this;
    const border = player.borderTiles().toArray();
    const key = `${player.smallID()} ${component}`;
    const known = this.coasts.get(key);
    // `toArray` returns the same array until the border changes.
    if (known?.border === border) return known.shores;
    const shores: TileRef[] = [];
    for (const tile of border) {
      if (game.isShore(tile) && game.getWaterComponent(tile) === component) shores.push(tile);
    }
    this.coasts.set(key, { border, shores });
    return shores;
  }

  private departure(key: string, shores: readonly TileRef[], tile: TileRef): Departure {
    let departure = this.departures.get(key);
    if (departure === undefined || !isSameList(departure.shores, shores)) {
      const path = new WaterPathFinder(this.game).findPath(shores, tile);
      const start = path === null || path.length === 0 ? null : this.refineStartTile(path, shores);
      departure = { shores, start };
      this.departures.set(key, departure);
    }
    return departure;
  }

  /**
   * The path was found on the mini map. A search on the full map, over the first part of the path,
   * may show that another shore nearby is a better start.
   */
  private refineStartTile(path: Uint32Array, shores: readonly TileRef[]): TileRef {
    return DebugSpan.wrap("SpatialQuery.refineStartTile", () => {
      const { game } = this;
      const best = path[0];
      if (path.length <= MIN_WAYPOINT) return best;
      const near = shores.filter((shore) => game.manhattanDist(shore, best) <= START_REACH);
      if (near.length <= 1) return best;

      const waypoint = path[this.furthestWaypoint(path, near)];
      const box = boxAround(game, [...near, waypoint], REFINEMENT_MARGIN);
      this.startSearch ??= new AStarWaterBounded(game.map(), REFINEMENT_CAPACITY);
      const refined = this.startSearch.searchBounded(near, waypoint, box);
      DebugSpan.set("$candidates", () => near);
      DebugSpan.set("$refinedPath", () => refined);
      DebugSpan.set("$originalBestTile", () => best);
      DebugSpan.set("$newBestTile", () => refined?.[0] ?? best);
      return refined?.[0] ?? best;
    });
  }

  /** The last index of the path that fits into one search together with the shores. */
  private furthestWaypoint(path: Uint32Array, shores: readonly TileRef[]): number {
    const { game } = this;
    const { minX, maxX, minY, maxY } = boxAround(game, shores, 0);
    const fits = (tile: TileRef) => {
      const x = game.x(tile);
      const y = game.y(tile);
      const width = Math.max(maxX, x) - Math.min(minX, x) + 1 + 2 * REFINEMENT_MARGIN;
      const height = Math.max(maxY, y) - Math.min(minY, y) + 1 + 2 * REFINEMENT_MARGIN;
      return width * height <= REFINEMENT_CAPACITY;
    };

    let furthest = MIN_WAYPOINT;
    let low = MIN_WAYPOINT;
    let high = Math.min(MAX_WAYPOINT, path.length - 1);
    for (let probe = 0; probe < WAYPOINT_PROBES && low <= high; probe++) {
      const middle = (low + high) >> 1;
      if (fits(path[middle])) {
        furthest = middle;
        low = middle + 1;
      } else {
        high = middle - 1;
      }
    }
    return furthest;
  }
}

/**
 * The offsets to all tiles within a distance, the nearest first. Equally near tiles have the order
 * in which a depth-first search on open land finds them.
 */
function computeOffsets(maxDist: number): Offsets {
  const count = 2 * maxDist * (maxDist + 1) + 1;
  const dx = new Int16Array(count);
  const dy = new Int16Array(count);
  /** For each distance, the index of the next tile. Tiles at smaller distances come before it. */
  const nextIndex = new Int32Array(maxDist + 1);
  for (let distance = 1; distance <= maxDist; distance++) {
    nextIndex[distance] = 2 * distance * (distance - 1) + 1;
  }

  const side = 2 * maxDist + 1;
  const isReached = new Uint8Array(side * side);
  isReached[(side + 1) * maxDist] = 1;
  const stack = new Int32Array(count);
  let stackSize = 1;
  while (stackSize > 0) {
    const from = stack[--stackSize];
    for (let direction = 0; direction < 4; direction++) {
      const x = dx[from] + STEP_X[direction];
      const y = dy[from] + STEP_Y[direction];
      const distance = Math.abs(x) + Math.abs(y);
      const cell = (y + maxDist) * side + x + maxDist;
      if (distance > maxDist || isReached[cell] === 1) continue;
      isReached[cell] = 1;
      const index = nextIndex[distance]++;
      dx[index] = x;
      dy[index] = y;
      stack[stackSize++] = index;
    }
  }
  return { dx, dy };
}

function isSameList(a: readonly TileRef[], b: readonly TileRef[]): boolean {
  return a === b || (a.length === b.length && a.every((tile, i) => tile === b[i]));
}
