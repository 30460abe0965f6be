import type { GameMap, TileRef } from "../board/GameMap";
import { ExclusiveTileSet } from "../board/TileSet";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { PlayerIndex } from "./PlayerIndex";
import type { TickUpdates } from "./TickUpdates";

/** What only the territory writes into a player, besides the two sets of tiles. */
export interface Landowner extends Player {
  setLastTileChange(tick: number): void;
}

/** A player's tiles, and those of them at which somebody else's begin. */
export interface Land {
  tiles: ExclusiveTileSet;
  border: ExclusiveTileSet;
}

/** Who owns which land. The map, the players' sets of tiles and the page agree on it. */
export class Territory {
  private readonly tileSlots: Uint32Array;
  private readonly borderSlots: Uint32Array;

  constructor(
    private readonly game: Game,
    private readonly map: GameMap,
    private readonly players: PlayerIndex<Landowner>,
    private readonly updates: TickUpdates,
  ) {
    const numTiles = map.width() * map.height();
    // Filled, or the tick in which everybody settles would wait for most of this memory.
    this.tileSlots = new Uint32Array(numTiles).fill(0);
    this.borderSlots = new Uint32Array(numTiles).fill(0);
  }

  /** For a new player, and written here alone. */
  createLand(): Land {
    return {
      tiles: new ExclusiveTileSet(this.tileSlots),
      border: new ExclusiveTileSet(this.borderSlots),
    };
  }

  conquer(player: Player, tile: TileRef): void {
    if (!this.map.isLand(tile)) throw new Error("cannot conquer water");
    this.takeFromOwner(tile);
    this.map.setOwnerID(tile, player.smallID());
    player.tiles().add(tile);
    this.tilesChanged(this.ownerOf(tile), 1);
    this.updateBorders(tile);
    this.map.setFallout(tile, false);
    this.updates.addTile(tile);
  }

  relinquish(tile: TileRef): void {
    if (!this.map.hasOwner(tile)) {
      throw new Error("Cannot relinquish tile because it is unowned");
    }
    if (this.map.isWater(tile)) throw new Error("Cannot relinquish water");
    this.takeFromOwner(tile);
    this.map.setOwnerID(tile, 0);
    this.updateBorders(tile);
    this.updates.addTile(tile);
  }

  setFallout(tile: TileRef, hasFallout: boolean): void {
    if (hasFallout && this.map.hasOwner(tile)) {
      throw new Error(`cannot set fallout, tile ${tile} has owner`);
    }
    if (this.map.hasFallout(tile)) return;
    this.map.setFallout(tile, hasFallout);
    this.updates.addTile(tile);
  }

  private takeFromOwner(tile: TileRef): void {
    const owner = this.ownerOf(tile);
    if (owner === undefined) return;
    owner.tiles().delete(tile);
    owner.borderTiles().delete(tile);
    this.tilesChanged(owner, 0);
  }

  /** `turningPoint` is the number of tiles at which this change made the owner live or die. */
  private tilesChanged(owner: Landowner | undefined, turningPoint: number): void {
    if (owner === undefined) return;
    owner.setLastTileChange(this.game.ticks());
    if (owner.numTilesOwned() === turningPoint) this.players.livingChanged();
  }

  private updateBorders(tile: TileRef): void {
    this.updateBorder(tile);
    this.game.forEachNeighbor(tile, this.updateBorder);
  }

  private readonly updateBorder = (tile: TileRef): void => {
    const owner = this.ownerOf(tile);
    if (owner === undefined) return;
    if (this.map.isBorder(tile)) owner.borderTiles().add(tile);
    else owner.borderTiles().delete(tile);
  };

  private ownerOf(tile: TileRef): Landowner | undefined {
    return this.players.withSmallID(this.map.ownerID(tile));
  }
}
