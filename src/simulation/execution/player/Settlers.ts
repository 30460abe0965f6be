/*
 * Keeps spawn places apart without comparing a new place with every player. `settle` files a
 * player under the square of the chosen tile, and `keepDistance` looks only at the squares around
 * a tile before measuring real distances.
 */
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { PlayerInfo } from "../../model/PlayerInfo";

/**
 * Those who have chosen a place, in squares as wide as the distance that they keep. Who moved
 * on stays listed where the old place was. Get it with `game.companion(Settlers)`.
 */
export class Settlers {
  private readonly minDistance: number;
  private readonly columns: number;
  private readonly bySquare = new Map<number, Set<Player>>();

  constructor(private readonly game: Game) {
    this.minDistance = game.config().minDistanceBetweenPlayers();
    this.columns = Math.ceil(game.width() / this.minDistance);
  }

  settle(player: Player, tile: TileRef): void {
    player.setSpawnTile(tile);
    const square = this.squareOf(tile);
    const settlers = this.bySquare.get(square);
    if (settlers) settlers.add(player);
    else this.bySquare.set(square, new Set([player]));
  }

  /**
   * Two tiles closer than `minDistance` differ by less than one square width on each axis, so the
   * 3 by 3 squares around the tile hold every possible conflict.
   */
  keepDistance(info: PlayerInfo, tile: TileRef): boolean {
    const { columns } = this;
    const middle = this.squareOf(tile);
    for (let row = middle - columns; row <= middle + columns; row += columns) {
      // At the map's edge, `square` can run into the next row or below 0. This adds no false
      // conflict, because `isCrowded` measures the distance itself.
      for (let square = row - 1; square <= row + 1; square++) {
        const settlers = this.bySquare.get(square);
        if (settlers && this.isCrowded(settlers, info, tile)) return false;
      }
    }
    return true;
  }

  private isCrowded(settlers: ReadonlySet<Player>, info: PlayerInfo, tile: TileRef): boolean {
    for (const settler of settlers) {
      const spot = settler.spawnTile();
      // Skipping the same id lets a player choose again close to the old place.
      if (spot === undefined || settler.id() === info.id) continue;
      if (this.game.manhattanDist(spot, tile) < this.minDistance) return true;
    }
    return false;
  }

  private squareOf(tile: TileRef): number {
    const { game, minDistance, columns } = this;
    const row = Math.floor(game.y(tile) / minDistance);
    return row * columns + Math.floor(game.x(tile) / minDistance);
  }
}
