import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import { miniTile } from "../transformers/MiniMapTransformer";
import { RailGraphAdapter } from "./AStarRail";

const NOWHERE = -1;

/**
 * Tells apart what is too far for a railroad, without a search that would comb a whole
 * continent in vain. What lies around one tile is kept for all questions of a tick:
 * stations and build menus ask about many places from the same one.
 */
export class RailReach {
  private readonly adapter: RailGraphAdapter;
  private readonly maxSteps: number;
  private readonly side: number;
  /** A square of the mini map with the start in the middle. */
  private readonly reached: Uint8Array;
  private readonly queue: Int32Array;
  private readonly neighbors = new Int32Array(4);
  private start: TileRef = NOWHERE;
  private tick = 0;

  /** A railroad has fewer than `maxSize` tiles. */
  constructor(
    private readonly game: Game,
    maxSize: number,
  ) {
    this.adapter = new RailGraphAdapter(game.miniMap());
    this.maxSteps = maxSize >> 1;
    this.side = 2 * this.maxSteps + 1;
    this.reached = new Uint8Array(this.side * this.side);
    this.queue = new Int32Array(this.side * this.side);
  }

  /** Never false for a railroad that could be laid. */
  covers(from: TileRef, to: TileRef): boolean {
    const { game } = this;
    const miniMap = game.miniMap();
    const start = miniTile(game, miniMap, from);
    const goal = miniTile(game, miniMap, to);
    if (miniMap.manhattanDist(start, goal) > this.maxSteps) return false;
    if (this.start !== start || this.tick !== game.ticks()) {
      this.start = start;
      this.tick = game.ticks();
      this.spread();
    }
    return this.reached[this.placeOf(goal)] === 1;
  }

  private spread(): void {
    const { adapter, reached, queue, neighbors, start } = this;
    reached.fill(0);
    reached[this.placeOf(start)] = 1;
    queue[0] = start;
    let queued = 1;
    let next = 0;
    for (let step = 0; step < this.maxSteps; step++) {
      for (const end = queued; next < end; next++) {
        const count = adapter.neighbors(queue[next], neighbors);
        for (let i = 0; i < count; i++) {
          const place = this.placeOf(neighbors[i]);
          if (reached[place] === 1) continue;
          reached[place] = 1;
          queue[queued++] = neighbors[i];
        }
      }
    }
  }

  private placeOf(tile: TileRef): number {
    const { start, maxSteps, side } = this;
    const miniMap = this.game.miniMap();
    const column = miniMap.x(tile) - miniMap.x(start) + maxSteps;
    const row = miniMap.y(tile) - miniMap.y(start) + maxSteps;
    return row * side + column;
  }
}
