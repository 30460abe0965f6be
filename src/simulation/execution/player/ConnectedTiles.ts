import type { GameMap, TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/**
 * Finds connected parts of a player's land. One bit for each tile marks those that a search
 * deals with; between two searches all are clear. The bits stand column by column, and a clear
 * one between them keeps the edges of the map apart, so that one look tells all that is marked
 * around a tile.
 */
export class ConnectedTiles {
  private readonly map: GameMap;
  private readonly column: number;
  private readonly marks: Uint32Array;
  private found = new Uint32Array(0);
  private open = new Uint32Array(0);

  constructor(private readonly game: Game) {
    this.map = game.map();
    this.column = this.map.height() + 1;
    this.marks = new Uint32Array((((this.map.width() + 2) * this.column) >> 5) + 2);
  }

  /**
   * The connected parts of a border. Tiles that touch at a corner are connected. They stand
   * there until the next border is asked for.
   */
  clustersOf(border: Uint32Array): Uint32Array[] {
    if (this.found.length < border.length) {
      this.found = new Uint32Array(2 * border.length);
      this.open = new Uint32Array(4 * border.length);
    }
    const { column, found, open } = this;
    const width = this.map.width();
    const sides = [-width - 1, -1, width - 1, -width, 0, width, -width + 1, 1, width + 1];
    const bits = [-column - 1, -column, -column + 1, -1, 0, 1, column - 1, column, column + 1];
    // By index: iterators over typed arrays would take a sixth of the search.
    for (let i = 0; i < border.length; i++) this.mark(this.bitOf(border[i]));
    let count = 0;
    const clusters: Uint32Array[] = [];
    for (let i = 0; count < border.length; i++) {
      const seed = border[i];
      const seedBit = this.bitOf(seed);
      if (!this.isMarked(seedBit)) continue;
      const start = count;
      this.clear(seedBit);
      found[count++] = seed;
      open[0] = seed;
      open[1] = seedBit;
      let openCount = 2;
      while (openCount > 0) {
        const bit = open[--openCount];
        const tile = open[--openCount];
        let around =
          this.threeAt(bit - column) | (this.threeAt(bit) << 3) | (this.threeAt(bit + column) << 6);
        for (; around !== 0; around &= around - 1) {
          const side = 31 - Math.clz32(around & -around);
          const next = tile + sides[side];
          const nextBit = bit + bits[side];
          this.clear(nextBit);
          found[count++] = next;
          open[openCount++] = next;
          open[openCount++] = nextBit;
        }
      }
      clusters.push(found.subarray(start, count));
    }
    return clusters;
  }

  /** The player's land that is connected with a tile of it, edge to edge. */
  landAround(player: Player, start: TileRef): TileRef[] {
    const { map, game } = this;
    const owner = player.smallID();
    const found: TileRef[] = [];
    const open: TileRef[] = [];
    const reach = (tile: TileRef): void => {
      if (map.ownerID(tile) !== owner || this.isMarked(this.bitOf(tile))) return;
      this.mark(this.bitOf(tile));
      found.push(tile);
      open.push(tile);
    };
    reach(start);
    for (let tile = open.pop(); tile !== undefined; tile = open.pop()) {
      game.forEachNeighbor(tile, reach);
    }
    for (const tile of found) this.clear(this.bitOf(tile));
    return found;
  }

  private bitOf(tile: TileRef): number {
    const y = this.map.y(tile);
    return (tile - y * this.map.width() + 1) * this.column + y + 1;
  }

  private isMarked(bit: number): boolean {
    return ((this.marks[bit >> 5] >>> (bit & 31)) & 1) === 1;
  }

  private mark(bit: number): void {
    this.marks[bit >> 5] |= 1 << (bit & 31);
  }

  private clear(bit: number): void {
    this.marks[bit >> 5] &= ~(1 << (bit & 31));
  }

  /** The bit with the one before and the one behind it. */
  private threeAt(bit: number): number {
    const { marks } = this;
    const word = (bit - 1) >> 5;
    const place = (bit - 1) & 31;
    return ((marks[word] >>> place) | ((marks[word + 1] << 1) << (31 - place))) & 7;
  }
}
