import { atan2 } from "../../basics/exactMath";
import { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { NukeMagnitude } from "../../rules/nukes";

const DIRECTIONS = 16;

/** The tiles that a blast destroys, in the order of their destruction. */
export function tilesToDestroy(
  game: Game,
  target: TileRef,
  magnitude: NukeMagnitude,
): Iterable<TileRef> {
  const random = new SeededRandom(game.ticks());
  return game.config().waterNukes()
    ? crater(game, target, magnitude, random)
    : irregularDisc(game, target, magnitude, random);
}

/**
 * The tiles that the blast reaches from its centre. Between the two radii, each attempt to reach a
 * tile succeeds half of the time, but the blast can try again from another side.
 */
function irregularDisc(
  game: Game,
  target: TileRef,
  { inner, outer }: NukeMagnitude,
  random: SeededRandom,
): Uint32Array {
  const map = game.map();
  const side = 2 * outer + 1;
  const left = map.x(target) - outer;
  const top = map.y(target) - outer;
  const isReached = new Uint8Array(side * side);
  const reached = new Uint32Array(side * side);
  const open = new Uint32Array(side * side);
  let reachedCount = 0;
  let openCount = 0;

  const reach = (tile: TileRef): void => {
    const distSquared = map.euclideanDistSquared(target, tile);
    if (distSquared > outer * outer) return;
    const cell = (map.y(tile) - top) * side + map.x(tile) - left;
    if (isReached[cell] === 1) return;
    if (distSquared > inner * inner && !random.chance(2)) return;
    if (map.isImpassable(tile)) return;
    isReached[cell] = 1;
    reached[reachedCount++] = tile;
    open[openCount++] = tile;
  };
  reach(target);
  const neighbors = new Uint32Array(4);
  while (openCount > 0) {
    const count = map.neighborsInto(open[--openCount], neighbors);
    for (let i = 0; i < count; i++) reach(neighbors[i]);
  }
  return reached.subarray(0, reachedCount);
}

/** A disc with an irregular shore between the two radii, since it will be a bay or a lake. */
function crater(
  game: Game,
  target: TileRef,
  { inner, outer }: NukeMagnitude,
  random: SeededRandom,
): Iterable<TileRef> {
  const shore = windingShore(inner, outer, random);
  // Outside these limits, the exact distance of the shore doesn't matter. The margins of 1 absorb
  // rounding errors.
  const nearest = Math.max(Math.min(...shore) - 1, inner * inner);
  const farthest = Math.min(Math.max(...shore) + 1, outer * outer);
  const map = game.map();
  const centreX = map.x(target);
  const centreY = map.y(target);
  const left = Math.max(0, centreX - outer);
  const right = Math.min(map.width() - 1, centreX + outer);
  const bottom = Math.min(map.height() - 1, centreY + outer);
  const tiles: TileRef[] = [];
  for (let y = Math.max(0, centreY - outer); y <= bottom; y++) {
    for (let x = left; x <= right; x++) {
      const dx = x - centreX;
      const dy = y - centreY;
      const distSquared = dx * dx + dy * dy;
      if (distSquared > farthest) continue;
      if (distSquared > nearest && distSquared > shoreTowards(shore, dx, dy)) continue;
      const tile = map.ref(x, y);
      if (!map.isImpassable(tile)) tiles.push(tile);
    }
  }
  return tiles;
}

/** The squared distance of the shore in each direction, smoothed. */
function windingShore(inner: number, outer: number, random: SeededRandom): number[] {
  const drawn = Array.from({ length: DIRECTIONS }, () =>
    random.nextFloat(inner * inner, outer * outer),
  );
  return drawn.map((distance, i) => {
    const previous = drawn[(i + DIRECTIONS - 1) % DIRECTIONS];
    const next = drawn[(i + 1) % DIRECTIONS];
    return 0.6 * distance + 0.2 * previous + 0.2 * next;
  });
}

function shoreTowards(shore: readonly number[], dx: number, dy: number): number {
  const direction = ((atan2(dy, dx) + Math.PI) / (2 * Math.PI)) * DIRECTIONS;
  const before = Math.floor(direction);
  const fraction = direction - before;
  return shore[before % DIRECTIONS] * (1 - fraction) + shore[(before + 1) % DIRECTIONS] * fraction;
}
