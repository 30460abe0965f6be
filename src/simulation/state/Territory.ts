import type { GameMap, TileRef } from "../board/GameMap";
import { ExclusiveTileSet, type TileSet } from "../board/TileSet";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { PlayerIndex } from "./PlayerIndex";
import type { TickUpdates } from "./TickUpdates";

/** The methods of a player that only `Territory` may call. */
export interface Landowner extends Player {
  setLastTileChange(tick: number): void;
  setLastTileLoss(tick: number): void;
}

/** A player's tiles, and those next to a tile with another owner. */
export interface Land {
  tiles: ExclusiveTileSet;
  border: ExclusiveTileSet;
  frontiers(): Frontiers;
}

/**
 * The border tiles next to each neighbour's land, by small id (0 for unowned land). All are in the
 * order of the border set.
 */
type Frontiers = ReadonlyMap<number, readonly TileRef[]>;

/** Changes the owners of tiles. Keeps the map, the players' tile sets and the page consistent. */
export class Territory {
  /** Shared by the tile sets and border sets of all players. */
  private readonly slotTable: Uint32Array;
  /** A cache by small id. Null after a change at the player's border. */
  private readonly frontiers: (Frontiers | null)[] = [];

  constructor(
    private readonly game: Game,
    private readonly map: GameMap,
    private readonly players: PlayerIndex<Landowner>,
    private readonly updates: TickUpdates,
  ) {
    // `fill` reserves the memory now, and not in the tick of the first spawns.
    this.slotTable = new Uint32Array(2 * map.width() * map.height()).fill(0);
  }

  /** Only `Territory` may change the tile sets. */
  createLand(smallID: number): Land {
    const border = new ExclusiveTileSet(this.slotTable, 1);
    return {
      tiles: new ExclusiveTileSet(this.slotTable, 0),
      border,
      frontiers: () => this.frontiersOf(smallID, border),
    };
  }

  private frontiersOf(smallID: number, border: TileSet): Frontiers {
    this.frontiers[smallID] ??= walkBorder(this.map, smallID, border);
    return this.frontiers[smallID];
  }

  /** Must be called when land has become water. `Territory` makes all other changes itself. */
  landChanged(): void {
    this.frontiers.fill(null);
  }

  conquer(player: Player, tile: TileRef): void {
    if (!this.map.isLand(tile)) throw new Error("cannot conquer water");
    const loser = this.takeFromOwner(tile);
    this.map.setOwnerID(tile, player.smallID());
    player.tiles().add(tile);
    const winner = this.ownerOf(tile);
    this.tilesChanged(winner, 1);
    this.updateBorders(tile, winner, loser);
    this.map.setFallout(tile, false);
    this.updates.addTile(tile);
  }

  relinquish(tile: TileRef): void {
    if (!this.map.hasOwner(tile)) {
      throw new Error("Cannot relinquish tile because it is unowned");
    }
    if (this.map.isWater(tile)) throw new Error("Cannot relinquish water");
    const loser = this.takeFromOwner(tile);
    this.map.setOwnerID(tile, 0);
    this.updateBorders(tile, undefined, loser);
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

  private takeFromOwner(tile: TileRef): Landowner | undefined {
    const owner = this.ownerOf(tile);
    if (owner === undefined) return undefined;
    owner.tiles().delete(tile);
    owner.borderTiles().delete(tile);
    owner.setLastTileLoss(this.game.ticks());
    this.tilesChanged(owner, 0);
    return owner;
  }

  /** An owner who now has exactly `turningPoint` tiles has just become alive or died. */
  private tilesChanged(owner: Landowner | undefined, turningPoint: number): void {
    if (owner === undefined) return;
    owner.setLastTileChange(this.game.ticks());
    this.frontiers[owner.smallID()] = null;
    if (owner.numTilesOwned() === turningPoint) this.players.livingChanged();
  }

  private updateBorders(
    tile: TileRef,
    winner: Landowner | undefined,
    loser: Landowner | undefined,
  ): void {
    const { map } = this;
    if (winner !== undefined && map.isBorder(tile)) winner.borderTiles().add(tile);
    const width = map.width();
    const x = map.x(tile);
    const y = map.y(tile);
    if (x > 0) this.updateBorderBeside(tile - 1, winner, loser);
    if (x < width - 1) this.updateBorderBeside(tile + 1, winner, loser);
    if (y > 0) this.updateBorderBeside(tile - width, winner, loser);
    if (y < map.height() - 1) this.updateBorderBeside(tile + width, winner, loser);
  }

  /** Tiles of third players stay border tiles, so their border sets don't change. */
  private updateBorderBeside(
    neighbor: TileRef,
    winner: Landowner | undefined,
    loser: Landowner | undefined,
  ): void {
    const owner = this.ownerOf(neighbor);
    if (owner === undefined) return;
    this.frontiers[owner.smallID()] = null;
    if (owner === winner) {
      if (!this.map.isBorder(neighbor)) owner.borderTiles().delete(neighbor);
    } else if (owner === loser) {
      owner.borderTiles().add(neighbor);
    }
  }

  private ownerOf(tile: TileRef): Landowner | undefined {
    return this.players.withSmallID(this.map.ownerID(tile));
  }
}

function walkBorder(map: GameMap, ownID: number, border: TileSet): Frontiers {
  const frontiers = new Map<number, TileRef[]>();
  const neighbors = new Uint32Array(4);
  for (const tile of border.toArray()) {
    const n = map.neighborsInto(tile, neighbors);
    for (let i = 0; i < n; i++) {
      const neighbor = map.ownerID(neighbors[i]);
      if (neighbor === ownID || map.isWater(neighbors[i])) continue;
      const frontier = frontiers.get(neighbor);
      if (frontier === undefined) frontiers.set(neighbor, [tile]);
      else if (frontier[frontier.length - 1] !== tile) frontier.push(tile);
    }
  }
  return frontiers;
}
