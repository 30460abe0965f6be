import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { TileBox } from "./TileBox";

/**
 * A second search, which spreads from the goal while the main search spreads from the start. If it
 * has no tiles left before the two meet, the goal lies in separate water. Then the main search can
 * stop, without visiting a whole ocean.
 */
export class GoalFlood {
  private readonly floodedStamp: Uint32Array;
  private readonly queue: Int32Array;
  private queued = 0;
  private visited = 0;
  private hasMet = false;
  private stamp = 0;
  private box: TileBox = { minX: 0, maxX: 0, minY: 0, maxY: 0 };

  /**
   * `marks` belongs to the main search. For each tile in the box, it holds at least the search's
   * `stamp` if the search has seen the tile.
   */
  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly marks: Uint32Array,
  ) {
    this.floodedStamp = new Uint32Array(marks.length);
    this.queue = new Int32Array(marks.length);
  }

  begin(goal: number, box: TileBox, stamp: number): void {
    this.box = box;
    this.stamp = stamp;
    this.hasMet = this.marks[goal] >= stamp;
    this.floodedStamp[goal] = stamp;
    this.queue[0] = goal;
    this.queued = 1;
    this.visited = 0;
  }

  /** Visits one more tile. Returns true once the goal is known to be out of reach. */
  isCutOff(): boolean {
    if (this.hasMet) return false;
    if (this.visited === this.queued) return true;
    const { minX, maxX, minY, maxY } = this.box;
    const boxWidth = maxX - minX + 1;
    const mapWidth = this.map.width();
    const index = this.queue[this.visited++];
    const row = Math.trunc(index / boxWidth);
    const x = index - row * boxWidth + minX;
    const y = row + minY;
    const tile = y * mapWidth + x;
    if (y > minY) this.visit(index - boxWidth, tile - mapWidth);
    if (y < maxY) this.visit(index + boxWidth, tile + mapWidth);
    if (x > minX) this.visit(index - 1, tile - 1);
    if (x < maxX) this.visit(index + 1, tile + 1);
    return false;
  }

  private visit(index: number, tile: TileRef): void {
    const { floodedStamp, stamp } = this;
    if (this.marks[index] >= stamp) this.hasMet = true;
    if (floodedStamp[index] === stamp || this.map.isLand(tile)) return;
    floodedStamp[index] = stamp;
    this.queue[this.queued++] = index;
  }
}
