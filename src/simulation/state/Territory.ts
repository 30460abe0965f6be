import type { GameMap, TileRef } from "../board/GameMap";
import { ExclusiveTileSet, type TileSet } from "../board/TileSet";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { PlayerIndex } from "./PlayerIndex";
import type { TickUpdates } from "./TickUpdates";

/** What only the territory writes into a player, besides the two sets of tiles. */
export interface Landowner extends Player {
  setLastTileChange(tick: number): void;
  setLastTileLoss(tick: number): void;
}

/** A player's tiles, and those of them at which somebody else's begin. */
export interface Land {
  tiles: ExclusiveTileSet;
  border: ExclusiveTileSet;
  frontiers(): Frontiers;
}

/**
 * The border tiles beside the land of each neighbour, by its small id, which is 0 for land
 * that nobody owns. All of it is in the order of the border.
 */
type Frontiers = ReadonlyMap<number, readonly TileRef[]>;

/** Who owns which land. The map, the players' sets of tiles and the page agree on it. */
export class Territory {
  /** Of the sets of all players' tiles and of their borders. */
  private readonly slotTable: Uint32Array;
  /** By small id, until something changes at a player's border: many may ask in between. */
  private readonly frontiers: (Frontiers | null)[] = [];

  constructor(
    private readonly game: Game,
    private readonly map: GameMap,
    private readonly players: PlayerIndex<Landowner>,
    private readonly updates: TickUpdates,
  ) {
    // Filled, or the tick in which everybody settles would wait for most of this memory.
    this.slotTable = new Uint32Array(2 * map.width() * map.height()).fill(0);
  }

  /** For a new player, and written here alone. */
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

  /** For land that sinks; all other changes are made here. */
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

  /** `turningPoint` is the number of tiles at which this change made the owner live or die. */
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

  /** A third party's tile lay at its border before, and still does. */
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

function walkBorder(map: GameMap, own: number, border: TileSet): Frontiers {
  const frontiers = new Map<number, TileRef[]>();
  const around = new Uint32Array(4);
  for (const tile of border.toArray()) {
    const n = map.neighborsInto(tile, around);
    for (let i = 0; i < n; i++) {
      const neighbor = map.ownerID(around[i]);
      if (neighbor === own || map.isWater(around[i])) continue;
      const frontier = frontiers.get(neighbor);
      if (frontier === undefined) frontiers.set(neighbor, [tile]);
      else if (frontier[frontier.length - 1] !== tile) frontier.push(tile);
    }
  }
  return frontiers;
}
