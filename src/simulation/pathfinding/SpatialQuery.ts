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
/** Of a match that is paused, the page can ask for ever. */
const MAX_DEPARTURES = 100;

/** Above, below, left, right: the order decides between tiles that are equally near. */
const STEP_X = [0, 0, -1, 1];
const STEP_Y = [-1, 1, 0, 0];

/** To all tiles around one, those of a step side by side. */
interface Steps {
  across: Int16Array;
  down: Int16Array;
}

/** A player's shores at one body of water, with the border to which they belong. */
interface Coast {
  border: Uint32Array;
  shores: readonly TileRef[];
}

/** What was found for a player and a tile, and the shores among which it was chosen. */
interface Departure {
  shores: readonly TileRef[];
  start: TileRef | null;
}

/** Where the boats of a match set out and land. Get it with `game.companion(SpatialQuery)`. */
export class SpatialQuery {
  private startSearch: AStarWaterBounded | null = null;
  private readonly steps = new Map<number, Steps>();
  /**
   * Of one tick, by destination and player. Whoever thinks of a boat asks again when it gives
   * the order, and once more when the boat sets out.
   */
  private readonly departures = new Map<string, Departure>();
  /** Of the same tick, by player and water. */
  private readonly coasts = new Map<string, Coast>();
  private lastTick = -1;

  constructor(private readonly game: Game) {}

  /** The first of the nearest tiles that pass, in the order of a walk over open land. */
  bfsNearest(tile: TileRef, maxDist: number, passes: (tile: TileRef) => boolean): TileRef | null {
    const { game } = this;
    const x = game.x(tile);
    const y = game.y(tile);
    const width = game.width();
    const height = game.height();
    const { across, down } = this.stepsNearestFirst(maxDist);
    for (let i = 0; i < across.length; i++) {
      const nearX = x + across[i];
      const nearY = y + down[i];
      if (nearX < 0 || nearX >= width || nearY < 0 || nearY >= height) continue;
      const near = nearY * width + nearX;
      if (passes(near)) return near;
    }
    return null;
  }

  private stepsNearestFirst(maxDist: number): Steps {
    const known = this.steps.get(maxDist);
    if (known) return known;
    const steps = walkOpenLand(maxDist);
    this.steps.set(maxDist, steps);
    return steps;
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

  /** The player's shore tile from which a ship reaches the tile soonest. */
  closestShoreByWater(player: Player | TerraNullius, tile: TileRef): TileRef | null {
    return DebugSpan.wrap("SpatialQuery.closestShoreByWater", () => {
      if (!player.isPlayer()) return null;
      const shores = this.shoresToward(player, tile);
      if (shores.length === 0) return null;
      return this.departure(`${player.smallID()} ${tile}`, shores, tile).start;
    });
  }

  /** The player's shores from which there is a way by water to the tile. */
  shoresToward(player: Player, tile: TileRef): readonly TileRef[] {
    const { game } = this;
    if (!game.isWater(tile) && !game.isShore(tile)) return [];
    const component = game.getWaterComponent(tile);
    if (component === null) return [];
    this.forgetLastTick();
    return this.shoresAt(player, component);
  }

  private forgetLastTick(): void {
    const { departures, coasts } = this;
    const isFull = departures.size === MAX_DEPARTURES || coasts.size === MAX_DEPARTURES;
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
    // The array stays the same one until the border changes.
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
   * The route was found on the coarse map. A finer search over its first stretch may
   * show that a shore close by is the better start.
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

  /** The index up to which the route and the shores fit into one fine search. */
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

/** To all tiles up to a distance, the nearest first, and otherwise as a walk comes upon them. */
function walkOpenLand(maxDist: number): Steps {
  const count = 2 * maxDist * (maxDist + 1) + 1;
  const across = new Int16Array(count);
  const down = new Int16Array(count);
  /** By distance, where the next tile belongs: behind all that are nearer. */
  const places = new Int32Array(maxDist + 1);
  for (let distance = 1; distance <= maxDist; distance++) {
    places[distance] = 2 * distance * (distance - 1) + 1;
  }

  const side = 2 * maxDist + 1;
  const isReached = new Uint8Array(side * side);
  isReached[(side + 1) * maxDist] = 1;
  const open = new Int32Array(count);
  let openCount = 1;
  while (openCount > 0) {
    const from = open[--openCount];
    for (let direction = 0; direction < 4; direction++) {
      const x = across[from] + STEP_X[direction];
      const y = down[from] + STEP_Y[direction];
      const distance = Math.abs(x) + Math.abs(y);
      const cell = (y + maxDist) * side + x + maxDist;
      if (distance > maxDist || isReached[cell] === 1) continue;
      isReached[cell] = 1;
      const place = places[distance]++;
      across[place] = x;
      down[place] = y;
      open[openCount++] = place;
    }
  }
  return { across, down };
}

function isSameList(a: readonly TileRef[], b: readonly TileRef[]): boolean {
  return a === b || (a.length === b.length && a.every((tile, i) => tile === b[i]));
}
