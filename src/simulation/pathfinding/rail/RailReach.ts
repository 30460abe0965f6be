import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import { miniTile } from "../transformers/MiniMapTransformer";
import { RailGraphAdapter } from "./AStarRail";

const NONE = -1;

/**
 * Rules out tiles that are too far for a railroad, because a full search for them would be slow.
 * Keeps the tiles in reach of the last start, since callers check many tiles from the same start.
 */
export class RailReach {
  private readonly adapter: RailGraphAdapter;
  private readonly maxSteps: number;
  private readonly side: number;
  /** 1 for each tile in reach, in a square of the mini map with the start in the middle. */
  private readonly reached: Uint8Array;
  private readonly queue: Int32Array;
  private readonly neighbors = new Int32Array(4);
  private start: TileRef = NONE;
  private tick = 0;

  /** Railroads must have fewer than `maxSize` tiles. */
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

  /** False only if a railroad is impossible or too long. True doesn't guarantee a short one. */
  covers(from: TileRef, to: TileRef): boolean {
    const { game } = this;
    const miniMap = game.miniMap();
    const start = miniTile(game, miniMap, from);
    const goal = miniTile(game, miniMap, to);
    if (miniMap.manhattanDist(start, goal) > this.maxSteps) return false;
    if (this.start !== start || this.tick !== game.ticks()) {
      this.start = start;
      this.tick = game.ticks();
      this.fillReached();
    }
    return this.reached[this.indexOf(goal)] === 1;
  }

  private fillReached(): void {
    const { adapter, reached, queue, neighbors, start } = this;
    reached.fill(0);
    reached[this.indexOf(start)] = 1;
    queue[0] = start;
    let queued = 1;
    let next = 0;
    for (let step = 0; step < this.maxSteps; step++) {
      for (const end = queued; next < end; next++) {
        const count = adapter.neighbors(queue[next], neighbors);
        for (let i = 0; i < count; i++) {
          const index = this.indexOf(neighbors[i]);
          if (reached[index] === 1) continue;
          reached[index] = 1;
          queue[queued++] = neighbors[i];
        }
      }
    }
  }

  private indexOf(tile: TileRef): number {
    const { start, maxSteps, side } = this;
    const miniMap = this.game.miniMap();
    const column = miniMap.x(tile) - miniMap.x(start) + maxSteps;
    const row = miniMap.y(tile) - miniMap.y(start) + maxSteps;
    return row * side + column;
  }
}
