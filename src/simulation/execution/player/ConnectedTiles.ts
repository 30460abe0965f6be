import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

const MAX_GENERATION = 0xffffffff;

/**
 * Finds connected parts of a player's land. A tile counts as marked while its stamp is
 * the newest generation, so that no search has to clear a whole map.
 */
export class ConnectedTiles {
  private readonly stamps: Uint32Array;
  private generation = 0;
  private readonly open: TileRef[] = [];

  constructor(private readonly game: Game) {
    this.stamps = new Uint32Array(game.width() * game.height());
  }

  /** The connected parts of a border. Tiles that touch at a corner are connected. */
  clustersOf(border: Iterable<TileRef> & { readonly size: number }): Uint32Array[] {
    const { stamps, open } = this;
    const width = this.game.width();
    const height = this.game.height();
    const unreached = this.nextGeneration();
    for (const tile of border) stamps[tile] = unreached;

    const found = new Uint32Array(border.size);
    let count = 0;
    const reach = (tile: TileRef): void => {
      stamps[tile] = 0;
      found[count++] = tile;
      open.push(tile);
    };
    const clusters: Uint32Array[] = [];
    for (const seed of border) {
      if (stamps[seed] !== unreached) continue;
      const start = count;
      reach(seed);
      for (let tile = open.pop(); tile !== undefined; tile = open.pop()) {
        const x = this.game.x(tile);
        const y = this.game.y(tile);
        const fromY = Math.max(0, y - 1);
        const toY = Math.min(height - 1, y + 1);
        for (let column = Math.max(0, x - 1); column <= Math.min(width - 1, x + 1); column++) {
          for (let row = fromY; row <= toY; row++) {
            const next = row * width + column;
            if (stamps[next] === unreached) reach(next);
          }
        }
      }
      clusters.push(found.subarray(start, count));
    }
    return clusters;
  }

  /** The player's land that is connected with a tile of it, edge to edge. */
  landAround(player: Player, start: TileRef): TileRef[] {
    const { stamps, open, game } = this;
    const owner = player.smallID();
    const reached = this.nextGeneration();
    const found: TileRef[] = [];
    const reach = (tile: TileRef): void => {
      if (stamps[tile] === reached || game.ownerID(tile) !== owner) return;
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
