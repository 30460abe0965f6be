/*
 * Builds a path tile by tile, where each step goes one tile toward the goal, horizontally or
 * vertically. The tick at construction seeds the random choices, so the same finder gives the same
 * path for the same two tiles.
 */
import { SeededRandom } from "../../basics/SeededRandom";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { TilePathFinder } from "../PathFinder";

/** Finds the path of shells and missiles: a random one of the shortest paths, over any terrain. */
export class AirPathFinder implements TilePathFinder {
  private readonly seed: number;

  constructor(private readonly game: ReadonlyGameMap & { ticks(): number }) {
    this.seed = game.ticks();
  }

  findPath(from: TileRef | readonly TileRef[], to: TileRef): Uint32Array {
    if (typeof from !== "number") {
      throw new Error("AirPathFinder does not support multiple start points");
    }
    // A new generator for each call keeps earlier calls from changing the path.
    const random = new SeededRandom(this.seed);
    const path = new Uint32Array(this.game.manhattanDist(from, to) + 1);
    path[0] = from;
    for (let i = 1; i < path.length; i++) path[i] = this.computeNext(path[i - 1], to, random);
    return path;
  }

  private computeNext(tile: TileRef, goal: TileRef, random: SeededRandom): TileRef {
    const { game } = this;
    const dx = game.x(goal) - game.x(tile);
    const dy = game.y(goal) - game.y(tile);
    const horizontal = tile + Math.sign(dx);
    const vertical = tile + Math.sign(dy) * game.width();
    if (dx === 0) return vertical;
    if (dy === 0) return horizontal;
    // The ratio is 1 while the rows left don't exceed the columns left, and grows with steeper
    // paths: 30 columns and 65 rows give floor(1 + 65 / 31) = 3.
    const ratio = Math.floor(1 + Math.abs(dy) / (Math.abs(dx) + 1));
    return random.chance(ratio) ? horizontal : vertical;
  }
}
