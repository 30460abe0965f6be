import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { TileBox } from "./TileBox";

/**
 * Spreads over the water from the goal of a search, tile by tile, while the search
 * comes toward it. If it runs dry before the two meet, the goal lies in a water of
 * its own, and the search need not comb the whole ocean to find that out.
 */
export class GoalFlood {
  private readonly floodedStamp: Uint32Array;
  private readonly queue: Int32Array;
  private queued = 0;
  private spread = 0;
  private hasMet = false;
  private stamp = 0;
  private box: TileBox = { minX: 0, maxX: 0, minY: 0, maxY: 0 };

  /**
   * `marks` holds the search's stamp, or more, for every tile that it has seen, by the
   * tile's place in its box.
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
    this.spread = 0;
  }

  /** Goes on by one tile. */
  isCutOff(): boolean {
    if (this.hasMet) return false;
    if (this.spread === this.queued) return true;
    const { minX, maxX, minY, maxY } = this.box;
    const boxWidth = maxX - minX + 1;
    const mapWidth = this.map.width();
    const place = this.queue[this.spread++];
    const row = Math.trunc(place / boxWidth);
    const x = place - row * boxWidth + minX;
    const y = row + minY;
    const tile = y * mapWidth + x;
    if (y > minY) this.reach(place - boxWidth, tile - mapWidth);
    if (y < maxY) this.reach(place + boxWidth, tile + mapWidth);
    if (x > minX) this.reach(place - 1, tile - 1);
    if (x < maxX) this.reach(place + 1, tile + 1);
    return false;
  }

  private reach(place: number, tile: TileRef): void {
    const { floodedStamp, stamp } = this;
    if (this.marks[place] >= stamp) this.hasMet = true;
    if (floodedStamp[place] === stamp || this.map.isLand(tile)) return;
    floodedStamp[place] = stamp;
    this.queue[this.queued++] = place;
  }
}
