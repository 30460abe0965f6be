import type { GameMap, TileRef } from "../board/GameMap";
import { ExclusiveTileSet, type TileSet } from "../board/TileSet";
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
  frontiers(): Frontiers;
}

/**
 * The border tiles beside the land of each neighbour, by its small id, which is 0 for land
 * that nobody owns. All of it is in the order of the border.
 */
type Frontiers = ReadonlyMap<number, readonly TileRef[]>;

/** Who owns which land. The map, the players' sets of tiles and the page agree on it. */
export class Territory {
  private readonly tileSlots: Uint32Array;
  private readonly borderSlots: Uint32Array;
  /** By small id, until any land changes: many may ask in between. */
  private readonly frontiers = new Map<number, Frontiers>();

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
  createLand(smallID: number): Land {
    const border = new ExclusiveTileSet(this.borderSlots);
    return {
      tiles: new ExclusiveTileSet(this.tileSlots),
      border,
      frontiers: () => this.frontiersOf(smallID, border),
    };
  }

  private frontiersOf(smallID: number, border: TileSet): Frontiers {
    let frontiers = this.frontiers.get(smallID);
    if (frontiers === undefined) {
      frontiers = walkBorder(this.map, smallID, border);
      this.frontiers.set(smallID, frontiers);
    }
    return frontiers;
  }

  /** For land that sinks; all other changes are made here. */
  landChanged(): void {
    if (this.frontiers.size > 0) this.frontiers.clear();
  }

  conquer(player: Player, tile: TileRef): void {
    if (!this.map.isLand(tile)) throw new Error("cannot conquer water");
    this.landChanged();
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
    this.landChanged();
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

function walkBorder(map: GameMap, own: number, border: TileSet): Frontiers {
  const frontiers = new Map<number, TileRef[]>();
  const around = new Uint32Array(4);
  for (const tile of border) {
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
