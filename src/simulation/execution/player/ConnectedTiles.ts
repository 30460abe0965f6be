import type { GameMap, TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

const MAX_GENERATION = 0xff;

/**
 * Finds connected parts of a player's land. A tile counts as marked while its stamp is
 * the newest generation, so that only a few searches have to clear the whole map.
 */
export class ConnectedTiles {
  private readonly map: GameMap;
  private readonly stamps: Uint8Array;
  private generation = 0;
  private found = new Uint32Array(0);
  private open = new Uint32Array(0);

  constructor(private readonly game: Game) {
    this.map = game.map();
    this.stamps = new Uint8Array(this.map.width() * this.map.height());
  }

  /**
   * The connected parts of a border. Tiles that touch at a corner are connected. They stand
   * there until the next border is asked for.
   */
  clustersOf(border: Uint32Array): Uint32Array[] {
    if (this.found.length < border.length) {
      this.found = new Uint32Array(2 * border.length);
      this.open = new Uint32Array(2 * border.length);
    }
    const { map, stamps, found, open } = this;
    const width = map.width();
    const sides = [-width - 1, -1, width - 1, -width, width, -width + 1, 1, width + 1];
    const unreached = this.nextGeneration();
    for (const tile of border) stamps[tile] = unreached;
    let count = 0;
    let openCount = 0;
    const clusters: Uint32Array[] = [];
    for (const seed of border) {
      if (stamps[seed] !== unreached) continue;
      const start = count;
      stamps[seed] = 0;
      found[count++] = seed;
      open[openCount++] = seed;
      while (openCount > 0) {
        const tile = open[--openCount];
        const x = map.x(tile);
        // Column by column. Beyond the first and the last row there are no stamps.
        const first = x === 0 ? 3 : 0;
        const end = x === width - 1 ? 5 : 8;
        for (let side = first; side < end; side++) {
          const next = tile + sides[side];
          if (stamps[next] !== unreached) continue;
          stamps[next] = 0;
          found[count++] = next;
          open[openCount++] = next;
        }
      }
      clusters.push(found.subarray(start, count));
    }
    return clusters;
  }

  /** The player's land that is connected with a tile of it, edge to edge. */
  landAround(player: Player, start: TileRef): TileRef[] {
    const { stamps, map, game } = this;
    const owner = player.smallID();
    const reached = this.nextGeneration();
    const found: TileRef[] = [];
    const open: TileRef[] = [];
    const reach = (tile: TileRef): void => {
      if (stamps[tile] === reached || map.ownerID(tile) !== owner) return;
      stamps[tile] = reached;
      found.push(tile);
      open.push(tile);
    };
    reach(start);
    for (let tile = open.pop(); tile !== undefined; tile = open.pop()) {
      game.forEachNeighbor(tile, reach);
    }
    return found;
  }

  private nextGeneration(): number {
    if (this.generation === MAX_GENERATION) {
      this.stamps.fill(0);
      this.generation = 0;
    }
    return ++this.generation;
  }
}
