import type { GameMap, TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/**
 * Finds connected parts of a player's land. Each tile has a bit that is only set during a search.
 * The bits are in column order, with an unused bit between columns, so that `threeAt` also reads
 * the upper and lower neighbour of a tile.
 */
export class ConnectedTiles {
  private readonly map: GameMap;
  private readonly bitsPerColumn: number;
  private readonly marks: Uint32Array;
  private found = new Uint32Array(0);
  private open = new Uint32Array(0);

  constructor(private readonly game: Game) {
    this.map = game.map();
    this.bitsPerColumn = this.map.height() + 1;
    this.marks = new Uint32Array((((this.map.width() + 2) * this.bitsPerColumn) >> 5) + 2);
  }

  /**
   * The connected parts of a border. Tiles that touch at a corner count as connected. The next call
   * overwrites the result.
   */
  clustersOf(border: Uint32Array): Uint32Array[] {
    if (this.found.length < border.length) {
      this.found = new Uint32Array(2 * border.length);
      this.open = new Uint32Array(4 * border.length);
    }
    const { bitsPerColumn, found, open } = this;
    const width = this.map.width();
    const tileOffsets = [-width - 1, -1, width - 1, -width, 0, width, -width + 1, 1, width + 1];
    const bitOffsets = [
      -bitsPerColumn - 1,
      -bitsPerColumn,
      -bitsPerColumn + 1,
      -1,
      0,
      1,
      bitsPerColumn - 1,
      bitsPerColumn,
      bitsPerColumn + 1,
    ];
    // A loop by index, because iterators over typed arrays are slow.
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
        let markedNeighbors =
          this.threeAt(bit - bitsPerColumn) |
          (this.threeAt(bit) << 3) |
          (this.threeAt(bit + bitsPerColumn) << 6);
        for (; markedNeighbors !== 0; markedNeighbors &= markedNeighbors - 1) {
          const direction = 31 - Math.clz32(markedNeighbors & -markedNeighbors);
          const next = tile + tileOffsets[direction];
          const nextBit = bit + bitOffsets[direction];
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

  /** All land of the player that is connected with `start`. Tiles must share an edge. */
  connectedLand(player: Player, start: TileRef): TileRef[] {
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
    return (tile - y * this.map.width() + 1) * this.bitsPerColumn + y + 1;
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

  /** The bit itself, the bit before it and the bit after it. */
  private threeAt(bit: number): number {
    const { marks } = this;
    const word = (bit - 1) >> 5;
    const place = (bit - 1) & 31;
    return ((marks[word] >>> place) | ((marks[word + 1] << 1) << (31 - place))) & 7;
  }
}
