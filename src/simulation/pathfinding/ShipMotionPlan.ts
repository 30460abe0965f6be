import type { GameMap, TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { Unit } from "../model/Unit";
import type { WaterPathFinder } from "./WaterPathFinder";

/**
 * Sends the path of a ship to the page, which moves the ship along it without further updates.
 * After a change of the water, the path finder searches again, but mostly finds the same path: the
 * page gets a new path only when the ship leaves the old one.
 */
export class ShipMotionPlan {
  private planID = 0;
  private path: Uint32Array = new Uint32Array();
  private position = 0;
  private destination: TileRef | null = null;
  /** The `searchCount` of the path finder when it gave the path. */
  private searchCount = -1;
  /** The next position on the path with land beside it. Outdated once land turns into water. */
  private nextShore = -1;
  private numLandTiles = -1;

  constructor(
    private readonly game: Game,
    private readonly ship: Unit,
    private readonly pathFinder: WaterPathFinder,
  ) {}

  /** Must be called after every move, and the ship must move once per tick. */
  follow(destination: TileRef): void {
    this.position++;
    const isSamePath = this.searchCount === this.pathFinder.searchCount();
    if (isSamePath && destination === this.destination) return;
    const isOnPath = this.path[this.position] === this.ship.tile();
    if (!isOnPath || destination !== this.destination) this.sendPath(destination);
  }

  /**
   * Whether there is land beside the ship. Looks for the next shore on the path in advance: for
   * hundreds of ships, one random memory access per ship and tick would be slow.
   */
  isAtShore(): boolean {
    const numLandTiles = this.game.numLandTiles();
    if (this.position > this.nextShore || numLandTiles !== this.numLandTiles) {
      this.numLandTiles = numLandTiles;
      this.nextShore = this.findShore();
    }
    return this.position === this.nextShore;
  }

  private findShore(): number {
    const { path } = this;
    const map = this.game.map();
    let position = this.position;
    while (position < path.length && !isBesideLand(map, path[position])) position++;
    return position;
  }

  private sendPath(destination: TileRef): void {
    const { game, ship, pathFinder } = this;
    this.path = pathFinder.remainingPath(ship.tile(), destination) ?? Uint32Array.of(ship.tile());
    this.searchCount = pathFinder.searchCount();
    this.position = 0;
    this.nextShore = -1;
    this.destination = destination;
    game.recordMotionPlan({
      kind: "grid",
      unitId: ship.id(),
      planId: ++this.planID,
      startTick: game.ticks() + 1,
      ticksPerStep: 1,
      path: this.path,
    });
  }
}

function isBesideLand(map: GameMap, tile: TileRef): boolean {
  return map.isWater(tile) && map.isShoreline(tile);
}
