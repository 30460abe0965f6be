/*
 * Answers whether a tile is far enough from the spawn tiles set through this grid. Setting a tile
 * stores the player under a square number, and a check reads nine squares instead of going through
 * all players.
 */
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { PlayerInfo } from "../../model/PlayerInfo";

/**
 * Finds players who spawned near a tile. Squares are as wide as the minimum distance between
 * players. Players who choose again stay in their old square, too.
 */
export class SpawnGrid {
  private readonly minDistance: number;
  private readonly columns: number;
  private readonly bySquare = new Map<number, Set<Player>>();

  constructor(private readonly game: Game) {
    this.minDistance = game.config().minDistanceBetweenPlayers();
    this.columns = Math.ceil(game.width() / this.minDistance);
  }

  setSpawnTile(player: Player, tile: TileRef): void {
    player.setSpawnTile(tile);
    const square = this.squareOf(tile);
    const players = this.bySquare.get(square);
    if (players) players.add(player);
    else this.bySquare.set(square, new Set([player]));
  }

  /**
   * A distance of exactly `minDistance` is far enough. With a minimum of 30, x = 65 is in column
   * 2, and anyone nearer than 30 is in columns 1 to 3.
   */
  isFarFromOthers(info: PlayerInfo, tile: TileRef): boolean {
    const { columns } = this;
    const middle = this.squareOf(tile);
    for (let row = middle - columns; row <= middle + columns; row += columns) {
      for (let square = row - 1; square <= row + 1; square++) {
        const players = this.bySquare.get(square);
        if (players && this.isCrowded(players, info, tile)) return false;
      }
    }
    return true;
  }

  private isCrowded(players: ReadonlySet<Player>, info: PlayerInfo, tile: TileRef): boolean {
    for (const player of players) {
      // The current spawn tile is measured, not the one that led to this square, so an entry left
      // in an old square cannot block that place.
      const spawnTile = player.spawnTile();
      if (spawnTile === undefined || player.id() === info.id) continue;
      if (this.game.manhattanDist(spawnTile, tile) < this.minDistance) return true;
    }
    return false;
  }

  /**
   * Squares are numbered row by row, which is why adding `columns` moves one row down.
   */
  private squareOf(tile: TileRef): number {
    const { game, minDistance, columns } = this;
    const row = Math.floor(game.y(tile) / minDistance);
    return row * columns + Math.floor(game.x(tile) / minDistance);
  }
}
